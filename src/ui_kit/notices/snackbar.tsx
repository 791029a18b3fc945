import './snackbar.css';
import { useEffect, useState } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import type { SnackbarRecord } from './snackbar_state.ts';

/** Time of the closing animation, and a little more. */
const closing_time = 400;

export function Snackbar({ snackbar, remove }: { snackbar: SnackbarRecord; remove: () => void }) {
  const { id, type, title, content, timeout = 10_000, disable_intl, get_id, on_close } = snackbar;
  const text = useText();
  const [is_closing, set_is_closing] = useState(false);

  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the snackbar is first drawn
  useEffect(() => {
    get_id?.(id);
    if (timeout === false) return;
    const timer = setTimeout(() => set_is_closing(true), timeout);
    return () => clearTimeout(timer);
  }, []);
  // biome-ignore lint/correctness/useExhaustiveDependencies: once, when the snackbar begins to close
  useEffect(() => {
    if (!is_closing) return;
    on_close?.();
    const timer = setTimeout(remove, closing_time);
    return () => clearTimeout(timer);
  }, [is_closing]);

  const close_button = (size: number) => (
    <button
      type="button"
      className="snackbar-close"
      aria-label={text(sign_names.close)}
      onClick={() => set_is_closing(true)}
    >
      <Icon id="#iconicon_close" size={size} />
    </button>
  );
  const own_text = (given: string | undefined) => (disable_intl ? given : text(given));
  return (
    <div className={class_names('snackbar', is_closing ? 'closed' : 'show', type)} role="status">
      {type === 'save' ? (
        <>
          <span>{text(content)}</span>
          {close_button(20)}
        </>
      ) : (
        <>
          <h4>{own_text(title)}</h4>
          <p>{own_text(content)}</p>
          {close_button(16)}
        </>
      )}
    </div>
  );
}
