import './modal.css';
import {
  type CSSProperties,
  isValidElement,
  type ReactElement,
  type ReactNode,
  type RefObject,
  useId,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { createPortal } from 'react-dom';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { ZuiIcon } from '#ui_kit/icons/zui_icon.tsx';
import { keep_tab_inside, useOwnFocus } from '#ui_kit/keep_focus.ts';
import { get_last_click, remember_clicks, transform_origin } from './click_origin.ts';
import { useDialogKeys } from './dialog_keys.ts';
import { type DialogAnswer, useDialogPhase } from './use_dialog_phase.ts';

type Slot = ReactNode | (() => ReactNode);
type CloseButton = { style?: CSSProperties; classname?: string; id?: string; size?: number };

export type ModalProps = {
  show: boolean;
  mask?: boolean;
  /** A click on the mask is Cancel. */
  maskClose?: boolean;
  closeBtn?: boolean | ReactElement | CloseButton;
  /** Name of the close button for those who don't see its sign. */
  closeLabel?: string;
  /** Shrink away before the callbacks run. */
  closeAnimation?: boolean;
  /** Grow out of the card's own centre, not out of the last click. */
  centerShowUp?: boolean;
  /** "center", or a length in px or %. */
  top?: string;
  /** Title row; null leaves only the close button. */
  header?: Slot;
  /** Button row; null draws none, without one there are Cancel and OK. */
  footer?: Slot;
  okText?: string;
  cancelText?: string;
  onOk?: () => void;
  onCancel?: () => void;
  /** Takes over when the user closes the dialog without an answer: calls `cancel` if it may go. */
  cancelGuard?: (cancel: () => void) => void;
  /** What Escape does in a dialog without a close button. */
  onEscape?: () => void;
  /** The main answer, for the Enter key. */
  onEnter?: () => void;
  onOpen?: () => void;
  onClose?: () => void;
  container?: Element | RefObject<Element | null>;
  className?: string;
  wrapClassName?: string;
  contentStyle?: CSSProperties;
  /** "custom": no minimum size and no padding. */
  layout?: 'custom';
  children?: ReactNode;
};

const fill = (slot: Slot) => (typeof slot === 'function' ? slot() : slot);

export function Modal(props: ModalProps) {
  const { show, mask = true, maskClose = true, closeBtn = false, centerShowUp, top = '20%', layout } = props;
  const { phase, close, finish_animation } = useDialogPhase(props);
  const cancel = () => (props.cancelGuard ? props.cancelGuard(() => close('cancel')) : close('cancel'));
  const is_shown = phase !== 'never shown' && phase !== 'hidden';
  const card = useRef<HTMLDivElement>(null);
  const heading_id = useId();

  // A dialog that is there from the start has no click to grow out of.
  const [origin, set_origin] = useState({ x: 0, y: 0 });
  const first_show = useRef(show);
  useLayoutEffect(remember_clicks, []);
  useLayoutEffect(() => {
    if (show && !first_show.current) set_origin((before) => get_last_click() ?? before);
    first_show.current = false;
  }, [show]);
  useOwnFocus(card, is_shown);
  useDialogKeys(card, is_shown, { on_enter: props.onEnter, on_escape: closeBtn ? cancel : props.onEscape });
  /** A field that the Enter key leaves would leave the keys, Escape too, to the page below. */
  const keep_keys = () => {
    if (document.activeElement === document.body) card.current?.focus({ preventScroll: true });
  };
  useLayoutEffect(() => {
    const heading = card.current?.querySelector('h1, h2, h3, .ZUI-dialog-header');
    if (heading) heading.id ||= heading_id;
  });

  if (phase === 'never shown') return null;
  const holder = props.container && 'current' in props.container ? props.container.current : props.container;
  return createPortal(
    // biome-ignore lint/a11y/noStaticElementInteractions: keeps clicks and keys to the dialog
    <div
      className={class_names(props.wrapClassName, 'ZUI-dialog-wrapper')}
      style={{ display: is_shown ? 'flex' : 'none', alignItems: top === 'center' ? 'safe center' : 'flex-start' }}
      onClick={(event) => event.stopPropagation()}
      onMouseDown={(event) => {
        // A press beside the card takes the keys from no field in it.
        if (!card.current?.contains(event.target as Node)) event.preventDefault();
      }}
      // Keys of a dialog that this one has opened pass by here too.
      onKeyDown={(event) => event.currentTarget.contains(event.target as Node) && keep_tab_inside(event)}
    >
      {mask && phase !== 'closing' && (
        // biome-ignore lint/a11y/noStaticElementInteractions lint/a11y/useKeyWithClickEvents: Escape does the same
        <div className="ZUI-dialog-mask" onClick={maskClose ? cancel : undefined} />
      )}
      <div
        className={class_names(
          'ZUI-dialog-position',
          phase === 'opening' && 'ZUI-dialog-open-dialog',
          phase === 'closing' && 'ZUI-dialog-close-dialog',
        )}
        style={{
          top: top === 'center' ? undefined : top,
          transformOrigin: centerShowUp ? undefined : transform_origin(origin, top),
        }}
        onAnimationEnd={(event) => event.target === event.currentTarget && finish_animation()}
      >
        <div
          ref={card}
          className={class_names(props.className, 'ZUI-dialog-content')}
          style={{ ...(layout === 'custom' && { minWidth: 0, minHeight: 0 }), ...props.contentStyle }}
          role="dialog"
          aria-modal="true"
          aria-labelledby={heading_id}
          tabIndex={-1}
          onBlur={({ relatedTarget }) => relatedTarget || queueMicrotask(keep_keys)}
        >
          <Header {...props} on_close={cancel} />
          <div className="ZUI-dialog-body" style={layout === 'custom' ? { padding: 0 } : undefined}>
            {props.children}
          </div>
          <Footer {...props} on_answer={close} />
        </div>
      </div>
    </div>,
    holder ?? document.body,
  );
}

function Header({ header, closeBtn, closeLabel = '关闭', on_close }: ModalProps & { on_close: () => void }) {
  const look = typeof closeBtn === 'object' && !isValidElement(closeBtn) ? (closeBtn as CloseButton) : {};
  const button = isValidElement(closeBtn) ? (
    closeBtn
  ) : closeBtn ? (
    <button
      type="button"
      className={class_names(look.classname, 'ZUI-dialog-btn-close')}
      style={look.style}
      aria-label={closeLabel}
      onClick={on_close}
    >
      <ZuiIcon id={look.id ?? '#zui_iconnor2'} size={look.size ?? 12} />
    </button>
  ) : null;
  if (header === null) return button;
  return (
    <div className="ZUI-dialog-header">
      {fill(header)}
      {button}
    </div>
  );
}

function Footer({
  footer,
  okText = '确定',
  cancelText = '取消',
  on_answer,
}: ModalProps & { on_answer: (answer: DialogAnswer) => void }) {
  if (footer === null) return null;
  return (
    <div className="ZUI-dialog-footer">
      {footer === undefined ? (
        <>
          <ZuiButton
            type="secondary"
            width={112}
            height={36}
            className="btn-cancel"
            onClick={() => on_answer('cancel')}
          >
            {cancelText}
          </ZuiButton>
          <ZuiButton width={112} height={36} margin="0 0 0 20px" className="btn-ok" onClick={() => on_answer('ok')}>
            {okText}
          </ZuiButton>
        </>
      ) : (
        fill(footer)
      )}
    </div>
  );
}
