import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import { note_out as note } from '#runtime/testing/program_project.ts';
import { block, forever, repeat, text, warp } from '#vorn/testing';
import { at_rest, double_click, notice } from '../../support/browser.ts';
import { button, save_to_local } from '../../support/editor.ts';
import { open_project, page_point, press_start, read_out } from '../../support/program.ts';
import { hear, install_audio_probe, MICROPHONE_PITCH, tone_file } from './audio_probe.ts';
import { on_key, sound_project } from './sound_project.ts';

const open_with_probe = (project: string) =>
  open_project(project, (page) => page.addInitScript(install_audio_probe, MICROPHONE_PITCH));

const microphones = (page: Page, count: number) =>
  page.waitForFunction((wanted) => audio_probe.live_tracks() === wanted, count);

async function add_sound(page: Page, way: string) {
  await page.locator('.add-sound').click();
  await page.getByRole('menuitem', { name: way }).click();
}

/** The stage takes presses on a dialog only when it has drawn it. */
async function click_stage_until(page: Page, x: number, y: number, has_worked: () => Promise<boolean>) {
  const point = await page_point(page, { x, y });
  await expect.poll(() => page.mouse.click(point.x, point.y).then(has_worked), { interval: 300 }).toBe(true);
}

test('imported sounds are heard in the panel and in the program, and are saved with their data', async () => {
  const faster = block('set_volume_or_rate_2', { audio: 1, audio_key: 'rate', audio_value: 200 });
  const script = [block('start_on_click'), faster, block('play_audio_and_wait_2', { audio: text('beat') })];
  await using opened = await open_with_probe(sound_project([script]));
  const { page, problems } = opened;
  const beat = { name: 'beat.wav', mimeType: 'audio/wav', buffer: await tone_file(400, 60) };
  await page.getByRole('treeitem', { name: 'Sound' }).click();
  const chooser = page.waitForEvent('filechooser');
  await add_sound(page, 'Import');
  await (await chooser).setFiles([beat, { name: 'a.mp3', mimeType: 'audio/mpeg', buffer: Buffer.from('text') }, beat]);
  await notice(page, 'Upload failed, file error');

  await button(page, 'Volume, Tempo: beat(1)').click();
  await page.locator('.editing').getByRole('textbox', { name: 'Modify Name' }).click({ clickCount: 3 });
  await page.keyboard.type('drum');
  await page.keyboard.press('Enter');
  // Many children click twice.
  await double_click(button(page, 'Play: drum'));
  await hear(page, 400);
  await press_start(page);
  await hear(page, 800);
  await button(page, 'Stop').click();
  await hear(page, 0);

  const { audio, audio_order } = await save_to_local(page);
  const url = `data:audio/wav;base64,${beat.buffer.toString('base64')}`;
  const saved = audio_order.map((id) => ({ ...audio[id], url: audio[id]?.url === url }));
  expect(saved).toMatchObject(['beat', 'drum'].map((name) => ({ name, volume: 1, playback_rate: 1, url: true })));
  expect(problems).toEqual([]);
});

test('a long sound plays like any other, however often, and is never in the memory as a whole', async () => {
  const faster = block('set_volume_or_rate_2', { audio: 1, audio_key: 'rate', audio_value: 200 });
  const again = ['stop_audio_2', 'play_audio_2'].map((type) => block(type, { audio: text('lecture') }));
  // More often than a browser opens files.
  const script = [block('start_on_click'), faster, warp(repeat(1100, ...again))];
  const [lecture, beat] = [await tone_file(400, 400, 3000), await tone_file(600, 1)];
  await using opened = await open_with_probe(sound_project([script], { lecture, beat }));
  const { page, problems } = opened;
  await page.getByRole('treeitem', { name: 'Sound' }).click();
  await button(page, 'Play: lecture').waitFor();
  await page.evaluate(() => audio_probe.fall_asleep());
  await button(page, 'Play: lecture').click();
  await hear(page, 400);
  await press_start(page);
  await hear(page, 800);
  await button(page, 'Stop').click();
  await hear(page, 0);
  expect(await page.evaluate(() => audio_probe.decoded_seconds)).toEqual([1]);
  expect(problems).toEqual([]);
});

