import './zui_spinner.css';
import { get_zui_color, get_zui_theme } from '#ui_kit/themes/kit_theme.ts';

export type ZuiSpinnerProps = {
  stroke?: string;
  /** Colour key of the theme, or that of every theme but yellow and that of yellow. */
  themeColor?: string | readonly [key: string, yellow_key: string];
  strokeWidth?: number;
  /** Side in px. */
  size?: number;
  margin?: string;
};

/** Colour keys of the editor whose token has another name. */
const token_names: Record<string, string> = {
  s1: 'ys1',
  s2: 'ys2',
  m1: 'n1',
  m2: 'n2',
  n1: 's1-0',
  'n1-h': 's1-1',
  'n1-p': 's1-2',
  n2: 's2-0',
  'n2-h': 's2-1',
  'n2-p': 's2-2',
  'c-h': 'c1',
  'c-p': 'c2',
};
const same_names = /^(\d|10|t|t[357]|c)$/;

function spinner_color(theme_color: string | readonly [string, string]) {
  const theme = get_zui_theme();
  const key = typeof theme_color === 'string' ? theme_color : theme_color[theme === 'yellow' ? 1 : 0];
  const name = same_names.test(key) ? key : (token_names[key] ?? '0');
  return `#${get_zui_color(theme, `theme-color-${name}`, '16')}`;
}

export function ZuiSpinner({
  stroke = 'white',
  themeColor,
  strokeWidth = 6,
  size = 50,
  margin = '0',
}: ZuiSpinnerProps) {
  return (
    <svg className="ZUI-spinner" viewBox="0 0 50 50" width={size} style={{ margin }} aria-hidden="true">
      <circle
        cx="25"
        cy="25"
        r="20"
        fill="none"
        stroke={themeColor ? spinner_color(themeColor) : stroke}
        strokeWidth={strokeWidth}
      />
    </svg>
  );
}
