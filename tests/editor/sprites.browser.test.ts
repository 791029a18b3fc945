import { crc32, deflateSync } from 'node:zlib';
import { GIFEncoder } from 'gifenc';
import type { Page } from 'playwright-core';
import UPNG from 'upng-js';
import { expect, test } from 'vitest';
import type { ProjectDocument } from '#document/project_document.ts';
import { program_project } from '#runtime/testing/program_project.ts';
import { block } from '#vorn/testing';
import { read_pixels } from '../features/painter/painter_page.ts';
import { at_rest, begin_presses, double_click, double_click_at, notice, stop_clock } from '../support/browser.ts';
import { button, open_editor, x_field } from '../support/editor.ts';
import { endless_drawing } from '../support/endless_drawing.ts';
import { open_project, press_start } from '../support/program.ts';
import { stage_colour } from '../support/stage_colour.ts';

const card = (page: Page, name: string) =>
  page.locator('.entity', { has: page.locator('.entity-name', { hasText: new RegExp(`^${name}$`) }) });

/** Reads something of the project's document. */
const read_project = <Value>(page: Page, read: (project: ProjectDocument) => Value) =>
  page.evaluate(`(${read})(ot_adapter.getDoc())`) as Promise<Value>;

/** The actors of the scene as the project holds them: those of a group in brackets. */
const read_groups = (page: Page) =>
  read_project(page, ({ theatre: { scenes, groups, actors } }) =>
    Object.values(scenes)[0]?.group_order.map((id) => {
      const names = (groups[id]?.actors ?? []).map((actor) => actors[actor]?.name).join(' ');
      return groups[id]?.is_group ? `[${names}]` : names;
    }),
  );

async function choose_in_menu(page: Page, actor: string, entry: string) {
  await card(page, actor).click({ button: 'right' });
  await page.getByText(entry, { exact: true }).click();
}

async function rename(page: Page, actor: string, typed: string, end = 'Enter') {
  await card(page, actor).locator('.entity-name').dblclick();
  const field = page.getByRole('textbox', { name: 'Change name' });
  await field.fill(typed);
  await field.press(end);
  await field.waitFor({ state: 'detached' });
}

/** Picks something up and holds it over the middle of something else. */
async function drag(page: Page, from: string, to: string) {
  await at_rest(page);
  const [start, end] = await Promise.all([page.locator(from).boundingBox(), page.locator(to).boundingBox()]);
  if (!start || !end) throw new Error('There is nothing to drag.');
  await page.mouse.move(start.x + start.width / 2, start.y + 20);
  await page.mouse.down();
  await page.locator('.carried-item').waitFor();
  await page.mouse.move(end.x + end.width / 2, end.y + end.height / 2, { steps: 4 });
  await page.locator('.guides-x').waitFor();
}

test('actors are renamed, grouped and dragged; Escape puts them back', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await rename(page, 'Velmora_Jump_Jump', 'A#');
  await notice(page, 'Illegal characters are deleted.');
  await choose_in_menu(page, 'A', 'Copy');
  await rename(page, 'A\\(1\\)', '');
  await notice(page, 'Please enter name.');
  await rename(page, 'A\\(1\\)', 'B');
  await rename(page, 'B', 'C', 'Escape');
  await rename(page, 'B', 'A');
  expect(await read_groups(page)).toEqual(['A', 'A(1)']);

  await choose_in_menu(page, 'A', 'Create Group');
  await page.getByText('A Group').waitFor();
  await drag(page, '.entity:has-text("A(1)")', '.group-tab');
  await page.keyboard.press('Escape');
  await page.mouse.up();
  expect(await read_groups(page)).toEqual(['[A]', 'A(1)']);
  await drag(page, '.entity:has-text("A(1)")', '.group-tab');
  await page.mouse.up();
  expect(await read_groups(page)).toEqual(['[A(1) A]']);
  expect(problems).toEqual([]);
});

test('a double click on an entry of the menu copies an actor once, and leaves what lies below the entry alone', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await card(page, 'Velmora_Jump_Jump').click({ button: 'right' });
  const entry = page.getByText('Copy', { exact: true });
  // Where it covers the actor's name.
  await entry.hover({ position: { x: 20, y: 18 } });
  const { x, y } = (await entry.boundingBox()) as DOMRect;
  const press = await begin_presses(page);
  await press(x + 20, y + 18, 0);
  await card(page, 'Velmora_Jump_Jump\\(1\\)').waitFor();
  await press(x + 20, y + 18, 300);
  expect(await page.getByRole('textbox', { name: 'Change name' }).count()).toBe(0);
  await rename(page, 'Velmora_Jump_Jump', 'A');
  expect(await read_groups(page)).toEqual(['A', 'Velmora_Jump_Jump(1)']);
  expect(problems).toEqual([]);
});

