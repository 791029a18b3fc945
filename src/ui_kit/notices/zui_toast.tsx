import { isValidElement, type ReactNode, useEffect, useRef, useState } from 'react';
import { createRoot, type Root } from 'react-dom/client';
import { class_names } from '#ui_kit/class_names.ts';
import { ZuiIcon } from '#ui_kit/icons/zui_icon.tsx';
import { ToastCard } from './toast_card.tsx';

type ToastButton = 'retry' | 'ignore' | 'cancel' | 'close';

type ZuiToastOptions = {
  content?: ReactNode;
  /** Milliseconds until it closes (3000 if absent). */
  duration?: number | 'persist';
  colorType?: 'light' | 'dark';
  /** Of a "custom" toast. */
  icon?: ReactNode | (() => ReactNode);
  btn?: ReactNode | (() => ReactNode) | ToastButton[];
  onRetry?: () => void;
  onIgnore?: () => void;
  onCancel?: () => void;
  /** Runs when the toast is gone. */
  onClose?: () => void;
  /** Only one toast of a kind is shown at a time. */
  uniqueType?: string;
  getToastDOM?: (element: HTMLElement) => void;
};

const icon_ids = {
  custom: undefined,
  info: '#icon_chaxun',
  success: '#iconiconchenggong',
  error: '#iconiconshibai',
  warning: '#iconalert_warningx',
};
type ToastType = keyof typeof icon_ids;
type Entry = { id: number; type: ToastType; options: ZuiToastOptions; is_destroyed?: boolean };

let entries: Entry[] = [];
let next_id = 1;
let root: Root | undefined;

function set_entries(changed: Entry[]) {
  entries = changed;
  if (!root) {
    const holder = document.createElement('div');
    document.body.append(holder);
    root = createRoot(holder);
  }
  root.render(
    <div className="ZUI-toast-wrapper">
      {entries.map((entry) => (
        <ZuiToastCard
          key={entry.id}
          entry={entry}
          remove={() => set_entries(entries.filter(({ id }) => id !== entry.id))}
        />
      ))}
    </div>,
  );
}

const change_entry = (id: number, patch: Partial<Entry>) =>
  set_entries(entries.map((entry) => (entry.id === id ? { ...entry, ...patch } : entry)));

const show = (type: ToastType) => (options: ZuiToastOptions) => {
  const { uniqueType } = options;
  if (uniqueType && entries.some((entry) => entry.options.uniqueType === uniqueType)) return undefined;
  const id = next_id++;
  set_entries([...entries, { id, type, options }]);
  return id;
};

/** Notices outside the component tree. Each kind answers the toast's id, unless its `uniqueType` is shown already. */
export const ZuiToast = {
  custom: show('custom'),
  info: show('info'),
  success: show('success'),
  error: show('error'),
  warning: show('warning'),
  /** Redraws a toast from these options alone. */
  update: (id: number, options: ZuiToastOptions) => change_entry(id, { options }),
  destroy: (id: number) => change_entry(id, { is_destroyed: true }),
  destroyAll: () => set_entries(entries.map((entry) => ({ ...entry, is_destroyed: true }))),
};

function ZuiToastCard({ entry: { type, options, is_destroyed }, remove }: { entry: Entry; remove: () => void }) {
  const { content, duration = 3000, colorType = 'light', icon } = options;
  const [is_closing, set_is_closing] = useState(false);
  const element = useRef<HTMLDivElement>(null);
  useEffect(() => {
    if (element.current) options.getToastDOM?.(element.current);
  }, [options]);

  const own_icon = typeof icon === 'function' ? icon() : icon;
  const icon_id = icon_ids[type];
  const close = () => set_is_closing(true);
  return (
    <ToastCard
      ref={element}
      class_name={class_names(
        'ZUI-toast-card',
        colorType === 'dark' && 'ZUI-toast-dark',
        type === 'custom' && !icon && 'ZUI-toast-plain',
        is_closing && 'ZUI-toast-closing',
        is_destroyed && 'ZUI-toast-destroy',
      )}
      is_error={type === 'error'}
      duration={duration !== 'persist' && duration}
      close={close}
      is_closing={is_closing || is_destroyed}
      remove={() => {
        options.onClose?.();
        remove();
      }}
    >
      {icon_id ? <ZuiIcon id={icon_id} size={20} /> : own_icon}
      <span>{content}</span>
      <ToastButtons options={options} close={close} />
    </ToastCard>
  );
}

function ToastButtons({ options, close }: { options: ZuiToastOptions; close: () => void }) {
  const { btn, onRetry, onIgnore, onCancel } = options;
  if (typeof btn === 'function') return btn();
  if (!Array.isArray(btn)) return isValidElement(btn) ? btn : null;
  const kinds: [ToastButton, ReactNode, (() => void)?][] = [
    ['retry', '重试', onRetry],
    ['ignore', '忽略', onIgnore],
    ['cancel', '取消', onCancel],
    ['close', <ZuiIcon key="close" id="#zui_iconnor2" size={16} />],
  ];
  return kinds
    .filter(([kind]) => btn.includes(kind))
    .map(([kind, label, run]) => (
      <button
        key={kind}
        type="button"
        className={`ZUI-toast-btn-${kind}`}
        aria-label={kind === 'close' ? '关闭' : undefined}
        onClick={() => {
          run?.();
          close();
        }}
      >
        {label}
      </button>
    ));
}
