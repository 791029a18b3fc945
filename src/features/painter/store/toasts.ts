import { page_storage } from '#app/utils/page_storage.ts';
import { painter_text } from '../painter_text.ts';
import mouse from './mouse_right_button.svg';
import { createToast, type ToastRecord } from './notice_slice.ts';
import { dispatch } from './painter_store.ts';

export const showToast = (content: string, extras?: Partial<ToastRecord>) =>
  dispatch(createToast({ content, duration: 3000, ...extras }));

const TIPS = {
  eraserSkill: { text: 'painter/tip/eraser', limit: 1, extras: { duration: 10_000, icon: mouse, isClosable: true } },
  PointTextGroupAndCustomGroup: { text: 'painter/eraser/error/unable', limit: 3, extras: undefined },
  previewBackground: { text: 'painter/tip/role_style_will_not_sync', limit: 3, extras: undefined },
};

/** Each tip shows a few times on a computer, or until the user has had enough. */
export function showTip(name: keyof typeof TIPS) {
  const { text, limit, extras } = TIPS[name];
  const key = `painter_toast_count_${name}`;
  const count = Number(page_storage.get(key) ?? 0);
  if (!(count < limit)) return;
  page_storage.set(key, String(count + 1));
  const button = { text: painter_text('painter/no_warn'), callback: () => page_storage.set(key, String(limit)) };
  showToast(painter_text(text), extras ?? { button });
}
