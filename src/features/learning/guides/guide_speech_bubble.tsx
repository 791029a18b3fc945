/*
 * Draws the mascot with its speech bubble, and in it the optional parts: stepper, clip and
 * buttons. It keeps no state; callers decide the place, the text and what a button does.
 */
import './guide_speech_bubble.css';
import type { CSSProperties, ReactNode } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import mascot from '#ui_kit/mascot/velmora_cheer.svg';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';

/**
 * `current` counts from 1, like the numbers shown.
 */
type StepInfo = { current: number; total: number };

type GuideSpeechBubbleProps = {
  /**
   * Plain text for a guide's step, where line breaks part the sentences, or markup for a tip.
   */
  content: ReactNode;
  style?: CSSProperties;
  class_name?: string;
  /**
   * Used as it is, so the caller has to resolve a guide's relative path first.
   */
  video_url?: string;
  step_info?: StepInfo;
  /** Points up, at the header. */
  show_arrow?: boolean;
  /** Its buttons. */
  children?: ReactNode;
};

/** What the mascot says. */
export function GuideSpeechBubble(props: GuideSpeechBubbleProps) {
  const { content, style, class_name, video_url, step_info, show_arrow, children } = props;
  return (
    <div className={class_names('guide-speech', class_name)} style={style} lang="zh-CN">
      {show_arrow && <Icon id="#iconimg_arrow" size={80} class_name="guide-arrow" />}
      <section className="guide-bubble" aria-live="polite">
        {step_info && <GuideStepper {...step_info} />}
        <div className="guide-text">{content}</div>
        {video_url && <video src={video_url} autoPlay muted loop playsInline disablePictureInPicture />}
        {children && <div className="guide-buttons">{children}</div>}
      </section>
      <img className="guide-mascot" src={mascot} alt="" draggable={false} />
    </div>
  );
}

type GuideButtonProps = { type?: 'primary' | 'secondary'; on_click(): void; children: string };

/**
 * The label and `on_click` reach the button through the spread.
 */
export const GuideButton = ({ type = 'primary', ...props }: GuideButtonProps) => (
  <LegacyButton type={type} height={40} padding="0 28px" {...props} />
);

/**
 * With `current` 2 and `total` 3 it shows ✓, 2 and 3, and marks the second as the current step for
 * screen readers.
 */
function GuideStepper({ current, total }: StepInfo) {
  const numbers = Array.from({ length: total }, (_, index) => index + 1);
  return (
    <ol className="guide-stepper">
      {numbers.map((number) => (
        <li
          key={number}
          className={class_names(number < current && 'done')}
          aria-current={number === current && 'step'}
        >
          <span>{number < current ? '✓' : number}</span>
        </li>
      ))}
    </ol>
  );
}
