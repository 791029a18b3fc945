/** Filter markup that gives an image the hue and saturation of a colour and keeps its lightness and outline. */
const recolour_filter = (id: string, color: string) =>
  `<filter id="${id}" x="0" y="0" width="100%" height="100%">
    <feFlood result="floodFill" flood-color="${color}" flood-opacity="1"/>
    <feBlend in="SourceGraphic" in2="floodFill" mode="luminosity" result="blend"/>
    <feComposite in="blend" in2="SourceAlpha" operator="in"/>
  </filter>`;

/** Puts the filters into an svg's `defs`, in place of those with the same ids. */
export function replace_filters(svg_id: string, filters: Record<string, string>) {
  const defs = document.querySelector(`#${svg_id} > defs`);
  if (!defs) return;
  for (const [id, color] of Object.entries(filters)) {
    defs.querySelector(`#${id}`)?.remove();
    defs.insertAdjacentHTML('beforeend', recolour_filter(id, color));
  }
}
