import './toast.css';
import { type ReactNode, type Ref, useEffect } from 'react';
import { class_names } from '#ui_kit/class_names.ts';

type ToastCardProps = {
  ref?: Ref<HTMLDivElement>;
  class_name?: string;
  is_error?: boolean;
  /** Milliseconds until it asks to be closed; false keeps it. */
  duration: number | false;
  /** Another one begins its time anew. */
  record?: object;
  close: () => void;
  is_closing?: boolean;
  /** Runs once its closing animation has ended. */
  remove: () => void;
  children: ReactNode;
};

/** The card of a short notice at the top of the window. */
export function ToastCard({
  ref,
  class_name,
  is_error,
  duration,
  record,
  close,
  is_closing,
  remove,
  children,
}: ToastCardProps) {
  // biome-ignore lint/correctness/useExhaustiveDependencies: `close` is always the same toast's
  useEffect(() => {
    if (duration === false) return;
    let timer: ReturnType<typeof setTimeout>;
    const begin = () => {
      clearTimeout(timer);
      // In a hidden window nobody can read it: what the clock's save has told there waits for the user.
      if (!document.hidden) timer = setTimeout(close, duration);
    };
    begin();
    document.addEventListener('visibilitychange', begin);
    return () => {
      clearTimeout(timer);
      document.removeEventListener('visibilitychange', begin);
    };
  }, [duration, record]);
  return (
    <div
      ref={ref}
      className={class_names('toast', class_name, is_closing && 'toast-closing')}
      role={is_error ? 'alert' : 'status'}
      onAnimationEnd={(event) => is_closing && event.target === event.currentTarget && remove()}
    >
      {children}
    </div>
  );
}
