import { readFileSync } from 'node:fs';
import { decode as decode_jpeg } from 'jpeg-js';
import type { Page } from 'playwright-core';
import { expect, test } from 'vitest';
import type { Point, VideoEntry } from '#document/project_document.ts';
import { build_sheet_description } from '#features/video/convert/frame_sheets.ts';
import { program_project } from '#runtime/testing/program_project.ts';
import { block, type TestBlock } from '#vorn/testing';
import { at_rest, notice } from '../../support/browser.ts';
import { button, save_to_local } from '../../support/editor.ts';
import { open_project, page_point, press_start } from '../../support/program.ts';
import { page_colour, stage_colour } from '../../support/stage_colour.ts';
import { open_signed_in } from '../cloud/cloud_editor.ts';
import { hear, install_audio_probe, MICROPHONE_PITCH, tone_file } from '../sounds/audio_probe.ts';
import { on_key } from '../sounds/sound_project.ts';

const [GREEN, RED, BLUE, WHITE] = ['#0f0', '#f00', '#00f', '#fff'];
const clip = (name: string) => readFileSync(new URL(`clips/${name}.mp4`, import.meta.url));

function video_project(scripts: TestBlock[][] = [], video?: Partial<VideoEntry>) {
  const project = JSON.parse(program_project({ Scene: { Cat: scripts } }));
  const record = { id: 'v', name: 'clip', visible: true, x: 0, y: -200, width: 320, height: 240, scale: 1, ...video };
  return { ...project, toolbox: { video: true }, theatre: { ...project.theatre, videos: video ? { v: record } : {} } };
}

const see = (page: Page, point: Point, colour: string) => expect.poll(() => stage_colour(page, point)).toBe(colour);

async function add_clip(page: Page, name: string, buffer: Buffer) {
  const chooser = page.waitForEvent('filechooser');
  await page.locator('.add-video').click();
  await (await chooser).setFiles({ name, mimeType: 'video/mp4', buffer });
}

async function drag(page: Page, from: Point, to: Point) {
  const [start, end] = [await page_point(page, from), await page_point(page, to)];
  await page.mouse.move(start.x, start.y);
  await page.mouse.down();
  await page.mouse.move(end.x, end.y, { steps: 4 });
  await page.mouse.up();
}

async function saved_videos(page: Page) {
  const saved = await save_to_local(page);
  return Object.values(saved.theatre.videos);
}

/** As graphics cards decode: they have room for few frames, and go on once these are closed. */
function keep_few_frames() {
  const { close } = VideoFrame.prototype;
  const open = new Set<VideoFrame>();
  const waiting: (() => void)[] = [];
  const hand_out = () => {
    while (open.size < 4 && waiting.length > 0) waiting.shift()?.();
  };
  VideoFrame.prototype.close = function () {
    close.call(this);
    if (open.delete(this)) hand_out();
  };
  self.VideoDecoder = class extends VideoDecoder {
    constructor({ output, error }: VideoDecoderInit) {
      const give = (frame: VideoFrame) => {
        open.add(frame);
        output(frame);
      };
      super({
        error,
        output(frame) {
          waiting.push(() => give(frame));
          hand_out();
        },
      });
    }
    override async flush() {
      await super.flush();
      while (waiting.length > 0) await new Promise((resolve) => setTimeout(resolve));
    }
  };
}

test('a clip is checked, uploaded, converted for phones, and placed on the stage', async () => {
  await using opened = await open_signed_in(() => video_project());
  const { page, services, problems } = opened;
  await page.getByRole('treeitem', { name: 'Video' }).click();
  await add_clip(page, 'other.mp4', clip('vp9'));
  await notice(page, 'Only support H.264');
  expect(services.received.filter(({ path }) => path === '/upload')).toEqual([]);

  await page.route('**/conversion_worker*', async (route) => {
    const response = await route.fetch();
    await route.fulfill({ response, body: `(${keep_few_frames})();${await response.text()}` });
  });
  await add_clip(page, 'my.holiday.clip.mp4', clip('green_then_red'));
  await button(page, 'convert').click();
  await notice(page, 'Video converted');
  await see(page, { x: 0, y: 0 }, GREEN);
  await drag(page, { x: 0, y: 0 }, { x: 100, y: -200 });
  await drag(page, { x: 260, y: -320 }, { x: 180, y: -260 });
  await see(page, { x: 0, y: 0 }, BLUE);

  const [video] = await saved_videos(page);
  const near = (value: number) => expect.closeTo(value, -1);
  expect(video).toMatchObject({ name: 'myholidayclip', x: near(100), y: near(-200), width: near(160) });
  const download = async (url: unknown) => Buffer.from(await (await fetch(String(url))).arrayBuffer());
  expect(video?.url).toMatch(/^data:video/);
  expect(await download(video?.url)).toEqual(clip('green_then_red'));
  expect((await download(video?.sound_url)).length / 5).toBeCloseTo(48_000 / 8, -3);
  const { frames, meta } = JSON.parse(String(await download(video?.json_array?.[0])));
  expect([Object.keys(frames).length, [meta.image]]).toEqual([50, video?.img_array]);
  const { width, height, data } = decode_jpeg(await download(meta.image));
  expect([width, height]).toEqual([3840, 1200]);
  const is_red = ({ frame }: { frame: Point }) => Number(data[((frame.y + 120) * width + frame.x + 160) * 4]) > 128;
  expect(Object.values<{ frame: Point }>(frames).findIndex(is_red)).toBe(20);
  expect(problems).toEqual([]);
});

