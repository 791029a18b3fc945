import { useLayoutEffect, useRef } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { useDialogKeys } from '#ui_kit/dialogs/dialog_keys.ts';
import { blur_editor, unblur_editor } from '#ui_kit/dialogs/editor_blur.ts';
import { keep_tab_inside, useOwnFocus } from '#ui_kit/keep_focus.ts';
import think from '#ui_kit/mascot/velmora_think.svg';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Points at the help button, of which a bright copy lies over the dimmed one. */
export function HelpHint({ on_ok }: { on_ok(): void }) {
  const text = useText();
  const left = useAppSelector((state) => state.header_state.help_pos_x);
  const top = useAppSelector((state) => state.header_state.help_pos_y);
  useLayoutEffect(() => {
    blur_editor();
    return unblur_editor;
  }, []);
  const hint = useRef<HTMLDivElement>(null);
  useOwnFocus(hint, true);
  useDialogKeys(hint, true, { on_enter: on_ok, on_escape: on_ok });
  return (
    <div className="help-hint-mask">
      <div className="help-hint-button" style={{ left, top }}>
        <Icon id="#iconbar_icon_help" size={26} dropdown />
        <div
          ref={hint}
          className="help-hint"
          role="dialog"
          aria-label={text('tutorial/video/title')}
          tabIndex={-1}
          onKeyDown={keep_tab_inside}
        >
          <img src={think} alt="" />
          <p>{text('tutorial/tips/pos_info')}</p>
          <ZuiButton size="custom" padding="0 24px" height={32} borderRadius={16} onClick={on_ok}>
            {text('tutorial/tips/ok')}
          </ZuiButton>
        </div>
      </div>
    </div>
  );
}
