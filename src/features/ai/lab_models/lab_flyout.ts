/** The AI lab's category: for each model its name, two buttons and four blocks. */
import './lab_flyout.css';
import { get_intl } from '#app/i18n/intl.ts';
import { report_click } from '#app/reports/analytics.ts';
import { create_svg_element } from '#blocks/definitions/building/option_icons.ts';
import { flyout_button_xml } from '#blocks/toolbox/flyout_items.ts';
import { Plyk, type WorkspaceSvg } from '#plyk';
import { lab_text } from '../ai_text.ts';
import { LAB_BLOCK_TYPES, mutation_xml } from '../blocks/lab_blocks.ts';
import { names_of } from './model_blocks.ts';
import { ask_to_remove_model, open_model } from './model_commands.ts';
import { get_ai_models, type LabModel } from './model_registry.ts';

const BUTTON_SIZE = 28;
const ICON_SIZE = 16;

const buttons = [
  {
    key: 'edit_ai_lab_model',
    icon: '#iconicon_bianji',
    title: () => lab_text('edit_data'),
    report: 'AI2-编辑模型',
    press: open_model,
  },
  {
    key: 'remove_ai_lab_model',
    icon: '#iconicon_close',
    title: () => get_intl().formatMessage({ id: 'ai_lab/delete' }),
    report: 'AI2-删除模型',
    press: ask_to_remove_model,
  },
];

function model_xml(model: LabModel) {
  const names = names_of(model);
  const heading = { text: names.model_name, classname: 'ai_lab_model_name', height: BUTTON_SIZE, vertical_padding: 0 };
  return [
    flyout_button_xml({ ...heading, layout: { inline: true } }),
    ...buttons.map(({ key, title }, index) =>
      flyout_button_xml({
        callback_key: key,
        callback_param: model.id,
        title: title(),
        classname: 'ai_lab_model_button',
        vertical_padding: 0,
        layout: { type: key, align: 'right', inline: index < buttons.length - 1 },
      }),
    ),
    ...LAB_BLOCK_TYPES.map((type) => `<block type="${type}">${mutation_xml(type, names)}</block>`),
  ].join('');
}

/** The category's panel, then the models, the newest first. */
function flyout_contents() {
  const models = get_ai_models().reverse().map(model_xml).join('');
  return [...Plyk.xml.text_to_dom(`<xml><label type="ai_lab_widget" align="center"/>${models}</xml>`).children];
}

/** Each new workspace has a flyout of its own. */
export function register_lab_flyout(workspace: WorkspaceSvg) {
  workspace.register_toolbox_category_callback('AILAB', flyout_contents);
  // The flyout is drawn smaller than the page; the buttons keep their size.
  const scale = 1 / (workspace.get_toolbox()?.flyout.get_scale() ?? 1);
  const inset = (BUTTON_SIZE - ICON_SIZE) / 2;
  for (const { key, icon, report, press } of buttons) {
    workspace.register_button_callback(key, ({ relation }) => {
      report_click(report);
      void press(relation ?? '');
    });
    workspace.register_flyout_button(key, () => ({
      svg_group: create_svg_element(
        'g',
        { transform: `scale(${scale})` },
        create_svg_element('rect', { width: BUTTON_SIZE, height: BUTTON_SIZE, rx: 6 }),
        create_svg_element('use', { href: icon, x: inset, y: inset, width: ICON_SIZE, height: ICON_SIZE }),
      ),
      update_callback: (size) => Object.assign(size, { width: BUTTON_SIZE * scale, height: BUTTON_SIZE * scale }),
    }));
  }
}
