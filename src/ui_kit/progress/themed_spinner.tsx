import { ZuiSpinner, type ZuiSpinnerProps } from './zui_spinner.tsx';

type ThemedSpinnerProps = Omit<ZuiSpinnerProps, 'themeColor' | 'strokeWidth'> & {
  theme_color?: ZuiSpinnerProps['themeColor'];
  stroke_width?: number;
};

export const ThemedSpinner = ({ theme_color, stroke_width, ...props }: ThemedSpinnerProps) => (
  <ZuiSpinner {...props} themeColor={theme_color} strokeWidth={stroke_width} />
);
