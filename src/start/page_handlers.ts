import { to_backup_url } from '#app/config/cdn_hosts.ts';
import { report_click, report_work_blur, report_work_focus } from '#app/reports/analytics.ts';
import { end_debug } from '#runtime/control/run_control.ts';

/** What a press here means for the run of a single stack is told there; one anywhere else ends that run. */
const RUN_CONTROLS = '[data-run-control], .blocklyPath, .blocklyMainBackground';

/** Any element may name a usage report; of nested ones the innermost counts. */
export function handle_press(target: Element) {
  const label = target.closest('[data-report-click]')?.getAttribute('data-report-click');
  if (label) report_click(label);
  if (!target.closest(RUN_CONTROLS)) end_debug();
}

/** An image that the content-delivery store does not give is tried once more on its backup. */
export function handle_broken_image(target: EventTarget | null) {
  const image = target as Partial<HTMLImageElement> | null;
  if (!image?.src) return;
  const backup = to_backup_url(image.src);
  if (backup !== image.src) image.src = backup;
}

/** What has the focus. A row of a list that is sorted loses it, and has it again at once: it has not been left. */
let focused: EventTarget | null = null;

export function handle_focus(target: EventTarget | null) {
  const is_field = target instanceof HTMLInputElement && ['text', 'number'].includes(target.type);
  if (is_field && target !== focused) target.select();
  focused = target;
}

export function handle_blur(target: EventTarget | null) {
  queueMicrotask(() => {
    focused = document.activeElement;
  });
  if (!(target instanceof Element)) return;
  if (target instanceof HTMLInputElement && target.type === 'text') getSelection()?.removeAllRanges();
  const label = target.getAttribute('data-report-blur');
  if (label) report_click(label);
}

/** A finger that rests so long (ms) wants a menu. It may tremble by so much (px). */
const REST = { time: 600, distance: 8 };

/** On tablets and phones Safari sends `contextmenu` for a mouse, but not for a finger. */
function open_menus_by_resting() {
  let press: PointerEvent | undefined;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const stop = () => clearTimeout(timer);
  const begin = (event: PointerEvent) => {
    stop();
    const target = event.target as Element;
    // A slow press on an entry of a menu chooses it.
    if (event.pointerType !== 'touch' || !event.isPrimary || target.closest('[role=menu]')) return;
    press = event;
    timer = setTimeout(() => target.dispatchEvent(new MouseEvent('contextmenu', event)), REST.time);
  };
  const move = ({ clientX, clientY }: PointerEvent) => {
    if (press && Math.hypot(clientX - press.clientX, clientY - press.clientY) > REST.distance) stop();
  };
  window.addEventListener('pointerdown', begin, { capture: true });
  window.addEventListener('pointermove', move, { capture: true });
  for (const end of ['pointerup', 'pointercancel', 'contextmenu'])
    window.addEventListener(end, stop, { capture: true });
}

/** Installs what holds for the whole page, however the editor draws it. */
export function install_page_handlers() {
  if (CSS.supports('-webkit-touch-callout', 'none')) open_menus_by_resting();
  document.addEventListener('mousedown', ({ target }) => target instanceof Element && handle_press(target), true);
  document.addEventListener('error', ({ target }) => handle_broken_image(target), true);
  document.addEventListener('focusin', ({ target }) => handle_focus(target));
  document.addEventListener('focusout', ({ target }) => handle_blur(target));
  document.addEventListener('visibilitychange', () => (document.hidden ? report_work_blur() : report_work_focus()));
  // The page's own drag, drop and menu would take the user away from the editor.
  for (const name of ['dragover', 'dragstart', 'drop', 'contextmenu'])
    window.addEventListener(name, (event) => event.preventDefault());
}
