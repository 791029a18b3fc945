import type { ReactNode } from 'react';
import { createRoot } from 'react-dom/client';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { Modal, type ModalProps } from './modal.tsx';

type QuestionSettings = Pick<ModalProps, 'top' | 'closeBtn' | 'maskClose' | 'onEscape' | 'onOpen' | 'onClose'> & {
  title?: ReactNode;
  content?: ReactNode | (() => ReactNode);
};
type OptionsSettings = QuestionSettings & {
  cancelText?: string;
  secondaryText?: string;
  primaryText?: string;
  onCancel?: () => void;
  onSecondary?: () => void;
  onPrimary?: () => void;
};
type WarningSettings = QuestionSettings & {
  cancelText?: string;
  okText?: string;
  okType?: 'danger' | 'primary';
  onCancel?: () => void;
  onOk?: () => void;
};
type InfoSettings = QuestionSettings & { okText?: string; onOk?: () => void };

/** Shows a dialog outside the component tree until the returned function is called. */
function open_dialog(
  holder_class: string,
  settings: QuestionSettings,
  footer: ReactNode,
  answers: Pick<ModalProps, 'onCancel' | 'onEnter'> = {},
) {
  const { title, content, closeBtn = false, maskClose = false, top, onEscape, onOpen, onClose } = settings;
  const holder = Object.assign(document.createElement('div'), { className: holder_class });
  document.body.append(holder);
  const root = createRoot(holder);
  const body = typeof content === 'function' ? content() : content;
  root.render(
    <Modal
      {...{ top, closeBtn, maskClose, footer, onEscape, onOpen, onClose, ...answers }}
      show
      centerShowUp
      closeAnimation={false}
      header={title}
      container={holder}
    >
      {body}
    </Modal>,
  );
  let is_open = true;
  return () => {
    if (!is_open) return;
    is_open = false;
    root.unmount();
    holder.remove();
  };
}

/** The kit's dialog, and standalone questions. Their buttons call back; the caller then disposes of the dialog. */
export const ZuiDialog = Object.assign(Modal, {
  options: (settings: OptionsSettings) =>
    open_dialog(
      'ZUI-dialog-options-dialog',
      settings,
      <div style={{ display: 'flex', minWidth: 364 }}>
        <ZuiButton type="secondary" onClick={settings.onCancel}>
          {settings.cancelText ?? '取消'}
        </ZuiButton>
        <ZuiButton type="secondary" margin="0 0 0 auto" onClick={settings.onSecondary}>
          {settings.secondaryText ?? '不保存'}
        </ZuiButton>
        <ZuiButton type="primary" margin="0 0 0 16px" onClick={settings.onPrimary}>
          {settings.primaryText ?? '保存'}
        </ZuiButton>
      </div>,
    ),
  warning: (settings: WarningSettings) =>
    open_dialog(
      'ZUI-dialog-warning-dialog',
      settings,
      <>
        <ZuiButton type="secondary" height={36} onClick={settings.onCancel}>
          {settings.cancelText ?? '取消'}
        </ZuiButton>
        <ZuiButton type={settings.okType ?? 'danger'} height={36} margin="0 0 0 20px" onClick={settings.onOk}>
          {settings.okText ?? '确认'}
        </ZuiButton>
      </>,
    ),
  info: (settings: InfoSettings) =>
    open_dialog(
      'ZUI-dialog-warning-dialog',
      settings,
      <ZuiButton type="primary" height={36} onClick={settings.onOk}>
        {settings.okText ?? '确认'}
      </ZuiButton>,
      { onCancel: settings.onOk, onEnter: settings.onOk },
    ),
});
