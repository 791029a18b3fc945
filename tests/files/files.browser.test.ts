import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { expect, test, vi } from 'vitest';
import { keep_notices, notice } from '../support/browser.ts';
import { start_desktop } from '../support/desktop_program.ts';
import { button, choose_in_menu, editor_is_ready } from '../support/editor.ts';

const SQUARE = `<svg xmlns="http://www.w3.org/2000/svg" width="200" height="200"><rect width="200" height="200" fill="red"/></svg>`;

/** A red square in the middle of an empty stage. */
const project = JSON.stringify({
  version: 25,
  project_name: 'Square',
  theatre: {
    scenes_order: ['scene'],
    scenes: { scene: { group_order: ['group'] } },
    groups: { group: { id: 'group', name: '', is_group: false, actors: ['square'], scene: 'scene', visible: true } },
    actors: { square: { name: 'Square', styles: ['red'], scene: 'scene' } },
    styles: { red: { id: 'red', name: 'Red', url: `data:image/svg+xml;base64,${btoa(SQUARE)}` } },
  },
});
const place = (text: string) => {
  const { x, y } = JSON.parse(text).theatre.actors.square;
  return [x, y];
};

async function drag_square(page: Page, by = 40) {
  await editor_is_ready(page);
  const stage = await page.locator('#theater-panel canvas').first().boundingBox();
  if (!stage) throw new Error('There is no stage.');
  const [x, y] = [stage.x + stage.width / 2, stage.y + stage.height / 2];
  await page.mouse.move(x, y);
  await page.mouse.down();
  await page.mouse.move(x + by, y, { steps: 4 });
  await page.mouse.up();
}

const answer = (page: Page, label: string) => page.locator(`[data-report-click="保存确认-${label}"]`).click();
const close_window = (page: Page) => page.close({ runBeforeUnload: true });

test('a broken file leaves the open project, which is saved to its own file', async () => {
  const files = { 'a.tpx4': project, 'b.tpx4': '{' };
  await using desktop = await start_desktop({ files, open: ['a.tpx4'], is_offline: true });
  const { page, read } = desktop;
  await drag_square(page);
  desktop.second_start(join(desktop.folder, 'b.tpx4'));
  await answer(page, '不保存');
  await notice(page, '上传文件错误，请检查源文件');
  await close_window(page);
  await answer(page, '保存');
  expect((await desktop.exited)[0]).toBe(0);
  expect(place(read('a.tpx4'))).toEqual([expect.closeTo(65, -1), expect.closeTo(0, -1)]);
  expect(read('b.tpx4')).toBe('{');
});

test('who closes the window and saves, but names no file, stays in the editor', async () => {
  await using desktop = await start_desktop({ files: { 'old.tpx': project }, open: ['old.tpx'], is_offline: true });
  const { page, read, save_dialog, told } = desktop;
  const dialogs = () => told.filter((message) => message.save_dialog).length;
  await drag_square(page);
  save_dialog.file = undefined;
  await close_window(page);
  await answer(page, '保存');
  await vi.waitFor(() => expect(dialogs()).toBe(1));
  await drag_square(page);
  save_dialog.file = 'new.tpx4';
  await close_window(page);
  await answer(page, '保存');
  expect((await desktop.exited)[0]).toBe(0);
  expect(place(read('new.tpx4'))[0]).toBeGreaterThan(100);
  expect(read('old.tpx')).toBe(project);
});

test('a name that is still being typed counts when the window closes', async () => {
  await using desktop = await start_desktop({ files: { 'a.tpx4': project }, open: ['a.tpx4'], is_offline: true });
  const { page, read } = desktop;
  await editor_is_ready(page);
  await page.getByRole('textbox', { name: '名称', exact: true }).fill('Hero');
  await close_window(page);
  await answer(page, '保存');
  expect((await desktop.exited)[0]).toBe(0);
  expect(JSON.parse(read('a.tpx4')).theatre.actors.square.name).toBe('Hero');
});

test('an older version that is restored leaves the file as it was saved', async () => {
  await using desktop = await start_desktop({ files: { 'a.tpx4': project } });
  const { page, services, read } = desktop;
  const { url, ...session } = services.add_user().cookie;
  const domain = new URL(url).hostname;
  await page.context().addCookies([{ ...session, domain, path: '/', sameSite: 'None', secure: true }]);
  await page.reload();
  await page.evaluate(keep_notices);
  await button(page, 'Child 1').waitFor();
  desktop.second_start(join(desktop.folder, 'a.tpx4'));
  await expect.poll(() => page.locator('#tavlon_header input').inputValue()).toBe('Square');
  await drag_square(page, 10);
  await page.locator('#tv4-save-btn').click();
  await notice(page, '已保存云端，并覆盖“a.tpx4”');
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  const saved = read('a.tpx4');
  expect(place(saved)[0]).toBeGreaterThan(10);

  await drag_square(page);
  await choose_in_menu(page, '文件', '还原历史版本');
  await page.getByRole('button', { name: 'TV4' }).click();
  const versions = () => services.received.filter(({ path }) => path === '/tavlon/r2/work').length;
  await button(page, '还原到此版本').click();
  await expect.poll(versions).toBe(3);
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  expect(read('a.tpx4')).toBe(saved);
});
