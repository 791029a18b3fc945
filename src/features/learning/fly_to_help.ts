const TIME = 400;

/** Shrinks an element into the header's help button. Gives the function that calls it off. */
export function fly_to_help(element: HTMLElement | null, on_arrival: () => void) {
  if (!element) return on_arrival();
  const from = element.getBoundingClientRect();
  const { x = 0, y = 0, width = 0, height = 0 } = document.getElementById('help_btn')?.getBoundingClientRect() ?? {};
  const translate = `${x + (width - from.width) / 2 - from.x}px ${y + (height - from.height) / 2 - from.y}px`;
  const flight = element.animate({ translate, scale: 0 }, { duration: TIME, easing: 'ease-in-out', fill: 'forwards' });
  flight.onfinish = on_arrival;
  return () => flight.cancel();
}
