/**
 * Puts a sprite into the page, hidden, so that its symbols can be drawn by their ids. Each sprite has a module that
 * does this once, when the part that needs its icons is loaded.
 */
export function inject_sprite(sprite: string) {
  const holder = document.createElement('div');
  holder.innerHTML = sprite;
  const svg = holder.querySelector('svg');
  if (!svg) return;
  svg.setAttribute('aria-hidden', 'true');
  // Symbols are drawn all the same, and a change of colours passes over their hundreds of elements.
  svg.style.display = 'none';
  document.body.prepend(svg);
}
