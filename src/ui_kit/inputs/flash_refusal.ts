/** Red light, twice. */
const flashes = [0, 1, 0, 1, 0].map((alpha) => ({
  borderColor: 'var(--error)',
  backgroundColor: `rgba(255,239,237,${alpha})`,
  boxShadow: `0 0 0 1px rgba(255,124,107,${alpha})`,
}));

/** Shows on the frame of a field that it does not take what was typed. */
export const flash_refusal = (frame: Element | null | undefined) =>
  frame?.animate(flashes, { duration: 750, easing: 'cubic-bezier(0.2, 0, 0.2, 1)' });
