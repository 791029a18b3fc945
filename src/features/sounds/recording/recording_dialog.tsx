/*
 * Shows one take and the buttons that act on it. useTake supplies the phase and the actions, and
 * everything drawn here follows from that phase: the role of the left button, the icon of the disc
 * and whether the take can be finished. Starting over and cancelling pass through
 * after_draft_question, while useDraft tells when there is something to lose. Once the phase is
 * `saved`, the dialog closes itself through the store.
 */
import './recording_dialog.css';
import { useLayoutEffect } from 'react';
import { useDispatch } from 'react-redux';
import { get_language } from '#app/i18n/i18n_core.ts';
import { report_click } from '#app/reports/analytics.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { after_draft_question } from '#ui_kit/dialogs/draft_question.ts';
import { useDraft } from '#ui_kit/drafts.ts';
import { DialogActions, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { prepare_takes } from '../microphone/audio_recorder.ts';
import { time_label } from './take_texts.ts';
import { useTake } from './use_take.ts';

/**
 * The component is handed out only after prepare_takes has finished; if that fails, the caller
 * gets the rejection and no dialog.
 */
export async function load_recording_dialog() {
  await prepare_takes();
  return RecordingDialogComponent;
}

/** Records up to a minute from the microphone as a new sound of the project. */
export function RecordingDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const { phase, seconds, start, stop, discard, save, toggle_playing } = useTake();
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const is_playing = phase === 'playing';
  // `saving` counts as having a take, so the left button does not fall back to `start_recording`
  // while the file is being stored; is_busy holds it off meanwhile.
  const has_take = is_playing || phase === 'recorded' || phase === 'saving';
  const is_busy = phase === 'starting' || phase === 'saving';
  // Without a dependency list this runs after each render, and before the browser paints, so the
  // `saved` phase is not seen.
  useLayoutEffect(() => {
    // A save that outlasts its dialog closes no later one.
    if (phase === 'saved') close();
  });
  // A running recording counts as a draft as well. `saved` does not, so closing after a save has
  // nothing to ask about.
  useDraft('recording', () => has_take || phase === 'recording');
  // The take is looked at first: while it plays, the button offers to restart. In `starting`
  // neither condition holds, so it keeps the label `start_recording` and is merely busy.
  const left = has_take
    ? { id: 'restart_recording', data_report: '声音-重新录音', on_click: () => after_draft_question(discard) }
    : phase === 'recording'
      ? { id: 'stop_recording', data_report: '声音-停止录音', on_click: stop }
      : { id: 'start_recording', data_report: '声音-开始录音', on_click: start };
  // A take can be finished while it plays, since `playing` is not a busy phase. The disc needs a
  // take too, so during a recording it is disabled and only shows the record icon.
  return (
    <DialogFrame
      class_name="recording-dialog"
      title={text('dialog/recording_dialog/record')}
      close_btn
      cancel_guard={after_draft_question}
      on_cancel={() => report_click('声音-退出录音')}
      on_request_close={close}
    >
      <div className="recording-time" role="timer">
        {time_label(seconds, phase === 'recording', get_language(), text)}
      </div>
      <button
        type="button"
        className="recording-disc"
        data-phase={phase}
        aria-label={text(is_playing ? 'audio/audio_panel/stop' : 'audio/audio_panel/play')}
        data-report-click={is_playing ? '声音-停止播放录音' : '声音-播放录音'}
        disabled={!has_take || is_busy}
        onClick={toggle_playing}
      >
        <Icon id={is_playing ? '#iconicon-musicpause' : has_take ? '#iconicon-play' : '#iconicon-record'} size={40} />
      </button>
      <small>{text('dialog/recording_dialog/max_time_tips')}</small>
      <DialogActions
        back={{
          label: text(`dialog/recording_dialog/${left.id}`),
          type: has_take ? undefined : 'primary',
          data_report: left.data_report,
          // Not disabled while the microphone opens: it would lose the focus, and a keyboard could not stop the take.
          is_busy,
          // The second click of a double one would throw the take away that the first has ended.
          on_click: left.on_click,
        }}
        action={{
          label: text('dialog/recording_dialog/finish'),
          data_report: '声音-完成录音',
          disable: !has_take || is_busy,
          on_click: save,
        }}
      />
    </DialogFrame>
  );
}
