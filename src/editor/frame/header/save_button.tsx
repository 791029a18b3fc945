import { useEffect, useReducer } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { uses_cloud } from '#files/save/uses_cloud.ts';
import { LegacyButton, ThemedSpinner } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { last_save_text } from './last_save_text.ts';
import { save_by_hotkey } from './save_hotkey.ts';
import { save_project } from './save_project.ts';

/** Saves the project. Under the pointer it tells when that was done last. */
export function SaveButton() {
  const { timestamp, offline_timestamp } = useAppSelector((state) => state.project_state);
  const is_saving = useAppSelector((state) => state.save_state.is_saving);
  const text = useText();
  const [, look_at_clock] = useReducer((looks: number) => looks + 1, 0);
  useEffect(() => {
    // Before the fields, which keep their keys to themselves.
    window.addEventListener('keydown', save_by_hotkey, true);
    return () => window.removeEventListener('keydown', save_by_hotkey, true);
  }, []);
  return (
    <LegacyButton
      id="tv4-save-btn"
      type="transparent"
      classnames="header-save"
      height={28}
      margin="0px 12px"
      border_radius={6}
      aria-label={text('header/save')}
      aria-busy={is_saving}
      tooltip={text(...last_save_text(uses_cloud() ? timestamp : offline_timestamp))}
      tooltip_no_intl
      data_report="保存"
      on_mouse_enter={look_at_clock}
      on_click={save_project}
    >
      <span>{text('header/save')}</span>
      {is_saving && <ThemedSpinner size={18} />}
    </LegacyButton>
  );
}
