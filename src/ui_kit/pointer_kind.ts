/**
 * `data-pointer` of the page names what pointed last: "mouse", "pen" or "touch". A tap leaves `:hover` where it fell, and
 * does so before it presses: what comes out under a mouse pointer must not come out under a finger that is about to press.
 * Most pens do not hover, and are like fingers.
 */
const tell = ({ pointerType, buttons }: PointerEvent) => {
  const { dataset } = document.documentElement;
  const kind = pointerType === 'pen' && buttons && dataset.pointer !== 'pen' ? 'touch' : pointerType;
  if (dataset.pointer !== kind) dataset.pointer = kind;
};
for (const event of ['pointerdown', 'pointermove'] as const) window.addEventListener(event, tell, { capture: true });
