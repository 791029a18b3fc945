/**
 * `data-pointer` of the page names what pointed last: "mouse", "pen" or "touch". A tap leaves `:hover` where it fell, and
 * does so before it presses: what comes out under a mouse pointer must not come out under a finger that is about to press.
 */
const tell = ({ pointerType }: PointerEvent) => {
  const { dataset } = document.documentElement;
  if (dataset.pointer !== pointerType) dataset.pointer = pointerType;
};
for (const event of ['pointerdown', 'pointermove'] as const) window.addEventListener(event, tell, { capture: true });