test('a clip that a stage of another shape would leave outside is drawn in it', async () => {
  const url = `data:video/mp4;base64,${clip('green_then_red').toString('base64')}`;
  const project = video_project([], { url, width: 80, height: 60, y: -385 });
  await using opened = await open_project(JSON.stringify(project));
  const { page } = opened;
  await see(page, { x: 0, y: -385 }, GREEN);
  await button(page, 'Stage Proportion: Portrait').click();
  await page.getByText('Landscape 4:3').click();
  const point = () => page_point(page, { x: 0, y: -330 }, { width: 960, height: 720 });
  await expect.poll(async () => page_colour(page, await point())).toBe(GREEN);
  await button(page, 'Stage Proportion: Landscape 4:3').click();
  await page.getByText('Portrait').click();
  await see(page, { x: 0, y: -385 }, GREEN);
});

test('a clip that has been uploaded during a game comes after it, with its question', async () => {
  await using opened = await open_signed_in(() => video_project());
  const { page, services } = opened;
  let arrive = () => {};
  services.set_fault('/upload', { until: new Promise<void>((done) => (arrive = done)) });
  await page.getByRole('treeitem', { name: 'Video' }).click();
  await Promise.all([page.waitForRequest('**/upload'), add_clip(page, 'clip.mp4', clip('green_then_red'))]);
  await press_start(page);
  arrive();
  await page.waitForFunction('Object.keys(ot_adapter.getDoc().theatre.videos).length');
  await notice(page, 'Video uploaded');
  await at_rest(page);
  expect([await stage_colour(page, { x: 0, y: 0 }), await button(page, 'convert').count()]).toEqual([BLUE, 0]);
  await button(page, 'Stop').click();
  await button(page, 'Cancel').click();
  await see(page, { x: 0, y: 0 }, GREEN);
});

test('a clip that came in a file is uploaded once, with the first save to the cloud', async () => {
  const url = `data:video/mp4;base64,${clip('silent').toString('base64')}`;
  await using opened = await open_signed_in(() => video_project([], { url }));
  const { page, services } = opened;
  const save = async () => {
    const saved = page.waitForResponse((response) => response.url().endsWith('/tavlon/r2/work') && response.ok());
    await button(page, 'Save').click();
    const { work_url } = (await saved).request().postDataJSON();
    const { theatre } = await (await fetch(work_url)).json();
    return theatre.videos.v.url;
  };
  const stored = await save();
  expect(stored.startsWith(services.url)).toBe(true);
  await notice(page, 'Saved to the cloud');
  await page.getByRole('treeitem', { name: 'Video' }).click();
  await button(page, 'Hide: clip').click();
  expect(await save()).toBe(stored);
});

test('a clip cut out of a longer one is converted; a conversion that fails or loses its clip lets the project be saved', async () => {
  await using opened = await open_signed_in(() => video_project());
  const { page } = opened;
  await page.getByRole('treeitem', { name: 'Video' }).click();
  await add_clip(page, 'silent.mp4', clip('silent'));
  await button(page, 'convert').click();
  await notice(page, 'could not be converted');
  const answer = () => page.getByRole('dialog').getByRole('button', { name: 'Delete' }).click();
  await button(page, 'Delete: silent').click();
  await answer();
  await add_clip(page, 'cut.mp4', clip('cut'));
  await button(page, 'convert').click();
  await notice(page, 'Video converted');
  await button(page, 'Delete: cut').click();
  await answer();

  await page.route('**/conversion_worker*', (route) => route.fulfill({ body: '', contentType: 'text/javascript' }));
  await add_clip(page, 'stuck.mp4', clip('green_then_red'));
  await button(page, 'convert').click();
  await button(page, 'Save').click();
  await notice(page, 'unable to save');
  await button(page, 'Delete: stuck').click();
  await answer();
  await notice(page, 'Video conversion cancelled');
  const saved = page.waitForResponse((response) => response.url().endsWith('/tavlon/r2/work') && response.ok());
  await button(page, 'Save').click();
  await saved;
});