test('the music of a scene ends when the scene is left', async () => {
  const music = [block('on_running_group_activated'), forever(block('play_audio_and_wait_2', { audio: 1 }))];
  const go_to = (screen: string) => block('switch_to_screen', { screen: text(screen) });
  const files = { song: await tone_file(400, 60) };
  await using opened = await open_with_probe(
    sound_project([music, on_key('a', go_to('Next'))], files, [on_key('b', go_to('Scene'))]),
  );
  const { page, problems } = opened;
  await press_start(page);
  for (const _visit of [1, 2]) {
    await hear(page, 400);
    await page.keyboard.press('a', { delay: 50 });
    await hear(page, 0);
    await page.keyboard.press('b', { delay: 50 });
  }
  // The editor's own list of scenes leads there, too.
  await hear(page, 400);
  await page.getByRole('button', { name: '2 Next', exact: true }).click();
  await hear(page, 0);
  expect(problems).toEqual([]);
});

test('a program lets the user choose, and hears the microphone until it is stopped', async () => {
  const is_loud = block('logic_compare', { A: block('get_voice_volume'), OP: 'GT', B: 0 });
  const sensor = (state: string) => block('enable_voice_detection', { state });
  const choose = block('ask_and_choose', { question: text('Which?'), CHOICE0: text('red'), CHOICE1: text('7') });
  await using opened = await open_with_probe(
    sound_project([
      [
        block('start_on_click'),
        choose,
        ...['select_content', 'select_index'].map((type) => note(block('get_choice_or_index', { type }))),
        sensor('open'),
        block('wait_until', { condition: is_loud }),
        note(text('loud')),
        sensor('close'),
        note(block('get_voice_volume')),
        sensor('open'),
      ],
    ]),
  );
  const { page, problems } = opened;
  const live_tracks = () => page.evaluate(() => audio_probe.live_tracks());
  await press_start(page);
  await click_stage_until(page, 0, -400, async () => (await live_tracks()) === 1);
  await expect.poll(() => read_out(page)).toEqual(['7', '2', 'loud', '0']);
  await button(page, 'Stop').click();
  await microphones(page, 0);
  expect(problems).toEqual([]);
});

test('a signed-in user records a sound, after a first try without the microphone', async () => {
  const script = [block('start_on_click'), forever(block('play_audio_and_wait_2', { audio: 1 }))];
  await using opened = await open_project(sound_project([script]), async (page, services) => {
    await page.addInitScript(install_audio_probe, MICROPHONE_PITCH);
    await page.context().addCookies([services.add_user().cookie]);
  });
  const { page, problems } = opened;
  const dialog = page.getByRole('dialog', { name: 'Recorder' });
  const press = (name: string) => dialog.getByRole('button', { name, exact: true }).click();
  const refuse = (is_microphone_refused: boolean) =>
    page.evaluate((change) => void Object.assign(audio_probe, change), { is_microphone_refused });
  await button(page, 'Child 1').waitFor();
  await page.getByRole('treeitem', { name: 'Sound' }).click();
  await add_sound(page, 'Record');
  await dialog.waitFor();
  await at_rest(page);
  await refuse(true);
  await press('Start');
  await notice(page, 'Failed to record');

  await refuse(false);
  await press('Start');
  await dialog
    .getByRole('timer')
    .filter({ hasNotText: /00:0[01]/ })
    .waitFor();
  await double_click(dialog.getByRole('button', { name: 'Stop', exact: true }));
  const length = await dialog.getByRole('timer').textContent();
  await microphones(page, 0);
  await page.keyboard.press('Escape');
  await page.getByText('The recording that you are making will be lost.').waitFor();
  await button(page, 'Keep working').click();
  await press('Save');
  await dialog.waitFor({ state: 'detached' });
  expect(await page.locator('.audio-duration').textContent()).toBe(length);
  await press_start(page);
  await hear(page, MICROPHONE_PITCH);
  expect(problems).toEqual([]);
});
