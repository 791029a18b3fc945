/** A sentence on what a block of the flyout does, shown while the pointer rests on it. */
import './flyout_help.css';
import type { BlockSvg } from '#plyk';
import { flyout_help_texts } from './flyout_help_texts.ts';

const REST = 1000;
/** From the pointer, in px. */
const BESIDE = 5;

let waiting: ReturnType<typeof setTimeout> | undefined;
let shown: HTMLElement | undefined;

const get_help = (block: BlockSvg) =>
  flyout_help_texts.entries.get(block.type === 'controls_if' ? `controls_if_${block.get_else_count()}` : block.type);

function hide() {
  clearTimeout(waiting);
  shown?.remove();
  shown = undefined;
}

function show(block: BlockSvg, { clientX, clientY }: PointerEvent) {
  const text = get_help(block);
  const is_open = block.workspace.svg_root.checkVisibility();
  if (!text || !is_open) return;
  shown = document.createElement('div');
  shown.className = 'tavlonBlocklyTooltipDiv';
  shown.lang = 'zh-Hans';
  shown.textContent = text;
  document.body.append(shown);
  const { offsetWidth, offsetHeight } = shown;
  shown.style.left = `${Math.min(clientX + BESIDE, innerWidth - offsetWidth - BESIDE)}px`;
  shown.style.top = `${Math.min(clientY + BESIDE, innerHeight - offsetHeight - BESIDE)}px`;
}

/** Lets a block of the flyout explain itself, until the result is called. */
export function watch_for_help(block: BlockSvg) {
  const ended = new AbortController();
  const root = block.get_svg_root();
  const wait = (event: PointerEvent) => {
    hide();
    if (event.pointerType === 'mouse' && event.buttons === 0) waiting = setTimeout(() => show(block, event), REST);
  };
  root.addEventListener('pointermove', wait, { signal: ended.signal });
  for (const name of ['pointerleave', 'pointerdown']) root.addEventListener(name, hide, { signal: ended.signal });
  return () => {
    hide();
    ended.abort();
  };
}
