import { useEffect, useRef } from 'react';
import type { ToastRecord } from '#app/store/toast_state.ts';
import type { ColorTheme } from '#app/themes/themes.ts';
import { Icon, type IconProps } from '#ui_kit/icons/icon.tsx';
import { IntlProgressCircle, type IntlProgressCircleProps } from '#ui_kit/progress/progress_circle.tsx';
import { ThemedSpinner } from '#ui_kit/progress/themed_spinner.tsx';
import { WaitingDots } from '#ui_kit/progress/waiting_dots.tsx';
import { get_theme_colors } from '#ui_kit/themes/color_theme.ts';
import { useText } from '#ui_kit/use_text.ts';
import { ToastCard } from './toast_card.tsx';

declare module '#app/store/toast_state.ts' {
  interface ToastSignProps {
    progress_circle_props: IntlProgressCircleProps;
    /** The icon of a "custom" toast. */
    vxicon_props: IconProps;
  }
}

type ToastItemProps = { toast: ToastRecord; theme: ColorTheme; close: () => void; remove: () => void };

export function ToastItem({ toast, theme, close, remove }: ToastItemProps) {
  const { id, type, content, content_value, disable_intl, btn, timeout = 3000, closed = false } = toast;
  const text = useText();

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the toast is first drawn
  useEffect(() => void toast.get_id?.(id), []);
  const first_record = useRef(toast);
  // biome-ignore lint/correctness/useExhaustiveDependencies: `close` is always the same toast's
  useEffect(() => {
    const { progress = 0, close_on_progress_complete } = toast;
    if (!closed && toast !== first_record.current && close_on_progress_complete && progress >= 100) close();
  }, [toast]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the toast begins to close
  useEffect(() => {
    if (closed) toast.on_close?.();
  }, [closed]);

  return (
    <ToastCard
      is_error={type === 'error'}
      duration={timeout}
      record={toast}
      close={close}
      is_closing={closed}
      remove={remove}
    >
      <ToastSign toast={toast} theme={theme} />
      <span>
        {disable_intl ? content : text(content, content_value)}
        {toast.has_dots && <WaitingDots />}
        {toast.tip && <small>{text(toast.tip, content_value)}</small>}
      </span>
      {btn && (
        <button type="button" className="toast-button" onClick={() => btn.on_click(close)}>
          {btn.disable_intl ? btn.text : text(btn.text)}
        </button>
      )}
    </ToastCard>
  );
}

function ToastSign({ toast, theme }: Pick<ToastItemProps, 'toast' | 'theme'>) {
  const { type, progress, progress_circle_props, vxicon_props } = toast;
  if (type === 'success') return <Icon id="#iconiconchenggong" size={16} margin="5px" />;
  if (type === 'error') return <Icon id="#iconiconshibai" size={16} margin="5px" />;
  if (type === 'loading') return <ThemedSpinner size={16} margin="5px" theme_color={['0', 's2']} />;
  if (type === 'custom' && vxicon_props) return <Icon margin="0 8px 0 0" {...vxicon_props} />;
  if (type !== 'progress') return null;
  const colors = get_theme_colors();
  const main = colors.s2 ?? colors[0];
  return (
    <IntlProgressCircle
      {...(progress_circle_props ?? {
        progress: progress || 99,
        size: '26',
        line_width: '35',
        bg_color: colors[theme.light_theme_colors ? 3 : 7],
        progress_color: main,
        text_color: main,
        svg_style: { marginRight: 10 },
      })}
    />
  );
}
