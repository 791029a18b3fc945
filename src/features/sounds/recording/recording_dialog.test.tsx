// @vitest-environment happy-dom
import { act } from 'react';
import { createRoot } from 'react-dom/client';
import { IntlProvider } from 'react-intl';
import { Provider } from 'react-redux';
import { expect, test, vi } from 'vitest';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import texts from '#locales/en_US/tavlon.json';
import { add_recorded_sound } from '../add_sounds.ts';
import { RecordingDialogComponent } from './recording_dialog.tsx';

vi.mock('../add_sounds.ts');
vi.mock('../stop_all_audio.ts');
vi.mock('./mp3.ts', () => ({ encode_mp3: async () => new Blob(), mp3_length: () => 44100 }));
vi.mock('../microphone/audio_recorder.ts', () => ({
  AudioRecorder: class {
    start_recording = async () => true;
    stop_recording = () => ({ samples: new Float32Array(44100), sample_rate: 44100 });
    dispose() {}
  },
}));
vi.stubGlobal('IS_REACT_ACT_ENVIRONMENT', true);

test('a slow save closes no recorder that has been opened since', async () => {
  let end_save = () => {};
  vi.mocked(add_recorded_sound).mockReturnValue(
    new Promise((done) => {
      end_save = done;
    }),
  );
  const root = createRoot(document.body.appendChild(document.createElement('div')));
  const press = (report: string) =>
    act(async () => document.querySelector<HTMLElement>(`[data-report-click="声音-${report}"]`)?.click());
  await act(async () =>
    root.render(
      <Provider store={app_store.get_store()}>
        <IntlProvider locale="en" messages={texts}>
          <RecordingDialogComponent type="record" />
        </IntlProvider>
      </Provider>,
    ),
  );
  for (const report of ['开始录音', '停止录音', '完成录音']) await press(report);
  expect(add_recorded_sound).toHaveBeenCalledOnce();
  await act(async () => root.render(null));
  app_store.dispatch(show_dialog({ dialog_type: 'record' }));
  await act(async () => end_save());
  expect(app_store.get_state().dialog_state.display.record).toBe(true);
});
