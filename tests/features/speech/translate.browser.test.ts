import { expect, test } from 'vitest';
import { note_out as note, program_project } from '#runtime/testing/program_project.ts';
import { block, text } from '#vorn/testing';
import { notice } from '../../support/browser.ts';
import { open_project, page_point, press_start, read_out } from '../../support/program.ts';
import { stage_colour } from '../../support/stage_colour.ts';
import { install_audio_probe, tone_file } from '../sounds/audio_probe.ts';

test('a translation is shown and spoken until its card is closed; a refused one keeps its text', async () => {
  const translate = (type: string, source: string) => block(type, { text: text(source), language: 'english' });
  const script = [
    block('start_on_click'),
    translate('translate', 'bonjour'),
    note(translate('translate_result', 'bonjour')),
    translate('translate', 'merci'),
    note(translate('translate_result', 'merci')),
  ];
  const project = JSON.parse(program_project({ Scene: { Cat: [script] } }));
  Object.assign(project.theatre.actors.Cat, { x: 200, y: -400 });
  await using opened = await open_project(JSON.stringify(project), (page) =>
    page.addInitScript(install_audio_probe, 0),
  );
  const { page } = opened;
  // Once: the second block has it from the cache, and the local services translate nothing.
  const json = { from: 'fra', to: 'en', trans_result: [{ src: 'bonjour', dst: 'hello' }] };
  await page.route('**/work/translate', (route) => route.fulfill({ json }), { times: 1 });
  const audioUrl = `data:audio/wav;base64,${(await tone_file(400, 60)).toString('base64')}`;
  await page.route('**/text2audio', (route) => route.fulfill({ json: { audioUrl } }));
  const click = async (x: number, y: number) => {
    const point = await page_point(page, { x, y });
    await page.mouse.click(point.x, point.y);
  };

  const behind_card = () => expect.poll(() => stage_colour(page, { x: 200, y: -400 }));
  await behind_card().toBe('#00f');
  await press_start(page);
  await behind_card().toBe('#fff');
  await click(-66, -314);
  await page.waitForFunction(() => audio_probe.pitch() === 400);
  await click(268, -160);
  await page.waitForFunction(() => audio_probe.pitch() === 0);
  await notice(page, 'cannot translate');
  await expect.poll(() => read_out(page)).toEqual(['hello', 'merci']);
});
