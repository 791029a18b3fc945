import { isValidElement, type MouseEventHandler, type ReactElement } from 'react';
import { ZuiIcon } from '#ui_kit/icons/zui_icon.tsx';

export type InputIcon = {
  img: string;
  size?: number;
  rotate?: number;
  onClick?: MouseEventHandler;
  /** Name of an icon that can be clicked. */
  label?: string;
};

export type InputIconsProp = (() => ReactElement | null) | InputIcon[] | ReactElement;

/** The icons before or after the text of a field. */
export function InputIcons({ icons }: { icons?: InputIconsProp }) {
  if (typeof icons === 'function') return icons();
  if (isValidElement(icons)) return icons;
  if (!Array.isArray(icons)) return null;
  return (
    <span className="ZUI-input-icons">
      {icons.map(({ img, size = 16, rotate, onClick, label }) => {
        const icon = <ZuiIcon key={img} id={img} size={size} rotate={rotate} />;
        return onClick ? (
          <button key={img} type="button" aria-label={label} onClick={onClick}>
            {icon}
          </button>
        ) : (
          icon
        );
      })}
    </span>
  );
}
