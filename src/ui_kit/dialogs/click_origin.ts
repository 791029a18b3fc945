type Point = { x: number; y: number };

let last_click: Point | undefined;
let is_listening = false;

/** From the first dialog on, clicks are remembered: a dialog grows out of the place that opened it. */
export function remember_clicks() {
  if (is_listening) return;
  is_listening = true;
  document.body.addEventListener('click', ({ clientX, clientY }) => (last_click = { x: clientX, y: clientY }), true);
}

export const get_last_click = () => last_click;

/** The point as transform origin of a row that spans the window and stands at `top`. */
export function transform_origin({ x, y }: Point, top: string): string | undefined {
  const distance = Number.parseFloat(top);
  if (top.endsWith('px')) return `${x}px ${y - distance}px`;
  if (top.endsWith('%')) return `${x}px ${y - (innerHeight * distance) / 100}px`;
}
