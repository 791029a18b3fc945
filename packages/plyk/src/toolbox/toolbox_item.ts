/** A category of the toolbox: its row in the column, and what its flyout shows. */
export class ToolboxItem {
  /** What the program asks its own callback by, for a category whose blocks are made when it opens. */
  readonly custom: string;
  /** The category's content as XML. It may be changed in place until it is shown. */
  readonly blocks: Element[];
  readonly element: HTMLDivElement;
  private readonly name: string;
  /** The program's own looks for the row. */
  private readonly looks: { closed: string[]; open: string[] };

  constructor(category: Element, choose: (item: ToolboxItem) => void) {
    const read = (attribute: string) => category.getAttribute(attribute) ?? '';
    const classes = (attribute: string) => read(attribute).split(' ').filter(Boolean);
    this.name = read('name');
    this.custom = read('custom');
    this.blocks = [...category.children];
    this.looks = { closed: classes('element_classname'), open: classes('element_classname_selected') };
    this.element = document.createElement('div');
    this.element.className = 'blocklyTreeRow';
    this.element.setAttribute('role', 'treeitem');
    this.element.setAttribute('name', this.name);
    this.element.tabIndex = 0;
    const icon = document.createElement('span');
    icon.className = 'blocklyTreeIcon';
    icon.innerHTML = read('icon_html');
    const label = document.createElement('span');
    label.className = 'blocklyTreeLabel';
    label.textContent = read('text') || this.name;
    this.element.append(...(icon.firstChild ? [icon] : []), label);
    this.element.addEventListener('click', () => choose(this));
    this.element.addEventListener('keydown', (event) => {
      if (event.key !== 'Enter' && event.key !== ' ') return;
      event.preventDefault();
      choose(this);
    });
    this.show_selected(false);
  }

  get_name() {
    return this.name;
  }

  show_selected(on: boolean) {
    const { classList } = this.element;
    this.element.setAttribute('aria-selected', String(on));
    classList.toggle('blocklyTreeSelected', on);
    classList.remove(...(on ? this.looks.closed : this.looks.open));
    classList.add(...(on ? this.looks.open : this.looks.closed));
  }
}
