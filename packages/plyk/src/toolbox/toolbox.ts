/** The column of categories. The chosen one shows its blocks in the flyout beside it. */

import { DragAreaChangeEvent, StartDragEvent } from '../change/events.ts';
import { BlockEventType, DragArea, UIEventType } from '../interfaces.ts';
import { widget_div } from '../page/widget_div.ts';
import type { WorkspaceSvg } from '../page/workspace_svg.ts';
import { text_to_dom } from '../stored/xml_text.ts';
import { VerticalFlyout } from './flyout.ts';
import { ToolboxItem } from './toolbox_item.ts';

export class Toolbox {
  readonly flyout: VerticalFlyout;
  /** The whole column, and in it the list that scrolls. */
  readonly element = document.createElement('div');
  readonly tree = document.createElement('div');
  items: ToolboxItem[] = [];
  /** The XML given last. */
  configuration: Element;
  private readonly workspace: WorkspaceSvg;
  private selected: ToolboxItem | null = null;
  private readonly resize_observer: ResizeObserver;

  constructor(workspace: WorkspaceSvg, configuration: Element | string) {
    this.workspace = workspace;
    this.element.className = 'blocklyToolboxDiv';
    this.tree.className = 'blocklyTreeRoot';
    this.tree.setAttribute('role', 'tree');
    this.tree.addEventListener('focusin', ({ target }) => this.keep_tab_stop(target));
    this.tree.addEventListener('keydown', (event) => this.move_focus(event));
    this.element.append(this.tree);
    workspace.injection_div.prepend(this.element);
    this.flyout = new VerticalFlyout(workspace);
    this.configuration = this.fill(configuration);
    workspace.add_event_listener(BlockEventType.DRAG_AREA_CHANGE, (event) => {
      const is_taken = event instanceof DragAreaChangeEvent && event.area === DragArea.DELETE_AREA && !event.is_in;
      if (is_taken) this.close_by_itself();
    });
    // Where the flyout covers the workspace, a block could not leave it.
    workspace.add_event_listener(BlockEventType.START_DRAG, (event) => {
      const is_taken = event instanceof StartDragEvent && event._is_from_flyout;
      if (is_taken && !this.flyout.has_room()) this.close_by_itself();
    });
    this.resize_observer = new ResizeObserver(() => {
      if (!this.flyout.dock()) return;
      if (this.flyout.is_auto_close) this.close_by_itself();
      else workspace.options.flyout.on_dock();
    });
    this.resize_observer.observe(workspace.injection_div);
  }

  get_selected() {
    return this.selected;
  }

  /** Opens a category; without one the flyout closes. */
  set_selected_item(item: ToolboxItem | null) {
    const before = this.selected;
    if (item !== before) {
      this.workspace.fire_ui(UIEventType.CATEGORY_WILL_CHANGE, before, item);
      before?.show_selected(false);
      item?.show_selected(true);
      this.selected = item;
      this.workspace.fire_ui(UIEventType.CATEGORY, before, item);
    }
    this.show_contents(item === before);
  }

  clear_selection() {
    this.set_selected_item(null);
  }

  /** Lays the open category out again: its callback is asked again, and panels in it are measured. */
  refresh_selection() {
    if (this.selected) this.show_contents(true);
  }

  /** Shows other categories. The open one stays open if it is still there. */
  update(configuration: Element | string) {
    const before = this.selected;
    this.configuration = this.fill(configuration);
    const same = before && this.items.find((item) => item.get_name() === before.get_name());
    if (!same) {
      this.clear_selection();
      return;
    }
    this.selected = same;
    same.show_selected(true);
    this.refresh_selection();
  }

  /** Whether a category is open that need not stay. */
  get closes_by_itself() {
    return this.selected !== null && this.flyout.is_auto_close;
  }

  /** Whoever goes to work in the workspace is done with the flyout. */
  close_by_itself() {
    this.flyout.workspace.set_hovered(null);
    if (!this.selected || !this.closes_by_itself) return;
    const row = this.selected.element;
    const has_focus = this.flyout.element.contains(document.activeElement);
    this.clear_selection();
    if (has_focus) row.focus({ preventScroll: true });
  }

  dispose() {
    this.resize_observer.disconnect();
    this.flyout.dispose();
  }

  private fill(configuration: Element | string) {
    const root = typeof configuration === 'string' ? text_to_dom(configuration) : configuration;
    const categories = [...root.children].filter((child) => child.tagName.toLowerCase() === 'category');
    const focused = this.items.find(({ element }) => element === document.activeElement)?.get_name();
    this.items = categories.map((category) => new ToolboxItem(category, (item) => this.choose(item)));
    this.tree.replaceChildren(...this.items.map(({ element }) => element));
    this.items.find((item) => item.get_name() === focused)?.element.focus({ preventScroll: true });
    return root;
  }

  /** Tab comes back to the row that was used last; from there it leaves the list. */
  private keep_tab_stop(row: EventTarget | null) {
    for (const { element } of this.items) element.tabIndex = element === row ? 0 : -1;
  }

  private move_focus(event: KeyboardEvent) {
    const rows = this.items.map(({ element }) => element).filter((row) => row.checkVisibility());
    const at = rows.indexOf(event.target as HTMLDivElement);
    const goals: Record<string, number> = { ArrowUp: at - 1, ArrowDown: at + 1, Home: 0, End: rows.length - 1 };
    const row = rows[goals[event.key] ?? -1];
    if (!row) return;
    event.preventDefault();
    row.focus();
  }

  private choose(item: ToolboxItem) {
    widget_div.hide();
    if (item !== this.selected) this.set_selected_item(item);
    else this.close_by_itself();
  }

  private show_contents(keep_scroll: boolean) {
    const { selected, workspace } = this;
    if (!selected) {
      this.flyout.hide();
      return;
    }
    const make_contents = workspace.flyout_parts.categories.get(selected.custom);
    this.flyout.show(make_contents ? make_contents() : selected.blocks, { keep_scroll });
  }
}
