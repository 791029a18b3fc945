import { EventEmitter } from 'node:events';
import { beforeEach, expect, test, vi } from 'vitest';

const { init_ipc_main_listener, dialog, app, screen, windows } = vi.hoisted(() => ({
  init_ipc_main_listener: vi.fn(),
  dialog: { showMessageBox: vi.fn() },
  app: { getLocale: () => 'en', quit: vi.fn() },
  screen: { getPrimaryDisplay: () => ({ workAreaSize: { width: 1280, height: 680 } }) },
  windows: [] as FakeWindow[],
}));
vi.mock('./ipc_main_listener.ts', () => ({ init_ipc_main_listener }));
vi.mock('./window_guards.ts', () => ({ guard_main_window() {} }));
vi.mock('electron', () => ({ app, dialog, screen, BrowserWindow: FakeWindow }));

/** Of each window. */
let first_load = Promise.resolve();

class FakeWindow extends EventEmitter {
  options: object;
  webContents = Object.assign(new EventEmitter(), { send: vi.fn(), reload: vi.fn(), executeJavaScript: vi.fn() });
  loadURL = () => first_load;
  destroy = vi.fn(() => this.emit('closed'));
  constructor(options: object) {
    super();
    this.options = options;
    windows.push(this);
  }
}

const { ensure_main_window, open_file } = await import('./main_window.ts');

/** With a project in it. */
function open_window() {
  ensure_main_window();
  const window = windows.at(-1) as FakeWindow;
  window.webContents.emit('did-finish-load');
  init_ipc_main_listener.mock.lastCall?.[1].veto_closing();
  return window;
}

beforeEach(() => {
  vi.clearAllMocks();
  windows.at(-1)?.emit('closed');
});

test('the window fits on a small screen', () => {
  expect(open_window().options).toMatchObject({ width: 1280, height: 680 });
});

test('after a crash the page is loaded again, with the files that were opened meanwhile', async () => {
  const { webContents } = open_window();
  let open_again = () => {};
  dialog.showMessageBox.mockReturnValue(new Promise((done) => (open_again = () => done({ response: 0 }))));
  webContents.emit('render-process-gone');
  for (const path of ['/game.tpx4', '/cat.tpxp4']) open_file(path);
  expect([webContents.reload.mock.calls.length, webContents.send.mock.calls.length]).toEqual([0, 0]);
  open_again();
  await vi.waitFor(() => expect(webContents.reload).toHaveBeenCalledOnce());
  webContents.emit('did-finish-load');
  expect(webContents.send.mock.calls).toEqual([
    ['open-file', '/game.tpx4', true],
    ['open-file', '/cat.tpxp4', true],
  ]);
});

test('a page that crashes as soon as it loads can be closed', async () => {
  const report = vi.spyOn(console, 'error').mockImplementation(() => {});
  first_load = Promise.reject(new Error('ERR_FAILED'));
  const { webContents, destroy } = open_window();
  dialog.showMessageBox.mockResolvedValue({ response: 1 });
  webContents.emit('render-process-gone');
  await vi.waitFor(() => expect(app.quit).toHaveBeenCalledOnce());
  expect([destroy.mock.calls.length, webContents.reload.mock.calls.length]).toEqual([1, 0]);
  expect(report).toHaveBeenCalledOnce();
  report.mockRestore();
  first_load = Promise.resolve();
});

test.each([
  ['answers', true, 0, 0],
  ['hangs, and the user waits', false, 0, 1],
  ['hangs, and the user gives up', false, 1, 1],
])('a window is asked to close whose page %s', async (_, answers, response, questions) => {
  vi.useFakeTimers({ toFake: ['setTimeout'] });
  const window = open_window();
  window.webContents.executeJavaScript.mockReturnValue(answers ? Promise.resolve() : new Promise(() => {}));
  dialog.showMessageBox.mockResolvedValue({ response });
  const preventDefault = vi.fn();
  for (let click = 0; click < 3; click++) window.emit('close', { preventDefault });
  await vi.advanceTimersByTimeAsync(5000);
  expect(preventDefault).toHaveBeenCalledTimes(3);
  expect(dialog.showMessageBox).toHaveBeenCalledTimes(questions);
  expect(window.destroy).toHaveBeenCalledTimes(response);
  vi.useRealTimers();
});
