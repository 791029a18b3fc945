/** The small controls that the lab's pages share. */
import { type KeyboardEvent, type MouseEvent, type ReactNode, useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { leave_by_key } from '#ui_kit/inputs/leave_by_key.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import type { IntlMenuEntry } from '#ui_kit/menus/intl_menu.tsx';
import { below, type MenuPlace } from '#ui_kit/menus/menu_place.ts';
import { ZuiHoverTips } from '#ui_kit/tips/zui_hover_tips.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { MAX_NAME_LENGTH } from '../names.ts';
import { take_lab_name } from '../notices.ts';
import { useLab } from './lab_context.ts';

export function leave_on_enter({ key, currentTarget }: KeyboardEvent<HTMLElement>) {
  // The keys stay with the lab.
  if (key === 'Enter') currentTarget.closest<HTMLElement>('.ai-lab-frame')?.focus();
}

/** The entries' texts are finished ones. */
export function open_menu(place: MenuPlace, entries: IntlMenuEntry[]) {
  const menu_items = entries.map((entry) => (typeof entry === 'object' ? { ...entry, disable_intl: true } : entry));
  app_store.dispatch(show_context_menu({ ...place, menu_items }));
}

export const open_menu_below = ({ currentTarget }: MouseEvent, entries: IntlMenuEntry[]) =>
  open_menu(below(currentTarget, 4), entries);

type NameFieldProps = {
  name: string;
  label: string;
  /** The names that it must differ from. */
  taken?: readonly string[];
  has_focus?: boolean;
  /** When the field is left, also with the name that it had. */
  on_done(name: string): void;
};

export function NameField({ name, label, taken, has_focus, on_done }: NameFieldProps) {
  const [typed, set_typed] = useState<string>();
  return (
    <input
      className="ai-lab-field"
      aria-label={label}
      value={typed ?? name}
      maxLength={MAX_NAME_LENGTH}
      // biome-ignore lint/a11y/noAutofocus: the user has just asked for the field
      autoFocus={has_focus}
      onFocus={({ currentTarget }) => currentTarget.select()}
      onChange={({ currentTarget }) => set_typed(currentTarget.value)}
      onKeyDown={(event) => (event.key === 'Escape' ? leave_by_key(event, name) : leave_on_enter(event))}
      onBlur={() => {
        set_typed(undefined);
        on_done(take_lab_name(typed ?? name, name, taken));
      }}
    />
  );
}

/** A tip, the model's name, and the page's buttons. */
export function Footer({ tip, children }: { tip: string; children: ReactNode }) {
  const { session, model } = useLab();
  const label = lab_text('ai_lab/model_name_prefix');
  const rename = (model_name: string) => {
    if (model_name !== model.model_name) session.describe({ model_name });
    report_click('AI2-输入模型名称');
  };
  return (
    <footer className="ai-lab-footer">
      <p>{lab_text(tip)}</p>
      {/* biome-ignore lint/a11y/noLabelWithoutControl: the name field is one */}
      <label>
        {label}
        <NameField name={model.model_name} label={label} on_done={rename} />
      </label>
      {children}
    </footer>
  );
}

type NextButtonProps = {
  label: string;
  /** Message id of what is still missing. The button is grey then, and says so under the pointer. */
  obstacle?: string;
  on_click(): void;
};

export const NextButton = ({ label, obstacle, on_click }: NextButtonProps) => (
  <ZuiHoverTips tips={obstacle && lab_text(obstacle)}>
    <ZuiButton aria-disabled={Boolean(obstacle)} onClick={on_click}>
      {obstacle && <Icon id="#iconicon_jinggao" size={16} />}
      {lab_text(label)}
    </ZuiButton>
  </ZuiHoverTips>
);

export const BackButton = ({ label, on_click }: { label: string; on_click(): void }) => (
  <ZuiButton type="secondary" onClick={on_click}>
    <Icon id="#iconzuola1" size={14} />
    {lab_text(label)}
  </ZuiButton>
);
