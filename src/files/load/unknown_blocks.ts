import type { ProjectDocument } from '#document/project_document.ts';
import { type Block, type BlockDataJson, FieldLabelSerializable, Plyk } from '#plyk';

const GREY = '#9aa1ab';

/** The shape of a block as far as scripts show it. */
type Shape = {
  is_output: boolean;
  /** It has been seen inside or below another block. */
  is_inside: boolean;
  fields: Set<string>;
  inputs: Map<string, 'value' | 'statement'>;
};

function collect_shapes({ blocks, connections }: BlockDataJson, shapes: Map<string, Shape>) {
  for (const [id, { type, fields, shadows, is_output, parent_id }] of Object.entries(blocks)) {
    if (Plyk.Blocks[type]) continue;
    const shape = shapes.get(type) ?? { is_output: false, is_inside: false, fields: new Set(), inputs: new Map() };
    shapes.set(type, shape);
    shape.is_output ||= is_output === true;
    shape.is_inside ||= Boolean(parent_id);
    for (const name of Object.keys(fields)) shape.fields.add(name);
    for (const name of Object.keys(shadows ?? {})) shape.inputs.set(name, 'value');
    for (const connection of Object.values(connections[id] ?? {})) {
      if (connection.type === 'input') shape.inputs.set(connection.input_name, connection.input_type);
    }
  }
}

/** They say something to the block's own definition only. */
const mutations = new WeakMap<Block, Element>();

function define_block(type: string, { is_output, is_inside, fields, inputs }: Shape) {
  Plyk.Blocks[type] = {
    init() {
      this.set_colour(GREY);
      const line = this.append_dummy_input().append_field(type);
      for (const name of fields) line.append_field(new FieldLabelSerializable(), name);
      for (const [name, kind] of inputs) {
        if (kind === 'value') this.append_value_input(name);
        else this.append_statement_input(name);
      }
      this.set_output(is_output);
      this.set_previous_statement(is_inside && !is_output);
      this.set_next_statement(!is_output);
    },
    mutationToDom(this: Block) {
      return mutations.get(this) ?? null;
    },
    domToMutation(this: Block, mutation: Element) {
      mutations.set(this, mutation);
    },
  };
}

/**
 * Lets scripts be shown that use blocks of an editor or an extension that is not there: such blocks are grey and say
 * their type, and nothing of them is lost. Tells whether there are any.
 */
export function define_unknown_blocks({ scenes, actors }: ProjectDocument['theatre']): boolean {
  const shapes = new Map<string, Shape>();
  for (const { block_data_json } of [...Object.values(scenes), ...Object.values(actors)]) {
    collect_shapes(block_data_json, shapes);
  }
  for (const [type, shape] of shapes) define_block(type, shape);
  return shapes.size > 0;
}
