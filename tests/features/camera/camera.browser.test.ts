import { decode as decode_jpeg } from 'jpeg-js';
import type { Page } from 'playwright-core';
import { toBuffer, toDataURL } from 'qrcode';
import UPNG from 'upng-js';
import { expect, test } from 'vitest';
import { note_out as note, program_project } from '#runtime/testing/program_project.ts';
import { block, type TestBlock } from '#vorn/testing';
import { double_click, notice } from '../../support/browser.ts';
import { button, move_actor } from '../../support/editor.ts';
import { open_project, press_start, read_out } from '../../support/program.ts';
import { stage_colour } from '../../support/stage_colour.ts';
import { is_signed_in } from '../cloud/cloud_editor.ts';
import { on_key } from '../sounds/sound_project.ts';
import { install_fake_camera } from './fake_camera.ts';

declare const notices: string[];

const start = block('start_on_click');

const open_with_camera = (...scripts: TestBlock[][]) =>
  open_project(program_project({ Scene: { Cat: scripts } }), async (page, services) => {
    await page.context().addCookies([services.add_user().cookie]);
    await page.addInitScript(install_fake_camera);
  });

const track_states = (page: Page) =>
  expect.poll(() => page.evaluate(() => fake_camera.tracks.map(({ readyState }) => readyState)));

/** Stops the program while the browser still asks for the camera, and grants it afterwards. */
async function stop_while_starting(page: Page) {
  await page.evaluate('fake_camera.permission = new Promise((grant) => Object.assign(window, { grant })), 0');
  const before = await page.evaluate(() => fake_camera.requests);
  await press_start(page);
  await page.waitForFunction((count) => fake_camera.requests > count, before);
  await button(page, 'Stop').click();
  await page.evaluate('grant()');
  await track_states(page).toEqual(Array(before + 1).fill('ended'));
}

test('the camera lies mirrored behind the actors, fades, senses motion, and ends with the run', async () => {
  const sensed = (action_type: string) => block('get_camera_data', { target: '__self', action_type });
  const compare = (A: TestBlock, OP: string, B: number) => block('logic_compare', { A, OP, B });
  const until = (condition: TestBlock) => block('wait_until', { condition });
  await using opened = await open_with_camera(
    [start, block('set_camera_status', { status: 'true' })],
    [start, until(compare(sensed('motion'), 'GT', 50)), note(sensed('direction')), block('self_disappear')],
    on_key('f', block('set_camera_opcity', { opcity: 50 })),
  );
  const { page, problems } = opened;
  const see = (x: number, y: number) => expect.poll(() => stage_colour(page, { x, y }));
  await press_start(page);
  await see(-200, 0).toBe('#f00');
  await see(200, 0).toBe('#0f0');
  await page.keyboard.press('f');
  await see(-200, 0).toBe('#f88');
  await see(0, 0).toBe('#00f');

  // A black curtain rises to the middle of the actor.
  await page.evaluate(
    'fake_camera.paint = (context) => ((context.fillStyle = "#000"), context.fillRect(0, 240, 640, 240)), 0',
  );
  await see(10, -15).toBe('#888');
  expect(Math.abs(Number((await read_out(page))[0]) - 90)).toBeLessThan(30);
  await button(page, 'Stop').click();
  await see(-200, 0).toBe('#fff');
  await stop_while_starting(page);
  expect(problems).toEqual([]);
});

test('a cover that the clock saves during a game does not show what the camera sees', async () => {
  await using opened = await open_with_camera([start, block('set_camera_status', { status: 'true' })]);
  const { page } = opened;
  await is_signed_in(page);
  await page.clock.install();
  const saved_cover = async (save: () => Promise<void>) => {
    const stored = page.waitForResponse((response) => response.url().endsWith('/tavlon/r2/work') && response.ok());
    await save();
    const { preview } = (await stored).request().postDataJSON();
    return decode_jpeg(await (await fetch(preview)).arrayBuffer());
  };
  await saved_cover(() => button(page, 'Save').click());
  await notice(page, 'Saved to the cloud');
  await move_actor(page, 60);
  await press_start(page);
  await expect.poll(() => stage_colour(page, { x: -200, y: 0 })).toBe('#f00');
  const { data, width, height } = await saved_cover(() => page.clock.fastForward(301_000));
  const left = (width * height) / 2 + 40;
  expect([...data.subarray(left * 4, left * 4 + 3)]).toEqual([255, 255, 255]);
});

