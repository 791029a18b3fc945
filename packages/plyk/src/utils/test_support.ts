/** A page's XML tools for tests in Node, and a few blocks to play with. */
import { Window } from 'happy-dom';
import { events } from '../change/event_service.ts';
import { ChangeEvent } from '../change/events.ts';
import { init_basic_blocks } from '../definitions/basic_blocks.ts';
import { init_extensions } from '../definitions/basic_extensions.ts';
import { FieldDropdown } from '../fields/field_dropdown.ts';
import type { Block } from '../model/block.ts';
import type { Workspace } from '../model/workspace.ts';
import { Plyk } from '../plyk.ts';
import type { BlockDataJson } from '../stored/block_data.ts';
import { json } from '../stored/json.ts';
import { entry_of } from '../stored/record.ts';
import { xml } from '../stored/xml.ts';
import { gen_uid } from './uid.ts';

const window = new Window();
Object.assign(globalThis, { DOMParser: window.DOMParser, XMLSerializer: window.XMLSerializer });

const statement = { previousStatement: true, nextStatement: true, inputsInline: true };
const number_input = (name: string) => ({ type: 'input_value', name, check: 'Number' });

export function define_test_blocks() {
  init_extensions(Plyk);
  init_basic_blocks(Plyk);
  Plyk.define_blocks_with_json_array([
    { type: 'start_on_click', message0: 'when clicked', nextStatement: true },
    {
      type: 'repeat_forever',
      message0: 'repeat %1',
      args0: [{ type: 'input_statement', name: 'DO' }],
      previousStatement: true,
    },
    { type: 'self_go_forward', message0: 'move %1 steps', args0: [number_input('steps')], ...statement },
    { type: 'wait', message0: 'wait %1 secs', args0: [number_input('time')], ...statement },
    {
      type: 'self_prev_next_style',
      message0: '%1 costume',
      args0: [
        {
          type: 'field_dropdown',
          name: 'prev_or_next',
          options: [
            ['previous', 'prev'],
            ['next', 'next'],
          ],
        },
      ],
      ...statement,
    },
    {
      type: 'math_arithmetic',
      message0: '%1 + %2',
      args0: [number_input('A'), number_input('B')],
      output: 'Number',
      inputsInline: true,
    },
    { type: 'text_join', output: 'String', mutator: 'text_join_mutator_velmora' },
  ]);
  Plyk.Blocks.lists_get_value = lists_get_value;
}

/** A block whose menu adds and removes an input, written as the editor's own definitions are. */
const lists_get_value = {
  init(this: Block) {
    const type = new FieldDropdown({
      menu_generator: [
        ['No.', 'first'],
        ['last item', 'last'],
      ],
      opt_onchange: (value) => {
        if (!events.is_undoing()) value === 'first' ? this.addMutation?.() : this.removeMutation?.();
      },
    });
    this.append_dummy_input().append_field(type, 'TYPE');
    this.append_value_input('INDEX').set_check('Number');
    this.set_output(true);
  },
  addMutation(this: Block, value = '1') {
    if (this.get_input('INDEX')) return;
    const { rendered } = this;
    this.rendered = false;
    const connection = this.append_value_input('INDEX').set_check('Number').connection;
    this.rendered = rendered;
    if (rendered && !this.cache_id.INDEX) this.cache_id.INDEX = gen_uid();
    if (this.cache_id.INDEX) {
      const shadow = xml.text_to_dom(`<shadow type="math_number"><field name="NUM">${value}</field></shadow>`);
      shadow.setAttribute('id', this.cache_id.INDEX);
      connection?.set_shadow_dom(shadow);
      connection?.respawn_shadow();
      events.fire(new ChangeEvent('mutation', { block: this, new_value: '1' }));
    }
  },
  removeMutation(this: Block) {
    const connection = this.get_input('INDEX')?.connection;
    if (connection) {
      const id = connection.get_shadow_dom()?.getAttribute('id');
      if (id) this.cache_id.INDEX = id;
      this.remove_input('INDEX');
      events.fire(new ChangeEvent('mutation', { block: this, old_value: '1' }));
    }
  },
};

/** The workspace's data written again from every live block, whatever was stored of it before. */
export function reread(workspace: Workspace): BlockDataJson {
  const data = json.workspace_to_json(workspace);
  for (const block of workspace.get_all_blocks()) {
    const { record, children } = entry_of(block);
    data.blocks[block.id] = record;
    data.connections[block.id] = children;
  }
  return data;
}
