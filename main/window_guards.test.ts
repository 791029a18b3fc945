import { EventEmitter } from 'node:events';
import { expect, test, vi } from 'vitest';
import { guard_main_window } from './window_guards.ts';

vi.mock('electron', () => ({}));

const session = { setPermissionRequestHandler: vi.fn(), setPermissionCheckHandler: vi.fn() };
const create_contents = () => Object.assign(new EventEmitter(), { session, setWindowOpenHandler: vi.fn() });
const windows = { editor: create_contents(), child: create_contents(), grandchild: create_contents() };
guard_main_window({ webContents: windows.editor } as never);
windows.editor.emit('did-create-window', { webContents: windows.child });
windows.child.emit('did-create-window', { webContents: windows.grandchild });
const ask_permission = session.setPermissionRequestHandler.mock.lastCall?.[0];
const check_permission = session.setPermissionCheckHandler.mock.lastCall?.[0];

test.each([
  ['editor', 'app://editor/index.html', true],
  ['editor', 'https://framed.example/', false],
  ['child', 'https://a.example/', false],
  ['child', 'app://editor/index.html', false],
] as const)('in the %s window, %s gets the camera: %s', (name, requestingUrl, expected) => {
  const grant = vi.fn();
  ask_permission(windows[name], 'media', grant, { requestingUrl });
  expect(grant).toHaveBeenCalledWith(expected);
  expect(check_permission(windows[name], 'media', '', { requestingUrl })).toBe(expected);
});

test.each([
  ['editor', 'https://a.example/', { go: false, open: 'allow' }],
  ['child', 'https://a.example/', { go: true, open: 'allow' }],
  ['child', 'app://editor/index.html', { go: false, open: 'deny' }],
  ['child', 'file:///etc/passwd', { go: false, open: 'deny' }],
  ['grandchild', 'calculator:', { go: false, open: 'deny' }],
] as const)('the %s window and %s: %o', (name, url, { go, open }) => {
  for (const event of ['will-navigate', 'will-redirect']) {
    const preventDefault = vi.fn();
    windows[name].emit(event, { url, isMainFrame: true, preventDefault });
    expect(preventDefault).toHaveBeenCalledTimes(go ? 0 : 1);
  }
  expect(windows[name].setWindowOpenHandler.mock.lastCall?.[0]({ url }).action).toBe(open);
});
