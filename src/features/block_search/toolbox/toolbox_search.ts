/** The toolbox's hidden category "search": its flyout holds the search field and the blocks found. */
import { get_intl } from '#app/i18n/intl.ts';
import { set_flyout_block_defaults } from '#blocks/toolbox/flyout_defaults.ts';
import { flyout_button_xml } from '#blocks/toolbox/flyout_items.ts';
import { show_extension_category_of } from '#blocks/toolbox/show_extension_category.ts';
import {
  fill_docked_flyout,
  is_category_selected,
  refresh_category_if_open,
  select_category_by_kind,
} from '#blocks/toolbox/toolbox_builder.ts';
import { EndDragEvent, I, Plyk, StartDragEvent, type WorkspaceSvg } from '#plyk';
import { tell_failure } from '../tell_failure.ts';
import type { FoundBlock, ToolboxSearcher } from './toolbox_searcher.ts';

export const SEARCH_CATEGORY = 'search';
export const SEARCH_WIDGET = 'search_widget';
const SEARCH = 'SEARCH';

const text = (name: string) => get_intl().formatMessage({ id: `blockly/search_panel/${name}` });
const to_element = Plyk.xml.text_to_dom;

class ToolboxSearch {
  private searcher: Promise<ToolboxSearcher> | undefined;
  private keyword = '';
  /** Nothing until the first answer for a keyword is there. */
  private found: FoundBlock[] | undefined;
  private searches = 0;
  private tell_panel = () => {};
  /** The panel's field, once it is drawn. */
  input: HTMLInputElement | HTMLTextAreaElement | undefined;

  /** For the panel, of which there is one. */
  readonly subscribe = (listener: () => void) => {
    this.tell_panel = listener;
    return () => {};
  };

  /** What the panel says in place of blocks, as the end of the text's id. */
  readonly get_note = () => {
    if (!this.keyword || (this.found && this.found.length > 0)) return undefined;
    return this.found ? 'search_result_is_empty' : 'search_service_initing';
  };

  /** Each new workspace needs it. Its blocks may speak another language. */
  attach(workspace: WorkspaceSvg) {
    void this.searcher?.then((searcher) => searcher.dispose());
    this.searcher = undefined;
    this.found = undefined;
    this.show_state_on_button();
    workspace.register_toolbox_category_callback(SEARCH, () => this.get_flyout_contents());
    workspace.add_event_listener(I.BlockEventType.UI, ({ type }) => {
      if (type !== I.UIEventType.CATEGORY) return;
      this.show_state_on_button();
      if (is_category_selected(SEARCH_CATEGORY)) this.refresh();
      else void this.searcher?.then((searcher) => searcher.rest());
    });
    switch_on_what_is_taken(workspace);
  }

  /** Every toolbox gets the category. The open search follows a new toolbox: it may be for another entity. */
  add_category_to(toolbox: Element) {
    const category = toolbox.ownerDocument.createElement('category');
    category.setAttribute('name', SEARCH_CATEGORY);
    category.setAttribute('custom', SEARCH);
    toolbox.prepend(category);
    queueMicrotask(() => this.refresh());
  }

  toggle_visibility() {
    const take_keys = () => {
      this.input?.focus();
      this.input?.select();
    };
    select_category_by_kind(SEARCH, true, take_keys, fill_docked_flyout);
  }

  /** The keys go back to the button that opened it. */
  leave() {
    this.toggle_visibility();
    document.querySelector<HTMLElement>('.toolbox_search_btn button')?.focus();
  }

  search(keyword: string) {
    this.keyword = keyword;
    if (!keyword) this.found = undefined;
    this.tell_panel();
    void this.run(false);
  }

  /** Searches again, in the blocks as they are now. */
  refresh() {
    if (is_category_selected(SEARCH_CATEGORY)) void this.run(true);
  }

  private async run(reads_anew: boolean) {
    this.searches += 1;
    const { searches, keyword } = this;
    try {
      this.searcher ??= import('./toolbox_searcher.ts').then((module) => new module.ToolboxSearcher());
      const searcher = await this.searcher;
      if (reads_anew) searcher.update();
      const found = keyword ? await searcher.search(keyword) : undefined;
      if (searches !== this.searches || (keyword && !found)) return;
      this.found = found;
      this.tell_panel();
      refresh_category_if_open(SEARCH_CATEGORY);
    } catch (error) {
      this.searcher = undefined;
      tell_failure(error);
    }
  }

  private get_flyout_contents(): Element[] {
    const panel = to_element(`<label type="${SEARCH_WIDGET}" align="center"/>`);
    const blocks = (switched_off: boolean) =>
      this.found?.filter(({ is_switched_off }) => is_switched_off === switched_off).map(({ element }) => element) ?? [];
    const [shown, more] = [blocks(false), blocks(true)];
    for (const block of [...shown, ...more]) block.setAttribute('uncache', 'true');
    set_flyout_block_defaults(shown);
    const heading = flyout_button_xml({ text: text('more_ex_blocks'), classname: 'more_ex_block_tips_label' });
    const divider = [heading, '<sep gap="0"/>', '<label type="line"/>'].map(to_element);
    return [panel, ...shown, ...(more.length > 0 ? divider : []), ...more];
  }

  /** The button is made again with each toolbox; the element around the workspace stays. */
  private show_state_on_button() {
    const is_open = is_category_selected(SEARCH_CATEGORY);
    document.getElementById('workspace')?.classList.toggle('with-toolbox-search', is_open);
  }
}

/** A block of an extension that the project lacks brings the extension along. */
function switch_on_what_is_taken(workspace: WorkspaceSvg) {
  let is_from_flyout = false;
  workspace.add_change_listener((event) => {
    if (event instanceof StartDragEvent) is_from_flyout = event._is_from_flyout;
    if (!(event instanceof EndDragEvent) || !is_from_flyout) return;
    // By then a block that was put back or dropped outside is gone.
    setTimeout(() => {
      const block = workspace.get_block_by_id(event.block_id ?? '');
      if (block) show_extension_category_of(block.type);
    });
  });
}

export const toolbox_search = new ToolboxSearch();