test('a double click on "Random" selects the new actor, not the card below the button', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await choose_in_menu(page, 'Velmora_Jump_Jump', 'Copy');
  await card(page, 'Velmora_Jump_Jump\\(1\\)').waitFor();
  const { x = 0, y = 0 } = (await card(page, 'Background').locator('.entity-name').boundingBox()) ?? {};
  await button(page, 'Add sprites').click();
  await button(page, 'Random').waitFor();
  await at_rest(page);
  await double_click_at(page, x + 20, y + 5);
  expect(await page.getByRole('textbox', { name: 'Change name' }).count()).toBe(0);
  const before = ['Velmora_Jump_Jump', 'Velmora_Jump_Jump(1)', 'Background'];
  await expect.poll(() => page.locator('.entity-selected .entity-name').textContent()).not.toBeOneOf(before);
  expect(problems).toEqual([]);
});

test('the menu of a button closes by a second click on it, but not by a double click', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await card(page, 'Velmora_Jump_Jump').getByRole('button', { name: 'Style' }).click();
  const menu = page.getByRole('menu');
  const click_and_expect = async (count: number) => {
    await button(page, 'Add Style').click();
    await expect.poll(() => menu.count()).toBe(count);
  };
  await click_and_expect(1);
  await click_and_expect(0);
  await page.keyboard.press('Enter');
  await expect.poll(() => menu.count()).toBe(1);
  await click_and_expect(0);
  await double_click(button(page, 'Add Style'));
  await expect.poll(() => menu.count()).toBe(1);
  expect(problems).toEqual([]);
});

test('a press on the selected actor gives it back its frame on the stage, which a run has taken away', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  await press_start(page);
  await button(page, 'Stop').click();
  await button(page, 'Start').waitFor();
  await card(page, 'Velmora_Jump_Jump').click();
  // The white button at the frame's corner.
  await expect.poll(() => stage_colour(page, { x: -64, y: -104 })).toBe('#fff');
  expect(problems).toEqual([]);
});

test('whoever clicks a name and goes on at once to a field keeps the keys there', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const places = await Promise.all(
    [card(page, 'Velmora_Jump_Jump').locator('.entity-name'), x_field(page)].map((place) => place.boundingBox()),
  );
  await stop_clock(page);
  for (const place of places) await page.mouse.click((place?.x ?? 0) + 8, (place?.y ?? 0) + 8);
  await page.clock.runFor(1000);
  await page.clock.resume();
  expect(await x_field(page).evaluate((field) => field === document.activeElement)).toBe(true);
});

test('the variables of copied actors hide neither those of the original nor each other on the stage', async () => {
  const project: ProjectDocument = JSON.parse(program_project({ Scene: { Cat: [] } }));
  Object.assign(project.variables.out ?? {}, { is_global: false, current_entity: 'Cat' });
  await using opened = await open_project(JSON.stringify(project));
  const { page, problems } = opened;
  for (const _ of [1, 2]) await choose_in_menu(page, 'Cat', 'Copy');
  await card(page, 'Cat\\(2\\)').waitFor();
  const places = () =>
    read_project(page, ({ variables }) => Object.values(variables).map(({ position: { x, y } }) => `${x} ${y}`));
  await expect.poll(async () => new Set(await places()).size).toBe(3);
  expect(await places()).toContain('-300 440');
  expect(problems).toEqual([]);
});

