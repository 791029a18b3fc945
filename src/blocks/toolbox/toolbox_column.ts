/** What the editor adds to the engine's column of categories: the buttons above and below it, and marks on its rows. */
import './toolbox_column.css';
import { get_intl } from '#app/i18n/intl.ts';
import { report_click } from '#app/reports/analytics.ts';
import { app_store } from '#app/store/app_store.ts';
import { show_dialog } from '#app/store/dialog_state.ts';
import { Plyk } from '#plyk';
import { is_disabled_category, type ToolboxScope } from './toolbox_xml.ts';

const get_column = () => Plyk.mainWorkspace?.get_toolbox();

type BlockSearch = { toggle_visibility(): void; refresh(): void };

let search: BlockSearch | undefined;

/** The search for blocks, once it is there; until then it has no button. */
export function set_toolbox_search(given: BlockSearch) {
  search = given;
}

/** Searches again for what is shown. */
export const refresh_search = () => search?.refresh();

const icon = (id: string) => `<svg class="icon" aria-hidden="true"><use href="${id}"/></svg>`;
const text = (id: string) => get_intl().formatMessage({ id });

function make_button(name: string, press: () => void) {
  const button = document.createElement('button');
  button.type = 'button';
  button.className = 'btn_content';
  button.setAttribute('aria-label', name);
  button.addEventListener('click', press);
  return button;
}

const is_prepared_by_teacher = () => app_store.get_state().switch_mode_dialog_states.current_mode === 'teacher';

/** Above the categories: the search, or for a teacher the choice of what the class sees. */
function make_top_button() {
  if (is_prepared_by_teacher()) {
    const name = text('manage_toolbox_blocks/toolbox_button');
    const button = make_button(name, () => app_store.dispatch(show_dialog({ dialog_type: 'manage_toolbox_blocks' })));
    button.textContent = name;
    return button;
  }
  if (!search) return undefined;
  const button = make_button(text('blockly/search_panel/input_placeholder'), () => {
    report_click('积木盒-搜索输入');
    search?.toggle_visibility();
  });
  button.innerHTML = icon('#iconicon-search');
  return button;
}

/** Below the categories: the extensions, where the editor offers them. */
function make_plus_button() {
  if (!app_store.get_state().common_state.ui_cfg?.block_lab) return undefined;
  const button = make_button(text('lab/block_lab'), () => app_store.dispatch(show_dialog({ dialog_type: 'lab' })));
  button.dataset.reportClick = '积木实验室-积木栏添加';
  button.innerHTML = icon('#iconicon_add');
  return button;
}

/** An arrow over the end of the list, while there is more behind it. */
function make_scroll_tip(direction: 'up' | 'down') {
  const tip = document.createElement('div');
  tip.className = `toolbox_scroll_tips ${direction}`;
  tip.innerHTML = icon('#iconicon_down1');
  tip.addEventListener('click', direction === 'up' ? scroll_toolbox_to_top : scroll_toolbox_to_bottom);
  return tip;
}

export const scroll_toolbox_to_top = () => get_column()?.tree.scrollTo({ top: 0, behavior: 'smooth' });

export function scroll_toolbox_to_bottom() {
  const tree = get_column()?.tree;
  tree?.scrollTo({ top: tree.scrollHeight, behavior: 'smooth' });
}

function update_scroll_tips() {
  const column = get_column();
  if (!column) return;
  const { scrollTop, scrollHeight, clientHeight } = column.tree;
  const show = (direction: string, on: boolean) =>
    column.element.querySelector(`.toolbox_scroll_tips.${direction}`)?.classList.toggle('shown', on);
  show('up', scrollTop > 0);
  // Scrolled sizes are rounded, the place scrolled to is not.
  show('down', Math.ceil(scrollTop) < scrollHeight - clientHeight);
}

const watched = new WeakSet<Element>();

/** The list is watched once; it tells when it scrolls, and when it has less room or more categories. */
function watch_scrolling(tree: HTMLElement) {
  if (watched.has(tree)) return;
  watched.add(tree);
  tree.addEventListener('scroll', update_scroll_tips, { passive: true });
  new ResizeObserver(update_scroll_tips).observe(tree);
}

/** Brings buttons and rows into the state that the mode and the scope ask for. */
export function dress_toolbox_column(scope: ToolboxScope) {
  const column = get_column();
  if (!column) return;
  const { element, tree, items } = column;
  for (const old of element.querySelectorAll('.toolbox_end')) old.remove();
  const make_end = (class_name: string, ...parts: (Element | undefined)[]) => {
    const end = document.createElement('div');
    end.className = `toolbox_end ${class_name}`;
    end.append(...parts.filter((part) => part !== undefined));
    return end;
  };
  const top = is_prepared_by_teacher() ? 'toolbox_manager_btn' : 'toolbox_search_btn';
  tree.before(make_end(top, make_top_button(), make_scroll_tip('up')));
  tree.after(make_end('toolbox_plus_btn', make_scroll_tip('down'), make_plus_button()));
  for (const item of items) {
    item.element.setAttribute('category-name', item.element.textContent ?? '');
    if (is_disabled_category(item.get_name(), scope)) item.element.setAttribute('disabled', 'true');
  }
  watch_scrolling(tree);
  // Before the next frame; at once, the page would be laid out for each of several changes.
  requestAnimationFrame(update_scroll_tips);
}

/** Marks a category while its menu is open. */
export function highlight_category_label(shown_name: string, on = true) {
  const row = get_column()?.tree.querySelector(`[category-name="${CSS.escape(shown_name)}"]`);
  row?.classList.toggle('highlighted', on);
}

const toggle_trashcan = (class_name: string) => (on: boolean) =>
  document.querySelector('.blockly-trashcan')?.classList.toggle(class_name, on);

/** The bin that covers the toolbox while blocks are dragged, and its lid. */
export const show_trashcan = toggle_trashcan('trashcan_show');
export const open_trashcan = toggle_trashcan('trashcan_open');

/** While a co-editor holds the scripts, blocks can be looked at and not taken. */
export function disable_flyouts(on: boolean) {
  get_column()?.flyout.element.classList.toggle('disabled_flyout', on);
}
