import './confirm_rename_dialog.css';
import { type CSSProperties, useEffect, useState } from 'react';
import { useDispatch } from 'react-redux';
import { end_bag_timer_rename_dialog, start_bag_timer } from '#app/reports/analytics.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog, set_dialog_props } from '#app/store/dialog_state.ts';
import type { VariableRecord } from '#document/project_document.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import type { DialogAction } from '#ui_kit/dialogs/dialog_actions.tsx';
import { DialogActions, DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

type Choice = { text: string; callback(): void };

type ConfirmRenameDialogSetting = {
  duplicated_var: VariableRecord[];
  /** The same, as a rename would name them. */
  renamed_vars: VariableRecord[];
  entity_num: number;
  /** Of the first actor; empty without one that can be shown. */
  image: string;
  btn_combine: Choice;
  btn_rename: Choice;
};

declare module '#app/store/dialog_state.ts' {
  interface DialogSettings {
    confirm_rename_dialog_setting?: ConfirmRenameDialogSetting;
  }
}

const SHOWN_NAMES = 3;
const RENAME_STEP_MS = 100;

function VariableNames({ variables }: { variables: VariableRecord[] }) {
  return (
    <ul>
      {variables.slice(0, SHOWN_NAMES).map(({ id, name, type }, index) => (
        <li
          key={id}
          data-is-list={type !== 'any'}
          style={{ '--delay': `${index * RENAME_STEP_MS}ms` } as CSSProperties}
        >
          <span>{name}</span>▾
        </li>
      ))}
      {variables.length > SHOWN_NAMES && <li className="confirm-rename-more">•••</li>}
    </ul>
  );
}

/** How many names show as renamed: one more with each step while the preview is on. */
function useRenamedCount(is_on: boolean) {
  const [count, set_count] = useState(0);
  useEffect(() => {
    set_count(is_on ? 1 : 0);
    if (!is_on) return;
    const steps = setInterval(() => set_count((shown) => Math.min(shown + 1, SHOWN_NAMES)), RENAME_STEP_MS);
    return () => clearInterval(steps);
  }, [is_on]);
  return count;
}

function Conflict({ setting }: { setting: ConfirmRenameDialogSetting }) {
  const { duplicated_var, renamed_vars, entity_num, image } = setting;
  const text = useText();
  const [project_img_url, set_project_img_url] = useState('');
  const [hover_animate, set_hover_animate] = useState('');
  const renamed = useRenamedCount(hover_animate === 'rename');
  useEffect(() => {
    get_stage_facade().screenshot(undefined, { scale: 0.3 }).then(set_project_img_url, console.error);
  }, []);

  const answer = (kind: 'combine' | 'rename'): DialogAction => ({
    label: text(setting[`btn_${kind}`].text),
    on_click: setting[`btn_${kind}`].callback,
    on_mouse_enter: () => set_hover_animate(kind),
    on_mouse_leave: () => set_hover_animate(''),
  });
  return (
    <>
      <div className="confirm-rename-sides" data-preview={hover_animate}>
        <section>
          <figure data-stacked={Math.min(entity_num - 1, 2)}>{image && <img src={image} alt="" />}</figure>
          <VariableNames variables={[...renamed_vars.slice(0, renamed), ...duplicated_var.slice(renamed)]} />
        </section>
        <section>
          <figure>{project_img_url && <img src={project_img_url} alt="" />}</figure>
          <VariableNames variables={duplicated_var} />
        </section>
      </div>
      <DialogActions back={answer('combine')} action={answer('rename')} />
    </>
  );
}

/** Asks whether the globals of a package are the project's of the same names, or others. */
export function ConfirmRenameDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const setting = useAppSelector((state) => state.dialog_state.setting.confirm_rename_dialog_setting);
  useEffect(() => {
    start_bag_timer();
    return () => {
      end_bag_timer_rename_dialog();
      dispatch(set_dialog_props({ confirm_rename_dialog_setting: undefined }));
    };
  }, [dispatch]);
  return (
    <DialogFrame
      class_name="confirm-rename"
      title={
        <>
          {text('duplicated_var/ask_for_rename_1')}
          <em>{setting?.duplicated_var.length}</em>
          {text('duplicated_var/ask_for_rename_2')}
        </>
      }
      close_btn
      on_request_close={() => dispatch(close_dialog({ dialog_type: type }))}
    >
      {setting && <Conflict setting={setting} />}
    </DialogFrame>
  );
}