test('without any network, blocks play, pause and hide a clip whose pixels are not square, and a stop brings it back', async () => {
  const video = { video: 'v' };
  const film = clip('green_then_red');
  film.writeUInt32BE(2, film.indexOf('pasp') + 4);
  const url = `data:video/mp4;base64,${film.toString('base64')}`;
  const project = video_project(
    [
      [block('start_on_click'), block('play_video_until_end', video), block('self_disappear')],
      [
        block('start_on_click'),
        block('wait', { time: 0 }),
        block('continue_pause_video', { option: 'pause', ...video }),
      ],
      on_key('c', block('continue_pause_video', { option: 'continue', ...video })),
      on_key('h', block('show_hide_video', { display: 'hide', ...video })),
    ],
    { url },
  );
  await using opened = await open_project(JSON.stringify(project), (page) =>
    page.addInitScript(() => {
      Object.defineProperty(Navigator.prototype, 'onLine', { get: () => false });
      const { play } = HTMLMediaElement.prototype;
      HTMLMediaElement.prototype.play = function () {
        Object.assign(window, { playing: this });
        return play.call(this);
      };
    }),
  );
  const { page, problems } = opened;
  const [on_clip, on_actor] = [
    { x: 0, y: -200 },
    { x: 0, y: 0 },
  ];
  await see(page, on_clip, GREEN);
  await press_start(page);
  await page.waitForFunction('window.playing?.paused && !playing.muted && playing.webkitAudioDecodedByteCount > 0');
  expect(await stage_colour(page, on_actor)).toBe(BLUE);
  await page.keyboard.press('c');
  await see(page, on_clip, RED);
  await see(page, on_actor, WHITE);
  await page.keyboard.press('h');
  await see(page, on_clip, WHITE);
  await button(page, 'Stop').click();
  await see(page, on_clip, GREEN);
  expect(problems).toEqual([]);
});

test('on a phone the sound of a clip, once over, stays so when the images go on after a pause', async () => {
  const video = { video: 'v' };
  const change = (option: string) => block('continue_pause_video', { option, ...video });
  const scripts = [
    [block('start_on_click'), block('play_video_until_end', video), block('self_disappear')],
    on_key('p', change('pause')),
    on_key('c', change('continue')),
  ];
  const data_url = (type: string, content: string | Buffer) =>
    `data:${type};base64,${Buffer.from(content).toString('base64')}`;
  const image = data_url('image/svg+xml', '<svg xmlns="http://www.w3.org/2000/svg" width="32" height="24"/>');
  const sheet = build_sheet_description(image, { width: 1, height: 1 }, 30);
  const project = video_project(scripts, {
    json_array: [data_url('application/json', sheet)],
    sound_url: data_url('audio/mpeg', await tone_file(400, 1)),
  });
  await using opened = await open_project(JSON.stringify(project), async (page) => {
    await page.addInitScript(install_audio_probe, MICROPHONE_PITCH);
    await page.addInitScript(() => {
      Object.defineProperty(Navigator.prototype, 'userAgent', { get: () => 'Android' });
      const { start } = AudioBufferSourceNode.prototype;
      AudioBufferSourceNode.prototype.start = function (...when) {
        if (this.buffer?.duration === 1) Object.assign(window, { starts: (Reflect.get(window, 'starts') ?? 0) + 1 });
        return start.apply(this, when);
      };
    });
  });
  const { page } = opened;
  await press_start(page);
  await hear(page, 400);
  await hear(page, 0);
  await page.keyboard.press('p');
  await page.keyboard.press('c');
  await see(page, { x: 0, y: 0 }, WHITE);
  expect(await page.evaluate('starts')).toBe(1);
});

test('a clip that cannot be decoded stays in the project, and holds no script', async () => {
  const script = [block('start_on_click'), block('play_video_until_end', { video: 'v' }), block('self_disappear')];
  await using opened = await open_project(JSON.stringify(video_project([script], { url: 'data:video/mp4,none' })));
  await press_start(opened.page);
  await see(opened.page, { x: 0, y: 0 }, WHITE);
  expect(await saved_videos(opened.page)).toMatchObject([{ name: 'clip' }]);
});
