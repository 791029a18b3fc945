// How the AI keeps up: a training with its charts, a flock that decides, and typing in a long table.
import '../node_navigator.ts';
import { chromium } from 'playwright-core';
import { AutoController } from '#features/ai/auto_player/auto_controller.ts';
import { MlModelManager } from '#features/ai/models/ml_model_manager.ts';
import { start_test_services } from '../../services/testing.ts';
import { cell, choose_entry, edit_model, import_data_set, lab_button } from '../../tests/features/ai/lab_page.ts';
import { lab_project } from '../../tests/features/ai/projects.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { open_program } from './open_program.ts';
import { median, tell } from './report.ts';

/** The largest networks that the blocks can make. */
function time_decisions() {
  const models = new MlModelManager();
  const id = models.add_model('Flock');
  const nothing = () => {};
  const editor = {
    is_quick_mode: () => false,
    show_panel: nothing,
    update_panel: nothing,
    restart: nothing,
    stop: nothing,
    without_marking: (change: () => void) => change(),
  };
  const controller = new AutoController({ models, ...editor });
  const actors = Array.from({ length: 100 }, (_, index) => String(index));
  controller.init_model(id, [5, 9, 9, 9, 9, 5]);
  controller.use_model(actors, id, 'evolution');
  controller.set_actions([...'abcde']);
  const frames = Array.from({ length: 600 }, (_, frame) => {
    const begin = performance.now();
    for (const actor of actors) {
      controller.set_feature([frame, 1, 2, 3, 4], actor);
      controller.make_decision(actor);
    }
    return performance.now() - begin;
  });
  return median(frames);
}

tell('ai', '100 actors decide', time_decisions());

await build_all();
await using services = await start_test_services();
await using browser = await chromium.launch({ executablePath: find_chromium() });
const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
await page.addInitScript(`globalThis.__name = (f) => f; localStorage.setItem('language', 'en')`);
await open_program(page, services.url, JSON.stringify(lab_project('Long', 5000)));

await edit_model(page);
await cell(page, 'size 3').click();
const key_times = await page.evaluate(async () => {
  const times: [script: number, frame: number][] = [];
  for (const digit of '123456789012345') {
    await new Promise(requestAnimationFrame);
    const begin = performance.now();
    document.execCommand('insertText', false, digit);
    await Promise.resolve();
    const script = performance.now() - begin;
    await new Promise(requestAnimationFrame);
    times.push([script, performance.now() - begin]);
  }
  return times;
});
tell('ai', 'key press in 5,000 rows', median(key_times.map(([script]) => script)));
tell('ai', 'the same until the next frame', median(key_times.map(([, frame]) => frame)));

await import_data_set(page, 'Iris', 4);
await lab_button(page, 'Train').click();
await page.getByRole('switch').click();
await page.locator('.ai-lab-dropdown button').first().click();
await choose_entry(page, '500');
// In custom mode every one of these cycles is drawn.
const cycle_time = await page.evaluate(async () => {
  const begin = performance.now();
  document.querySelector<HTMLElement>('.ai-lab-start > button')?.click();
  while (!document.querySelector('.ai-lab-test')) await new Promise(requestAnimationFrame);
  const epochs = Number.parseInt(document.querySelector('[data-figure=epoch] dd')?.textContent ?? '', 10);
  return (performance.now() - begin) / (epochs / 5 + 1);
});
tell('ai', 'training cycle on iris, with its charts', cycle_time);
