/*
 * Runs the desktop program and checks what passes between its window, the file system and the
 * operating system. The page acts through `desktop_shell` and `FS`, while `told` collects what the
 * program asked of the system, such as save dialogs and addresses to open. The second test starts
 * the program again while it runs, then closes the window and awaits the exit.
 */
import { readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { expect, test, vi } from 'vitest';
import type { Services } from '../support/browser.ts';
import { start_desktop } from '../support/desktop_program.ts';
import { button } from '../support/editor.ts';

test('the desktop window keeps files, addresses and messages in their bounds', async () => {
  const files = Object.fromEntries(
    ['Cat', 'Dog'].map((name) => [`${name}.tpxp4`, JSON.stringify({ version: 25, theatre: { entity: { name } } })]),
  );
  await using desktop = await start_desktop({ files, open: Object.keys(files) });
  const { page, folder, told, services } = desktop;
  for (const name of ['Cat', 'Dog']) await button(page, name).waitFor();
  expect(await page.evaluate(() => [outerWidth, navigator.userAgent.includes('electron_for_tavlon4')])).toEqual([
    1280,
    true,
  ]);

  const content = '{"project_name":""}';
  await page.evaluate(
    (text) => window.desktop_shell?.ipc_renderer.invoke('download', { name: 'a', content: text }),
    content,
  );
  expect(told).toContainEqual({ save_dialog: { defaultPath: 'a', filters: [{ name: 'tpx4', extensions: ['tpx4'] }] } });
  expect(readFileSync(join(folder, 'saved.tpx4'), 'utf8')).toBe(content);

  const other_file = join(folder, 'secret.txt');
  writeFileSync(other_file, '{}');
  // A rejected read becomes its message as text. A read that succeeded would return the file's
  // content, "{}", and fail the check below.
  const refusal = (path: string) => page.evaluate((p) => window.FS?.read_file(p), path).catch(String);
  expect(await refusal(other_file)).toContain('is no project file');

  for (const address of ['file:///etc/passwd', 'https://a.example/', 'calculator:', 'mailto:a@b.example'])
    await page.evaluate((a) => window.desktop_shell?.ipc_renderer.send('open-url', a), address);
  await page.evaluate(() => void window.open('https://help.tavlon.example/'));
  // This address is sent last, so its arrival is the signal to compare the whole list. Checking
  // earlier could miss an address that was still on its way.
  await vi.waitFor(() => expect(told).toContainEqual({ open_external: 'https://help.tavlon.example/' }));
  // Of the five addresses, `file:` and `calculator:` must be absent. Entries of `told` without
  // `open_external` give an empty array, which `flatMap` drops.
  expect(told.flatMap(({ open_external }) => open_external ?? [])).toEqual([
    'https://a.example/',
    'mailto:a@b.example',
    'https://help.tavlon.example/',
  ]);
  await vi.waitFor(() => expect(reported_mode(services)).toBe('tavlon4_desktop_online'));
});

/** The features that the editor has started with, as its usage reports name them. */
function reported_mode({ received }: Services) {
  // Until the report has arrived this gives undefined, which fails the comparison in `waitFor` and
  // so leads to another try.
  const report = received.find(({ path }) => path === '/report/tavlon');
  return report && JSON.parse(report.text).data.e.env;
}

test('a second start hands its project to the window, without the package beside it, and closing asks the page', async () => {
  await using desktop = await start_desktop();
  const { page, folder, exited } = desktop;
  // The listener must be in place before the second start, or the message could be lost. `got` is
  // put on `window` so that later calls into the page can read it.
  await page.evaluate(() => {
    const got: unknown[] = [];
    Object.assign(window, { got });
    window.desktop_shell?.ipc_renderer.on('open-file', (...payload) => got.push(payload));
    window.desktop_shell?.ipc_renderer.send('change-will-quit');
  });
  const path = join(folder, 'game.tpx4');
  writeFileSync(path, '{}');
  // Two paths are handed over, but one message with `game.tpx4` is expected. `cat.tpxp4` is never
  // written to the folder.
  desktop.second_start(join(folder, 'cat.tpxp4'), path);
  await page.waitForFunction(() => (window as unknown as { got: unknown[] }).got.length > 0);
  expect(await page.evaluate(() => (window as unknown as { got: unknown[] }).got)).toEqual([[path, false]]);
  // With `runBeforeUnload` the page's own handlers run and `close` does not wait for the page to
  // go, so the end is seen through `exited`.
  await page.close({ runBeforeUnload: true });
  expect((await exited)[0]).toBe(0);
});
