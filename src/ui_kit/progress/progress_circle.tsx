import type { CSSProperties } from 'react';
import { get_zui_color, get_zui_theme } from '#ui_kit/themes/kit_theme.ts';

export type ProgressCircleProps = {
  /** 0 to 100. */
  progress?: number;
  animate?: boolean;
  animationDuration?: string;
  showPercentage?: boolean;
  showPercentageSymbol?: boolean;
  progressColor?: string;
  bgColor?: string;
  textColor?: string;
  size?: string;
  /** Of a drawing 400 wide. */
  lineWidth?: string;
  percentSpacing?: number;
  textStyle?: CSSProperties;
  roundedStroke?: boolean;
  responsive?: boolean;
  svgStyle?: CSSProperties;
  onAnimationEnd?: () => void;
};

const circumference = 1100;

const token_color = (token: string) => `#${get_zui_color(get_zui_theme(), token, '16')}`;

export function ProgressCircle({
  progress = 0,
  animate = true,
  animationDuration = '0.4s',
  showPercentage = true,
  showPercentageSymbol = true,
  progressColor = token_color('theme-color-0'),
  bgColor = token_color('theme-color-7'),
  textColor = token_color('theme-color-t7'),
  size = '100',
  lineWidth = '20',
  percentSpacing = 10,
  textStyle = { font: 'bold 5rem NotoSansCJKsc, sans-serif' },
  roundedStroke,
  responsive,
  svgStyle,
  onAnimationEnd,
}: ProgressCircleProps) {
  const side = responsive ? '100%' : size;
  return (
    <svg
      width={side}
      height={side}
      viewBox="-25 -25 400 400"
      style={{ pointerEvents: 'none', flex: 'none', ...svgStyle }}
      role="img"
      aria-label={`${progress}%`}
    >
      <circle cx="175" cy="175" r="175" fill="none" stroke={bgColor} strokeWidth={lineWidth} />
      <circle
        cx="175"
        cy="175"
        r="175"
        fill="none"
        stroke={progressColor}
        strokeWidth={lineWidth}
        strokeDasharray={circumference}
        strokeDashoffset={Math.round(((100 - Math.min(progress, 100)) / 100) * circumference)}
        strokeLinecap={roundedStroke ? 'round' : 'butt'}
        transform="rotate(-90 175 175)"
        style={{ transition: animate ? `stroke-dashoffset ${animationDuration} ease-out` : undefined }}
        onTransitionEnd={onAnimationEnd}
      />
      {showPercentage && (
        <text x="175" y="175" textAnchor="middle" dominantBaseline="central" fill={textColor} style={textStyle}>
          {progress}
          {showPercentageSymbol && <tspan dx={percentSpacing}>%</tspan>}
        </text>
      )}
    </svg>
  );
}

/** The properties in the editor's naming. */
export type IntlProgressCircleProps = Pick<ProgressCircleProps, 'progress' | 'animate' | 'size' | 'responsive'> & {
  animation_duration?: string;
  show_percentage?: boolean;
  show_percentageSymbol?: boolean;
  progress_color?: string;
  bg_color?: string;
  text_color?: string;
  line_width?: string;
  percent_spacing?: number;
  text_style?: CSSProperties;
  rounded_stroke?: boolean;
  on_animation_end?: () => void;
  svg_style?: CSSProperties;
};

export const IntlProgressCircle = (props: IntlProgressCircleProps) => (
  <ProgressCircle
    progress={props.progress}
    animate={props.animate}
    size={props.size}
    responsive={props.responsive}
    animationDuration={props.animation_duration}
    showPercentage={props.show_percentage}
    showPercentageSymbol={props.show_percentageSymbol}
    progressColor={props.progress_color}
    bgColor={props.bg_color}
    textColor={props.text_color}
    lineWidth={props.line_width}
    percentSpacing={props.percent_spacing}
    textStyle={props.text_style}
    roundedStroke={props.rounded_stroke}
    onAnimationEnd={props.on_animation_end}
    svgStyle={props.svg_style}
  />
);
