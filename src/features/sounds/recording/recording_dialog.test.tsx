// @vitest-environment page
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { IntlProvider } from 'react-intl';
import { Provider } from 'react-redux';
import { afterEach, expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { close_project } from '#document/project_info.ts';
import texts from '#locales/en_US/tavlon.json';
import { hide_snackbar } from '#ui_kit/notices/snackbar_state.ts';
import { add_recorded_sound } from '../add_sounds.ts';
import { RecordingDialogComponent } from './recording_dialog.tsx';

vi.mock('../add_sounds.ts');
vi.mock('../stop_all_audio.ts');
// Neither a microphone nor the encoder is needed: the take is one second of silence, 44,100
// samples at 44,100 a second.
vi.mock('./mp3.ts', () => ({ encode_mp3: async () => new Blob(), mp3_length: () => 44100 }));
vi.mock('../microphone/audio_recorder.ts', () => ({
  AudioRecorder: class {
    start_recording = async () => true;
    stop_recording = () => ({ samples: new Float32Array(44100), sample_rate: 44100 });
    dispose() {}
  },
}));
// Tells React that updates are wrapped in `act`; without it React warns about each `act` call.
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

const root = createRoot(document.body.appendChild(document.createElement('div')));

/** Records, and begins to save the take. Gives what ends the save. */
async function save_take() {
  // Placeholders until the promise below is made. Its function runs at once, so the real pair is
  // in place before the dialog is rendered.
  let settle = { done: () => {}, fail: (_error: Error) => {} };
  vi.mocked(add_recorded_sound).mockReturnValue(
    new Promise<void>((done, fail) => {
      settle = { done, fail };
    }),
  );
  await act(async () =>
    root.render(
      <Provider store={app_store.get_store()}>
        <IntlProvider locale="en" messages={texts}>
          <RecordingDialogComponent type="record" />
        </IntlProvider>
      </Provider>,
    ),
  );
  // The buttons are found by their report names, which do not depend on the language. Each click
  // has its own `act`, because the next button is ready only after React has rendered the new
  // phase: start, stop, finish.
  for (const report of ['开始录音', '停止录音', '完成录音'])
    await act(async () => document.querySelector<HTMLElement>(`[data-report-click="声音-${report}"]`)?.click());
  return settle;
}
afterEach(() => act(async () => root.render(null)));

test('a slow save closes no recorder that has been opened since', async () => {
  const save = await save_take();
  // Takes the first dialog away while its save is pending; the store then says that another one is
  // open.
  await act(async () => root.render(null));
  app_store.dispatch(show_dialog({ dialog_type: 'record' }));
  await act(async () => save.done());
  expect(app_store.get_state().dialog_state.display.record).toBe(true);
});

test.each([
  ['that fails is told', () => {}, 1],
  ['that ends with its project is not', close_project, 0],
])('a save %s', async (_, meanwhile, notices) => {
  vi.spyOn(console, 'warn').mockImplementation(() => {});
  const save = await save_take();
  meanwhile();
  // Both rows fail with the same message, so the missing notice in the second is due to the closed
  // project and not to the text of the error.
  await act(async () => save.fail(new Error('closed')));
  const { snackbars } = app_store.get_state().snackbar_state;
  expect(snackbars).toHaveLength(notices);
  // The store outlives the test, so a notice left here would be counted in the next row.
  for (const { id } of snackbars) app_store.dispatch(hide_snackbar(id));
});
