import './zui_icon.css';
import type { CSSProperties } from 'react';
import { class_names } from '#ui_kit/class_names.ts';

export type ZuiIconProps = {
  /** Symbol of a sprite, with a leading "#". */
  id: string;
  /** Side in px. */
  size?: number;
  /** Without one the icon takes the colour of the text around it. */
  color?: string;
  /** Degrees. */
  rotate?: number;
  margin?: string;
  className?: string;
  /** A small triangle after the icon: it opens something. */
  dropdown?: boolean;
  /** Turns for as long as it is shown. */
  autoRotate?: boolean;
  customStyles?: CSSProperties;
};

export function ZuiIcon({
  id,
  size = 20,
  color,
  rotate,
  margin,
  className,
  dropdown,
  autoRotate,
  customStyles,
}: ZuiIconProps) {
  return (
    <svg
      className={class_names('ZUI-icon', autoRotate && 'ZUI-icon-turning', className)}
      width={size}
      height={size}
      style={{ fill: color, rotate: rotate ? `${rotate}deg` : undefined, margin, ...customStyles }}
      aria-hidden="true"
    >
      <use href={id} />
      {dropdown && <path d={`M${size + 2} ${size / 2 - 2}h6l-3 4z`} />}
    </svg>
  );
}
