import './zui_button.css';
import { type AriaAttributes, type MouseEvent, type ReactNode, useRef, useState } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { Tip } from '#ui_kit/tips/tip.tsx';
import { usePointerLeaving } from '#ui_kit/tips/use_pointer_leaving.ts';

type ButtonEvent = (event: MouseEvent<HTMLButtonElement>) => void;

export type ZuiButtonProps = AriaAttributes & {
  type?: 'primary' | 'secondary' | 'danger' | 'transparent' | 'transparent-fb';
  /** At least 48, 36, 28 and 24 px high; "custom" has no size and no padding of its own. */
  size?: 'lg' | 'md' | 'sm' | 'esm' | 'custom';
  width?: number | string;
  height?: number | string;
  margin?: string;
  padding?: string;
  borderRadius?: number | string;
  bgColor?: string;
  className?: string;
  wrapClassName?: string;
  /** Shown while the pointer is over the button, also over a disabled one; also the button's name. */
  tooltip?: string;
  /** Name under which the click is reported. */
  dataReport?: string;
  isSelected?: boolean;
  disable?: boolean;
  id?: string;
  onClick?: ButtonEvent;
  onContextMenu?: ButtonEvent;
  onMouseEnter?: ButtonEvent;
  onMouseLeave?: ButtonEvent;
  children?: ReactNode;
};

export function ZuiButton({
  type = 'primary',
  size = 'md',
  width,
  height,
  margin,
  padding,
  borderRadius,
  bgColor,
  className,
  wrapClassName,
  tooltip,
  dataReport,
  isSelected,
  disable,
  children,
  ...button
}: ZuiButtonProps) {
  const [tip_place, set_tip_place] = useState<{ x: number; y: number; y_above: number }>();
  const show_tip = (event: MouseEvent) => {
    const { left, width, top, bottom } = event.currentTarget.getBoundingClientRect();
    set_tip_place({ x: left + width / 2, y: bottom + 4, y_above: top - 4 });
  };
  const hide_tip = () => set_tip_place(undefined);
  const wrap = useRef<HTMLSpanElement>(null);
  usePointerLeaving(wrap, Boolean(tip_place), hide_tip);
  return (
    <span
      ref={wrap}
      className={class_names('ZUI-button-btn-wrap', wrapClassName)}
      style={{ width, height, margin }}
      onPointerEnter={tooltip ? show_tip : undefined}
      onPointerLeave={hide_tip}
      // Who presses the button knows it, and what opens must not be covered. A finger sees the tip only by resting.
      onPointerDown={({ pointerType }) => pointerType === 'mouse' && hide_tip()}
    >
      <button
        aria-label={tooltip}
        aria-pressed={isSelected}
        {...button}
        type="button"
        className={class_names(
          'ZUI-button-btn',
          `ZUI-button-size-${size}`,
          `ZUI-button-${type}`,
          disable && 'ZUI-button-disabled',
          isSelected && 'selected',
          className,
        )}
        style={{ padding, borderRadius, background: bgColor }}
        disabled={disable}
        data-report-click={dataReport}
      >
        {children}
      </button>
      {tooltip && tip_place && (
        <Tip {...tip_place} centred class_name="ZUI-button-btn-tooltip">
          {tooltip}
        </Tip>
      )}
    </span>
  );
}