test('the scanner closes when it has read a code, or is closed without one', async () => {
  const scan = [block('turn_on_the_qrcode_camera'), note(block('get_recognition_result'))];
  const show = block('display_recognition_result');
  await using opened = await open_with_camera([start, ...scan, show, ...scan, show, note(1)]);
  const { page, problems } = opened;
  const show_code = async (text: string) =>
    page.evaluate(
      async (src) => {
        const image = Object.assign(new Image(), { src });
        await image.decode();
        fake_camera.paint = (context) => context.drawImage(image, 120, 40, 400, 400);
      },
      await toDataURL(text, { width: 400 }),
    );
  await show_code('example.com/a');
  await press_start(page);
  const link = page.getByRole('link', { name: 'Visit the website' });
  expect(await link.getAttribute('href')).toBe('https://example.com/a');
  await track_states(page).toEqual(['ended']);

  await page.evaluate('fake_camera.paint = (context) => context.fillRect(0, 0, 640, 480), 0');
  await page.locator('.qrscan-result').click({ position: { x: 9, y: 9 } });
  await page.getByRole('dialog', { name: 'Hold the QR code' }).getByRole('button', { name: 'Close' }).click();
  await page.getByText('Nothing was recognized').waitFor();
  await page.getByText('Click to continue').click();
  await expect.poll(() => read_out(page)).toEqual(['example.com/a', '', '1']);
  await button(page, 'Stop').click();
  await stop_while_starting(page);
  expect(problems).toEqual([]);
});

test('a face is sent as its middle square, and the blocks report the answer of this run only', async () => {
  const traits = [
    block('get_face_age'),
    block('get_emotion_result'),
    block('get_glasses', { glasses: 'sun' }),
    block('get_face_shape_result'),
  ];
  const detect = [block('capture_or_upload_face_pic'), ...traits.map(note)];
  await using opened = await open_with_camera([start, ...detect, ...detect]);
  const { page, problems } = opened;
  const sent: Buffer[] = [];
  const face = { age: 9, emotion: { type: 'happy' }, gender: { type: 'female' }, glasses: { type: 'sun' } };
  const answers = [{ result: { face_list: [face] } }, {}];
  await page.route('**/face_detect', async (route) => {
    sent.push(Buffer.from(await (await fetch(route.request().postDataJSON().image_url)).arrayBuffer()));
    if (answers.length > 0) await route.fulfill({ json: answers.shift() });
  });
  const choose_file = async (name: string, mimeType: string, buffer: Buffer) => {
    const chooser = page.waitForEvent('filechooser');
    await button(page, 'Upload Image').click();
    await (await chooser).setFiles({ name, mimeType, buffer });
  };
  // 900 × 300: only the middle third is white.
  const wide = Uint8Array.from({ length: 900 * 300 * 4 }, (_, at) =>
    at % 4 === 3 || Math.floor(((at >> 2) % 900) / 300) === 1 ? 255 : 0,
  );

  await press_start(page);
  // The second click of an impatient child hits the button that confirms.
  await double_click(button(page, 'Take Photo'));
  await button(page, 'Confirm').click();
  await expect.poll(() => sent).toHaveLength(1);
  await choose_file('face.gif', 'image/gif', await toBuffer('no face'));
  await notice(page, 'Only the jpg');
  await choose_file('face.png', 'image/png', Buffer.from(UPNG.encode([wide.buffer], 900, 300, 0)));
  await button(page, 'Confirm').click();
  await expect
    .poll(() => read_out(page))
    .toEqual([...['9', 'happy', 'true', 'not recognized'], ...['NaN', 'NaN', 'false', 'NaN']]);
  await notice(page, 'Face shapes and glasses cannot be recognized');
  await notice(page, 'No face was found');
  const [snapshot, file] = sent.map((image) => decode_jpeg(image));
  expect([snapshot, file]).toMatchObject(Array(2).fill({ width: 256, height: 256 }));
  // The snapshot is not mirrored.
  expect(snapshot?.data[1]).toBeGreaterThan(200);
  expect(file?.data.every((value) => value > 200)).toBe(true);
  await button(page, 'Stop').click();

  // A press in the window does not end the run of a stack that was clicked.
  answers.push({});
  await page.getByText('Shoot or upload images to identify faces').first().click({ force: true });
  await button(page, 'Take Photo').click();
  await button(page, 'Confirm').click();
  await expect.poll(() => sent).toHaveLength(3);
  await button(page, 'Take Photo').waitFor();

  await press_start(page);
  await button(page, 'Take Photo').click();
  const dropped = page.waitForEvent('requestfailed', (request) => request.url().endsWith('face_detect'));
  await button(page, 'Confirm').click();
  await expect.poll(() => sent).toHaveLength(4);
  await button(page, 'Stop').click();
  await dropped;
  await stop_while_starting(page);
  expect(problems).toEqual([]);

  await page.route('**/upload', () => {});
  await press_start(page);
  await button(page, 'Take Photo').click();
  await Promise.all([page.waitForRequest('**/upload'), button(page, 'Confirm').click()]);
  await button(page, 'Stop').click();
  await page.getByText('Detecting the image').waitFor({ state: 'detached' });
  expect(await page.evaluate(() => notices.some((said) => said.includes('Upload failed')))).toBe(false);
});
