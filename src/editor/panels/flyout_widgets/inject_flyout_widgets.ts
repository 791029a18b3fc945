/** Categories that a callback fills. */
const FILLED_ELSEWHERE = ['procedure'];

/** Puts its panel at the top of each category; those without one begin with the button `help_button`. */
export function inject_flyout_widgets(toolbox: Element, panel_of_category: Map<string, string>, help_button: string) {
  for (const category of toolbox.children) {
    const name = category.getAttribute('name');
    if (!name || FILLED_ELSEWHERE.includes(name)) continue;
    const panel = panel_of_category.get(name);
    const place = toolbox.ownerDocument.createElement('label');
    place.setAttribute('type', panel ?? help_button);
    place.setAttribute('align', 'center');
    if (!panel) place.setAttribute('gap', '0');
    category.prepend(place);
    // The blocks below a panel offer what is made in it: they are built again each time they are shown.
    if (panel) for (const block of category.querySelectorAll(':scope > block')) block.setAttribute('uncache', 'true');
  }
}
