/** Functions that run in the filmed page. Each is sent there as text, so it can use nothing around it. */
import type { Box } from './film.ts';

/** Screenshots have no mouse pointer. This one wears a ring while a button is down. */
export function draw_pointer() {
  if (document.getElementById('film-pointer')) return;
  const pointer = Object.assign(document.createElement('div'), { id: 'film-pointer' });
  pointer.innerHTML = `<svg width="30" height="36" viewBox="0 0 22 26" overflow="visible">
    <circle cx="2" cy="2" r="13" fill="#ffd42a99" stroke="#fff" stroke-width="1.5" style="opacity:var(--down)"/>
    <path d="M2 2v19l5-4 3 7 4-2-3-6h7z" fill="#222" stroke="#fff" stroke-width="1.5"/></svg>`;
  pointer.style.cssText = 'position:fixed;left:-99px;top:0;z-index:999999;pointer-events:none';
  document.body.append(pointer);
  function follow({ clientX, clientY, buttons }: PointerEvent) {
    Object.assign(pointer.style, { left: `${clientX - 3}px`, top: `${clientY - 3}px` });
    pointer.style.setProperty('--down', buttons ? '1' : '0');
  }
  for (const type of ['pointermove', 'pointerdown', 'pointerup'] as const) addEventListener(type, follow, true);
}

/** The letters grow with the image, so that they can be read in a small player. */
export function draw_caption({ text, x, y, width }: Box & { text: string }) {
  document.getElementById('film-caption')?.remove();
  if (!text) return;
  const caption = Object.assign(document.createElement('div'), { id: 'film-caption', textContent: text });
  caption.style.cssText = `position:fixed;left:${x}px;top:${y}px;z-index:999998;box-sizing:border-box;width:${width}px;
    padding:.3em .6em;background:#2b2350;color:#fff;font:700 ${Math.max(22, width / 36)}px/1.25 var(--font);
    text-align:center;pointer-events:none`;
  document.body.append(caption);
}
