import { useState } from 'react';
import { ToastCard } from '#ui_kit/notices/toast_card.tsx';
import { ThemedSpinner } from '#ui_kit/progress/themed_spinner.tsx';
import { painter_text } from '../painter_text.ts';
import { deleteToast, hideLoading, type ToastRecord } from '../store/notice_slice.ts';
import { dispatch, usePainter } from '../store/painter_store.ts';
import { showToast } from '../store/toasts.ts';
import { IconButton } from './icon_font.tsx';

/** One notice at a time. */
export function Toast() {
  const toast = usePainter((state) => state.notices.toastList[0]);
  return toast && <ToastRow key={toast.content} toast={toast} />;
}

function ToastRow({ toast: { content, duration, icon, button, isClosable } }: { toast: ToastRecord }) {
  const [isLeaving, setIsLeaving] = useState(false);
  const leave = () => setIsLeaving(true);
  return (
    <ToastCard
      class_name="painter-toast"
      duration={duration}
      close={leave}
      is_closing={isLeaving}
      remove={() => dispatch(deleteToast())}
    >
      {icon && <img src={icon} alt="" />}
      {content}
      {button && (
        <button
          type="button"
          className="painter-toast-action"
          onClick={() => {
            button.callback();
            leave();
          }}
        >
          {button.text}
        </button>
      )}
      {isClosable && (
        <IconButton
          className="painter-dismiss"
          iconType="icon-close-thin"
          aria-label={painter_text('painter/close')}
          onClick={leave}
        />
      )}
    </ToastCard>
  );
}

export function Loading() {
  const loading = usePainter((state) => state.notices.loadingState);
  if (!loading) return null;
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: only tells why nothing happens
    <div
      className="painter-loading"
      onClick={(event) => event.target === event.currentTarget && showToast(loading.toast)}
    >
      <div className="painter-popover" style={{ animationDelay: `${loading.delay}ms` }}>
        <ThemedSpinner size={24} theme_color={['0', 's2']} />
        {loading.content}
        {loading.isClosable && (
          <IconButton
            className="painter-dismiss"
            iconType="icon-close-thin"
            aria-label={painter_text('painter/close')}
            onClick={() => dispatch(hideLoading())}
          />
        )}
      </div>
    </div>
  );
}
