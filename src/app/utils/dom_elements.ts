const elements = new Map<string, HTMLElement>();

/** Lets other parts of the editor find an element of the page by name. A later one takes the name over. */
export const register_dom_element = (name: string, element: HTMLElement) => void elements.set(name, element);

export const get_dom_element = (name: string) => elements.get(name);