test('a script that is dropped on an actor is copied to it, and goes back to its place', async () => {
  await using opened = await open_editor();
  const { page, problems } = opened;
  /** "type id" of the blocks of the actor and of the scene. */
  const read_scripts = () =>
    read_project(page, ({ theatre }) =>
      [...Object.values(theatre.actors), ...Object.values(theatre.scenes)].map(({ block_data_json: { blocks } }) =>
        Object.values(blocks)
          .map(({ id, type }) => `${type} ${id}`)
          .sort(),
      ),
    );
  const scripts = page.locator('.block-workspace .blocklyBlockCanvas').first();
  // The scene's scripts are left where the place of the actor's is out of view.
  await card(page, 'Background').click();
  await page.mouse.move(1000, 600);
  await page.mouse.wheel(0, 800);
  await card(page, 'Velmora_Jump_Jump').click();
  const [actor = [], scene = []] = await read_scripts();
  const loop = scripts.getByText('forever');
  const target = await card(page, 'Background').boundingBox();
  const drag_to_scene = async () => {
    await at_rest(page);
    // Each time: a slow drag along the edge has scrolled the scripts.
    const { x = 0, y = 0 } = (await loop.boundingBox()) ?? {};
    await page.mouse.move(x + 5, y + 5);
    await page.mouse.down();
    await page.mouse.move((target?.x ?? 0) + 60, (target?.y ?? 0) + 40, { steps: 4 });
    await page.locator('.takes-block').waitFor();
  };
  await drag_to_scene();
  await page.keyboard.press('Escape');
  await page.mouse.up();
  expect(await read_scripts()).toEqual([actor, scene]);

  await drag_to_scene();
  await page.mouse.up();
  const [actor_now, scene_now = []] = await read_scripts();
  expect(actor_now).toEqual(actor);
  const added = scene_now.filter((block) => !scene.includes(block));
  const type_of = (block: string) => block.split(' ')[0];
  expect(added.map(type_of)).toEqual(actor.map(type_of).filter((type) => type !== 'start_on_click'));
  expect(added.filter((block) => actor.includes(block))).toEqual([]);

  await page.getByRole('treeitem', { name: 'Pen' }).click();
  await at_rest(page);
  const stamp = await page.locator('.blocklyFlyout').getByText('stamp', { exact: true }).first().boundingBox();
  await page.mouse.move((stamp?.x ?? 0) + 5, (stamp?.y ?? 0) + 5);
  await page.mouse.down();
  await page.mouse.move((target?.x ?? 0) + 60, (target?.y ?? 0) + 40, { steps: 4 });
  await page.mouse.up();
  await expect.poll(async () => (await read_scripts())[1]?.join()).toContain('image_stamp');

  // Whoever goes to the scene sees both.
  await card(page, 'Background').click();
  const area = await page.locator('.block-workspace .blocklySvg').first().boundingBox();
  for (const text of ['costume', 'stamp']) {
    const { x, y } = (await scripts.getByText(text, { exact: true }).boundingBox()) ?? { x: 0, y: 0 };
    expect([x > (area?.x ?? 0), y > (area?.y ?? 0), x < 1440, y < 900]).toEqual([true, true, true, true]);
  }
  expect(problems).toEqual([]);
});

