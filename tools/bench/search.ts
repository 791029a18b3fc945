// How quick the searches and the code panel are in a project of 20,000 blocks.
import { chromium, type Page } from 'playwright-core';
import { program_project } from '#runtime/testing/program_project.ts';
import { block, repeat } from '#vorn/testing';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { open_program } from './open_program.ts';
import { median, tell } from './report.ts';

/** Scripts of ten blocks, whose numbers all differ. */
function scripts(block_count: number, first_number: number) {
  const step = (n: number) =>
    n % 2 ? block('self_go_forward', { steps: n }) : block('self_change_coordinate', { coordinary: 'x', value: n });
  return Array.from({ length: block_count / 10 }, (_, script) => [
    block('start_on_click'),
    repeat(3, ...Array.from({ length: 8 }, (_, at) => step(first_number + 8 * script + at))),
  ]);
}

function large_project() {
  const sizes = [1000, 5000, 5000, 5000, 4000];
  const actors = Object.fromEntries(sizes.map((size, index) => [`actor${index}`, scripts(size, 10_000 * index)]));
  return JSON.stringify(JSON.parse(program_project({ scene: actors })), (_, value) =>
    value?.type === 'math_number' ? { ...value, is_shadow: true } : value,
  );
}

/** Presses the key; ms until the element is drawn, and the longest that the page stood still meanwhile. */
async function measure(page: Page, key: string, selector: string) {
  const measured = page.evaluate(async (wanted) => {
    await new Promise((go_on) => addEventListener('keydown', go_on, { once: true, capture: true }));
    const began = performance.now();
    let [last, stall, ticks_after] = [began, 0, 0];
    while (ticks_after < 5) {
      await new Promise((go_on) => setTimeout(go_on));
      stall = Math.max(stall, performance.now() - last);
      last = performance.now();
      if (document.querySelector(wanted)) ticks_after += 1;
    }
    return { time: last - began, stall };
  }, selector);
  await page.waitForTimeout(200);
  await page.keyboard.press(key);
  return measured;
}

/** Ms from an edit to the end of the frame that shows its text. */
const follow_edit = (page: Page) =>
  page.evaluate(async () => {
    const { mainWorkspace } = (window as unknown as { Blockly: typeof import('#plyk').Plyk }).Blockly;
    const number = mainWorkspace?.get_all_blocks().find(({ type }) => type === 'math_number');
    const text = String(Math.random());
    number?.set_field_value('NUM', text);
    const began = performance.now();
    while (!document.querySelector('.code-text-plain')?.textContent?.includes(text)) {
      await new Promise((go_on) => setTimeout(go_on));
    }
    document.querySelector('.code-text-plain')?.getBoundingClientRect();
    return performance.now() - began;
  });

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, serviceWorkers: 'block' });
  await page.addInitScript(() => localStorage.setItem('language', 'en'));
  await open_program(page, services.url, large_project());
  await page.locator('.entity[data-entity-id=actor0]').click();
  await page.waitForTimeout(4000);

  await page.keyboard.press('Control+f');
  await page.keyboard.type('move');
  const first = await measure(page, 'Enter', '.global-search-row');
  tell('search', 'first search in 20,000 blocks', first.time);
  tell('search', 'its longest stall', first.stall);
  await page.getByPlaceholder('Keyword of block').fill('start');
  const next = await measure(page, 'Enter', '.global-search-card:nth-of-type(5)');
  tell('search', 'next search', next.time);
  await page.keyboard.press('Escape');

  await page.getByRole('button', { name: 'Search blocks' }).click();
  const toolbox = await measure(page, 'e', '.blocklyFlyout .blocklyBlock');
  tell('search', 'first search in the toolbox', toolbox.time);
  tell('search', 'longest stall of that', toolbox.stall);

  await page.getByRole('button', { name: 'Help' }).click();
  await page.getByRole('menuitem', { name: 'Tool' }).hover();
  await page.getByRole('menuitem', { name: 'Code Convert' }).click();
  await page.getByRole('button', { name: 'Enable' }).click();
  await page.locator('.code-panel .code-text').waitFor();
  const times: number[] = [];
  for (let round = 0; round < 9; round += 1) times.push(await follow_edit(page));
  tell('search', 'code of 1,000 blocks after an edit', median(times));
} finally {
  await browser.close();
}
