import type { ComponentProps, ReactNode } from 'react';
import { LegacyButton } from '#ui_kit/buttons/legacy_button.tsx';
import { ThemedSpinner } from '#ui_kit/progress/themed_spinner.tsx';

export type DialogAction = Pick<
  ComponentProps<typeof LegacyButton>,
  'disable' | 'data_report' | 'on_click' | 'on_mouse_enter' | 'on_mouse_leave'
> & {
  label: ReactNode;
  /** "danger" for what loses something; else the place decides. */
  type?: string;
  /** The button shows a spinner and takes no press. It keeps the focus. */
  is_busy?: boolean;
};

type DialogActionsProps = {
  /** The way back, at the left. */
  back?: DialogAction;
  /** A second answer, beside the action. */
  other?: DialogAction;
  /** What the dialog is for, at the right. */
  action?: DialogAction;
};

const TYPES = { back: 'primary-outline', other: 'primary-outline', action: 'primary' } as const;
const places = ['back', 'other', 'action'] as const;

/** The row of buttons that ends a dialog. */
export function DialogActions(actions: DialogActionsProps) {
  return (
    <div className="dialog-actions">
      {places.map((place) => {
        const given = actions[place];
        if (!given) return null;
        const { label, is_busy, on_click, type = TYPES[place], ...button } = given;
        return (
          <LegacyButton
            {...button}
            key={place}
            classnames={`dialog-${place}`}
            type={type}
            height={36}
            aria-busy={is_busy}
            on_click={is_busy ? undefined : on_click}
          >
            <span className="dialog-action-label">{label}</span>
            {is_busy && <ThemedSpinner size={18} stroke="currentColor" />}
          </LegacyButton>
        );
      })}
    </div>
  );
}
