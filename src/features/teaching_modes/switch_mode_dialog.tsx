import './switch_mode_dialog.css';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { rebuild_workspace } from '#blocks/engine/block_editor.ts';
import { get_workspace_data } from '#blocks/engine/workspace/workspace_data.ts';
import { workspace_panel } from '#blocks/engine/workspace/workspace_panel.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { action_switch_mode, keep_mode, TuitionMode } from './switch_mode_dialog_states.ts';

/** Message ids, after "switch_mode/". */
const CARDS = {
  [TuitionMode.DEFAULT]: { name: 'normal', lines: [] },
  [TuitionMode.TEACHER]: { name: 'configuration', lines: ['configuration/sub_text'] },
  [TuitionMode.STUDENT]: { name: 'class', lines: ['class/sub_text1', 'class/sub_text2'] },
};

/** Two small scripts, of which the teacher hides the second. */
const ModeImage = () => (
  <svg viewBox="0 0 120 64" width={120} height={64} aria-hidden="true">
    <path fill="#4d78e6" d="M0 4h46a7 7 0 0 1 0 14H0z" />
    <path fill="#db4f1d" d="M0 20h36a7 7 0 0 1 0 14H0z" />
    <path fill="#d655a6" d="M0 36h44a7 7 0 0 1 0 14H0z" />
    <g className="switch-mode-hidden-script">
      <path fill="#4d78e6" d="M68 14h44a7 7 0 0 1 0 14H68z" />
      <path fill="#1c97d3" d="M68 30h32a7 7 0 0 1 0 14H68z" />
      <path fill="#37a05b" d="M68 46h40a7 7 0 0 1 0 14H68z" />
    </g>
  </svg>
);

/** Else the class could undo what the teacher has hidden. */
function forget_steps_of_teacher() {
  for (const entity_id of get_workspace_data().keys()) workspace_panel.reset_workspace_stack(entity_id);
}

export function SwitchModeDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const translate = useText();
  const text = (name: string) => translate(`switch_mode/${name}`);
  const current = useAppSelector((state) => state.switch_mode_dialog_states.current_mode);
  const is_co_edited = useAppSelector((state) => state.project_state.is_coll_work_connected);
  const is_refused = (mode: TuitionMode) => mode === TuitionMode.TEACHER && is_co_edited;
  const close = () => dispatch(close_dialog({ dialog_type: type }));
  const choose = (current_mode: TuitionMode) => {
    if (is_refused(current_mode)) {
      dispatch(show_toast({ content: 'switch_mode/toast', type: 'error', timeout: 2000 }));
      return;
    }
    if (current_mode !== current) {
      stop_if_running();
      dispatch(action_switch_mode({ current_mode }));
      keep_mode(current_mode);
      rebuild_workspace();
      if (current_mode === TuitionMode.STUDENT) forget_steps_of_teacher();
    }
    close();
  };
  return (
    <DialogFrame class_name="switch-mode-dialog" title={text('title')} close_btn on_request_close={close}>
      <p>
        {text('sub_title')} <strong>{text(CARDS[current].name)}</strong>
      </p>
      <div className="switch-mode-cards">
        {Object.values(TuitionMode).map((mode) => (
          <button
            key={mode}
            type="button"
            data-mode={mode}
            aria-pressed={mode === current}
            aria-disabled={is_refused(mode)}
            onClick={() => choose(mode)}
          >
            <ModeImage />
            <strong>{text(CARDS[mode].name)}</strong>
            {CARDS[mode].lines.map((line) => (
              <small key={line}>{text(line)}</small>
            ))}
          </button>
        ))}
      </div>
    </DialogFrame>
  );
}