/** An opaque image in one colour. */
function make_png(width: number, height: number) {
  const chunk = (type: string, data: Buffer) => {
    const body = Buffer.concat([Buffer.from(type), data]);
    const [length, sum] = [Buffer.alloc(4), Buffer.alloc(4)];
    length.writeUInt32BE(data.length);
    sum.writeUInt32BE(crc32(body));
    return Buffer.concat([length, body, sum]);
  };
  const header = Buffer.alloc(13);
  header.writeUInt32BE(width, 0);
  header.writeUInt32BE(height, 4);
  header.set([8, 2], 8);
  const rows = Buffer.alloc((width * 3 + 1) * height, 0);
  const signature = Buffer.from('\x89PNG\r\n\x1a\n', 'latin1');
  return Buffer.concat([
    signature,
    chunk('IHDR', header),
    chunk('IDAT', deflateSync(rows)),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

function make_gif(width: number, height: number, frames: number) {
  const gif = GIFEncoder();
  for (let i = 0; i < frames; i++) {
    gif.writeFrame(new Uint8Array(width * height).fill(i), width, height, {
      palette: Array.from({ length: frames }, (_, red) => [red, 0, 0]),
    });
  }
  gif.finish();
  return Buffer.from(gif.bytes());
}

const ORANGE = [255, 128, 0, 255];
const BLUE = [0, 128, 255, 255];

/** Half orange, half blue. Above them may be a transparent strip with a line of all greys: too many for a small PNG. */
function make_flag(has_strip: boolean) {
  const [width, height] = [400, 300];
  const pixels = new Uint8Array(width * height * 4);
  for (let at = has_strip ? 20 * width : 0; at < width * height; at++)
    pixels.set(at % width < width / 2 ? ORANGE : BLUE, at * 4);
  if (has_strip) for (let grey = 0; grey < 256; grey++) pixels.set([grey, grey, grey, 255], grey * 4);
  return Buffer.from(UPNG.encode([pixels.buffer], width, height, 0, [], true));
}

const evil_drawing = `<svg xmlns="http://www.w3.org/2000/svg" width="90" height="60" onload="document.title='evil'">
  <script>document.title = 'evil'</script><image href="/works/evil" width="9" height="9"/>
  <foreignObject width="90" height="60"><img xmlns="http://www.w3.org/1999/xhtml" src="/works/evil" onerror="document.title='evil'"/></foreignObject>
</svg>`;

async function open_chooser(page: Page) {
  const chooser = page.waitForEvent('filechooser');
  await button(page, 'Add sprites').click();
  await button(page, 'Upload').click();
  return chooser;
}

async function upload(page: Page, files: Record<string, Buffer>, chooser = open_chooser(page)) {
  const types: Record<string, string> = { png: 'image/png', gif: 'image/gif', svg: 'image/svg+xml' };
  await (await chooser).setFiles(
    Object.entries(files).map(([name, buffer]) => ({ name, buffer, mimeType: types[name.slice(-3)] ?? 'text/plain' })),
  );
}

test('images of one file or many become actors: large ones smaller, animations with all their frames', async () => {
  await using opened = await open_editor();
  const { page, services } = opened;
  const title = await page.title();
  const get_size = (name: string) =>
    card(page, name)
      .locator('img')
      .evaluate(async (image: HTMLImageElement) => {
        await image.decode();
        return [image.naturalWidth, image.naturalHeight];
      });

  await upload(page, {
    'hill.png': make_png(5000, 3000),
    'flag.png': make_flag(true),
    // Many programs write more into a file than its image.
    'opaque.png': Buffer.concat([make_flag(false), Buffer.alloc(20_000)]),
    'broken.png': Buffer.from('no image'),
    'walk.gif': make_gif(40, 30, 12),
    'endless.svg': Buffer.from(endless_drawing),
    'old.svg': Buffer.from('<svg width="90" height="60"><path d="M0 0h90v60z"/></svg>'),
    'drawing.svg': Buffer.from(evil_drawing),
  });
  await notice(page, 'broken.png · The file may be corrupted');
  await notice(page, 'endless.svg · They take too long to draw');
  await notice(page, 'Optimized the image to fit the size.');
  await card(page, 'drawing').waitFor();
  expect(await read_groups(page)).toEqual(['drawing', 'old', 'walk', 'opaque', 'flag', 'hill', 'Velmora_Jump_Jump']);
  expect(await get_size('hill')).toEqual([620, 372]);
  expect(await get_size('walk')).toEqual([40, 30]);
  expect(await get_size('drawing')).toEqual([90, 60]);
  expect(await get_size('old')).toEqual([90, 60]);
  const halves: [number, number][] = [
    [100, 50],
    [300, 50],
  ];
  for (const name of ['flag', 'opaque']) {
    const flag = (await card(page, name).locator('img').getAttribute('src')) ?? '';
    expect((await read_pixels(page, flag, halves)).pixels).toEqual([ORANGE, BLUE]);
  }
  const frames = await read_project(page, ({ theatre }) =>
    Object.values(theatre.actors).map(({ name, styles, scale }) => `${name} ${styles.length} ${scale}`),
  );
  expect(frames).toContain('walk 12 100');
  expect(frames).toContain('hill 1 100');
  expect(await page.title()).toBe(title);
  expect(services.received.filter(({ path }) => path.includes('evil'))).toEqual([]);

  const name = page.getByRole('textbox', { name: 'Name', exact: true });
  await upload(page, { 'late.png': make_png(3000, 2000) });
  await name.fill('Still typi');
  await card(page, 'late').waitFor();
  await name.press('End');
  await name.pressSequentially('ng');
  await name.press('Enter');
  await card(page, 'Still typing').waitFor();

  await card(page, 'Velmora_Jump_Jump').click();
  const chooser = await open_chooser(page);
  const script = page.locator('.blocklySvg .blocklyBlockCanvas > .blocklyBlock');
  const get_place = async () => Math.round((await script.boundingBox())?.x ?? 0);
  const place = await get_place();
  await script.hover({ position: { x: 80, y: 20 } });
  await page.mouse.down();
  await page.mouse.move(900, 300, { steps: 4 });
  await upload(page, { 'dragged.png': make_png(9, 9) }, Promise.resolve(chooser));
  await card(page, 'dragged').waitFor();
  await page.mouse.move(950, 300);
  await page.mouse.up();
  await expect.poll(get_place).toBeLessThan(place - 50);

  await upload(page, { 'large.png': Buffer.concat([make_png(9, 9), Buffer.alloc(5_242_880)]) });
  await notice(page, 'Upload failed, file too large');
  await notice(page, 'large.png · ');
  await upload(page, { 'game.tpx4': Buffer.from('{}') });
  await notice(page, 'Please add a jpg jpeg png bmp svg gif tpxp4 tpxp file');
});

test('images are added also without the code that makes their files small', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  await page.route(/compression_worker/, (route) => route.abort());
  await upload(page, { 'hill.png': make_png(3000, 1), 'lake.png': make_png(9, 9) });
  await notice(page, 'Something wrong with the network.');
  await card(page, 'lake').waitFor();
  const width = await card(page, 'hill')
    .locator('img')
    .evaluate((image: HTMLImageElement) => image.decode().then(() => image.naturalWidth));
  expect(width).toBe(620);
  await notice(page, 'Loaded Image Successfully');
});

test('an image that is dropped on the styles becomes one, and elsewhere an actor; others say what they are', async () => {
  await using opened = await open_editor();
  const { page } = opened;
  const drop = async (place: string, name: string, type: string, content: Buffer) => {
    const file = { name, type, content: content.toString('base64') };
    const dataTransfer = await page.evaluateHandle(async ({ name, type, content }) => {
      const bytes = await (await fetch(`data:${type};base64,${content}`)).blob();
      const dragged = new DataTransfer();
      dragged.items.add(new File([bytes], name, { type }));
      return dragged;
    }, file);
    await page.dispatchEvent('#content_stage', 'dragenter', { dataTransfer });
    await page.dispatchEvent(place, 'dragenter', { dataTransfer });
    await page.dispatchEvent(place, 'drop', { dataTransfer });
    await page.locator('.drop-shadow').waitFor({ state: 'detached' });
  };
  await card(page, 'Background').click();
  await drop('.for-style', 'sky.png', 'image/png', make_png(5000, 3000));
  await card(page, 'Background').dblclick();
  const sky = page.locator('.style_item_selected', { hasText: 'sky' });
  await sky.waitFor();
  const width = await sky.locator('img').evaluate(async (image: HTMLImageElement) => {
    await image.decode();
    return image.naturalWidth;
  });
  expect(width).toBe(4096);

  await drop('.for-actor', 'bird.png', 'image/png', make_png(9, 9));
  await card(page, 'bird').waitFor();
  // Cut off in the header of its second frame: the browser still shows the first.
  const gif = make_gif(40, 30, 2);
  await drop('.for-actor', 'cut.gif', 'image/gif', gif.subarray(0, gif.lastIndexOf(Buffer.of(0x21, 0xf9)) + 12));
  await notice(page, 'Please import valid gif.');
  await drop('.for-actor', 'game.py', 'text/x-python', Buffer.from('print()'));
  await notice(page, 'Open failed, this file is for Fenn Editor');
});

test('of hundreds of actors the selected one is in view, and one that somebody scrolls to can be dragged', async () => {
  const names = Array.from({ length: 300 }, (_, index) => `A${index}`);
  const go_to_sea = [block('start_on_click'), block('switch_to_screen', { screen: 2 })];
  await using opened = await open_project(
    program_project({ Home: { Cat: [go_to_sea] }, Sea: Object.fromEntries(names.map((name) => [name, []])) }),
  );
  const { page, problems } = opened;
  await page.locator('#screen_2').click();
  await card(page, 'A0').waitFor();
  const list = page.locator('.entity_scroll');
  await list.locator('[data-entity-id="A200"]').evaluate((element) => element.scrollIntoView({ block: 'center' }));
  await card(page, 'A200').click();
  await drag(page, '[data-entity-id="A200"]', '[data-entity-id="A202"]');
  await page.mouse.up();
  const order = () =>
    read_project(page, ({ theatre: { scenes, groups } }) =>
      scenes.Sea?.group_order.map((id) => groups[id]?.actors[0]).slice(199, 204),
    );
  await expect.poll(order).toEqual(['A199', 'A201', 'A200', 'A202', 'A203']);

  // Whoever comes to the scene during a run finds what was selected there last.
  await page.locator('#screen_1').click();
  await card(page, 'Cat').waitFor();
  await press_start(page);
  await card(page, 'A0').waitFor();
  await page.locator('.add-sprites-button').click();
  await page.keyboard.press('Escape');
  await list.locator('.entity-selected', { hasText: 'A200' }).waitFor();
  const is_in_view = () =>
    list.evaluate((element) => {
      const [view, selected] = [element, element.querySelector('.entity-selected')].map((one) =>
        one?.getBoundingClientRect(),
      );
      return Boolean(view && selected && selected.top >= view.top - 1 && selected.bottom <= view.bottom + 1);
    });
  await expect.poll(is_in_view).toBe(true);
  expect(problems).toEqual([]);
});
