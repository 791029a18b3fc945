/*
 * Shows a banner for as long as the store holds a socket status. The close button only clears that
 * status, so the next one set brings the banner back.
 */
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { action_set_socket_status } from '#document/theatre/theatre_actions.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';

/** Says that the cloud variables have lost their service, and goes when they have found it again. */
export function ConnectionBanner() {
  const text = useText();
  const status = useAppSelector((state) => state.theatre_state.socket_status);
  // With 'reconnect' the icon turns; with another status it is a still warning sign. The text is
  // the same for both.
  if (!status) return null;
  return (
    <div id="connection-status" className={`stage-connection stage-connection-${status}`} role="status">
      <Icon
        id={status === 'reconnect' ? '#iconiconloading' : '#iconalert_warningx'}
        size={20}
        auto_rotate={status === 'reconnect'}
      />
      <span>{text('cloud_variable/connect_error')}</span>
      <button
        type="button"
        aria-label={text(sign_names.close)}
        onClick={() => app_store.dispatch(action_set_socket_status(undefined))}
      >
        <Icon id="#iconicon_close" size={12} />
      </button>
    </div>
  );
}
