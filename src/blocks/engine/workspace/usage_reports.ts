/** What children do with the blocks, for the makers. */
import { report_click } from '#app/reports/analytics.ts';
import { toolbox_category_info } from '#blocks/toolbox/category_tables.ts';
import { ContextMenuOptionEvent, I, type WorkspaceSvg } from '#plyk';

const sources = { block: '积木', workspace: '积木区' };

const options: Record<string, string> = {
  copy_and_paste: '复制并粘贴',
  copy: '复制',
  paste: '粘贴',
  undo: '撤销',
  redo: '重做',
  collapse_all: '折叠所有积木块',
  expand_all: '展开所有积木块',
  copy_all: '复制所有积木块',
  delete_all: '删除所有积木块',
  clean_up: '整理积木',
  add_comment: '添加注释',
  remove_comment: '删除注释',
  collapse: '折叠积木块',
  expand: '展开积木块',
  delete: '删除积木块',
  block_to_image: '生成积木图片',
  jump_to_procedure_definaiton: '函数定位',
};

const shortcuts: Record<string, string> = { c: '复制', v: '粘贴', x: '剪切', z: '撤销' };

export function report_category(name: string) {
  const category = toolbox_category_info(name);
  if (category) report_click(`积木盒-${category}`);
}

/** Each new workspace needs it. */
export function report_menu_choices(workspace: WorkspaceSvg) {
  workspace.add_event_listener(I.BlockEventType.CONTEXT_MENU_OPTION, (event) => {
    if (!(event instanceof ContextMenuOptionEvent)) return;
    const option = options[event._option_name];
    if (option) report_click(`${sources[event._source]}-${option}`);
  });
}

/** For as long as the page lives. `then` follows those that the blocks have taken: others are for a text. */
export function report_shortcuts(then: () => void) {
  window.addEventListener('keydown', ({ key, ctrlKey, metaKey, defaultPrevented }) => {
    const shortcut = shortcuts[key.toLowerCase()];
    if (!shortcut || !(ctrlKey || metaKey)) return;
    report_click(`快捷键-${shortcut}`);
    if (defaultPrevented) then();
  });
}
