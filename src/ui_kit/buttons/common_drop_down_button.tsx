import './common_drop_down_button.css';
import type { MouseEventHandler, ReactNode } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';

type CommonDropDownButtonProps = {
  width?: number | string;
  height?: number | string;
  icon_prefix?: string;
  /** Message id of the label. */
  value?: string;
  disabled?: boolean;
  on_click?: MouseEventHandler<HTMLElement>;
  direction?: 'up' | 'down';
  /** Shown for as long as the button has the focus: opened by a click, closed by going elsewhere. */
  children?: ReactNode;
};

const theme_classes =
  'th1-bg-8 th1-border-impt-hover-0 th1-border-impt-focus-0 th1-border-impt-hover-s2 th1-border-impt-focus-s2';

export function CommonDropDownButton(props: CommonDropDownButtonProps) {
  const { width, height, icon_prefix, value, disabled, on_click, direction, children } = props;
  const text = useText();
  return (
    // biome-ignore lint/a11y/useSemanticElements: the drop-down inside it holds controls, which a button element may not
    <div
      className={class_names('drop-down-button', theme_classes, disabled ? 'th1-text-t3 disabled' : 'th1-text-t5')}
      style={{ width, height }}
      role="button"
      aria-disabled={disabled}
      tabIndex={disabled ? undefined : 0}
      onClick={on_click}
      onKeyDown={(event) => {
        if (event.target !== event.currentTarget || (event.key !== 'Enter' && event.key !== ' ')) return;
        event.preventDefault();
        event.currentTarget.click();
      }}
    >
      {icon_prefix && <Icon id={icon_prefix} size={20} />}
      {value && <span className="drop-down-button-value">{text(value)}</span>}
      <Icon class_name="drop-down-button-arrow" id="#iconicon_down1" size={14} rotate={direction === 'up' ? 180 : 0} />
      <div className="drop-down-button-list">{children}</div>
    </div>
  );
}
