// @vitest-environment page
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { ToastContainer } from './toast_container.tsx';

vi.mock('#ui_kit/use_text.ts', () => ({ useText: () => (id: string) => id }));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);
vi.useFakeTimers();

function show_window(is_visible: boolean) {
  Object.defineProperty(document, 'hidden', { value: !is_visible, configurable: true });
  document.dispatchEvent(new Event('visibilitychange'));
}

test('a notice that comes again stays for its whole time, and so does one that nobody could see', async () => {
  const root = createRoot(document.createElement('div'));
  const notice = show_toast({ content: 'saved', timeout: 3000 });
  const is_shown = () => app_store.get_state().toast_state.toasts.some(({ closed }) => !closed);
  await act(async () => {
    root.render(
      <Provider store={app_store.get_store()}>
        <ToastContainer />
      </Provider>,
    );
    app_store.dispatch(notice);
  });
  await act(() => vi.advanceTimersByTimeAsync(2000));
  await act(async () => void app_store.dispatch(notice));
  await act(() => vi.advanceTimersByTimeAsync(2000));
  expect(is_shown()).toBe(true);
  show_window(false);
  await act(() => vi.advanceTimersByTimeAsync(60_000));
  show_window(true);
  await act(() => vi.advanceTimersByTimeAsync(2000));
  expect(is_shown()).toBe(true);
  await act(() => vi.advanceTimersByTimeAsync(1000));
  expect(is_shown()).toBe(false);
  await act(async () => root.unmount());
});
