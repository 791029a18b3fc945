import { open_document } from '#document/open_document.ts';
import type { ActorRecord, ProjectDocument } from '#document/project_document.ts';
import { type Block, type BlockDataJson, type BlockRecord, FieldLabelSerializable, Plyk } from '#plyk';

const GREY = '#9aa1ab';

/** The shape of a block as far as scripts show it. */
type Shape = {
  is_output: boolean;
  /** It has been seen inside or below another block. */
  is_inside: boolean;
  fields: Set<string>;
  inputs: Map<string, 'value' | 'statement'>;
};

/** The shadows of a block, covered ones too, as scripts of their own. */
function read_shadows({ shadows }: BlockRecord): BlockDataJson[] {
  const has_unknown = (xml: string) =>
    [...xml.matchAll(/<(?:shadow|block)\b[^<>]*?\stype="([^"]*)"/g)].some(([, type = '']) => !Plyk.Blocks[type]);
  return Object.values(shadows)
    .filter(has_unknown)
    .flatMap((xml) => {
      try {
        return [Plyk.json.block_dom_to_json(Plyk.xml.text_to_dom(xml))];
      } catch {
        return []; // malformed: told when its script is shown
      }
    });
}

function collect_shapes({ blocks, connections }: BlockDataJson, shapes: Map<string, Shape>) {
  for (const [id, record] of Object.entries(blocks)) {
    for (const shadow of read_shadows(record)) collect_shapes(shadow, shapes);
    const { type, fields, shadows, is_output, is_shadow, parent_id } = record;
    if (Plyk.Blocks[type]) continue;
    const shape = shapes.get(type) ?? { is_output: false, is_inside: false, fields: new Set(), inputs: new Map() };
    shapes.set(type, shape);
    shape.is_output ||= is_output === true || is_shadow;
    shape.is_inside ||= Boolean(parent_id);
    for (const name of Object.keys(fields)) shape.fields.add(name);
    for (const name of Object.keys(shadows)) if (!shape.inputs.has(name)) shape.inputs.set(name, 'value');
    for (const connection of Object.values(connections[id] ?? {})) {
      if (connection.type === 'input') shape.inputs.set(connection.input_name, connection.input_type);
    }
  }
}

/** Shows a field's value, and hands back all else that was stored of it. */
class KeptField extends FieldLabelSerializable {
  private constraints: BlockRecord['field_constraints'][string] | undefined;
  private extra: Record<string, unknown> = {};

  override get_constraints() {
    return this.constraints;
  }

  override set_constraints(constraints: BlockRecord['field_constraints'][string]) {
    this.constraints = constraints;
  }

  override get_extra_attributes() {
    return Object.keys(this.extra).length > 0 ? this.extra : undefined;
  }

  override set_extra_attributes(extra: Record<string, unknown>) {
    this.extra = extra;
  }
}

/** The definitions made for the open project, by type. */
const placeholders = new Map<string, unknown>();

/** They fit the blocks of one project only. A real definition that has come since stays. */
function forget_unknown_blocks() {
  for (const [type, definition] of placeholders) if (Plyk.Blocks[type] === definition) delete Plyk.Blocks[type];
  placeholders.clear();
}

/** They say something to the block's own definition only. */
const mutations = new WeakMap<Block, Element>();

function define_block(type: string, { is_output, is_inside, fields, inputs }: Shape) {
  Plyk.Blocks[type] = {
    init() {
      this.set_colour(GREY);
      const line = this.append_dummy_input().append_field(type);
      for (const name of fields) line.append_field(new KeptField(), name);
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
  placeholders.set(type, Plyk.Blocks[type]);
}

/**
 * Lets scripts be shown that use blocks of an editor or an extension that is not there: such blocks are grey and say
 * their type, and nothing of them is lost. Tells whether there are any.
 */
export function define_unknown_blocks({ scenes, actors }: ProjectDocument['theatre']): boolean {
  forget_unknown_blocks();
  const shapes = new Map<string, Shape>();
  for (const { block_data_json } of [...Object.values(scenes), ...Object.values(actors)]) {
    collect_shapes(block_data_json, shapes);
  }
  for (const [type, shape] of shapes) define_block(type, shape);
  return shapes.size > 0;
}

/** As `define_unknown_blocks`, once actors have joined the project. Tells whether these have any. */
export function define_unknown_blocks_of(added: ActorRecord[], theatre: ProjectDocument['theatre']): boolean {
  define_unknown_blocks(theatre);
  return added.some(({ block_data_json }) =>
    Object.values(block_data_json.blocks).some(({ type }) => placeholders.has(type)),
  );
}

/** For an actor that a co-editor has added. Hardly any has such blocks, so the others' scripts are read only then. */
export function define_unknown_blocks_of_actor(actor_id: string) {
  const { theatre } = open_document();
  const scripts = theatre.actors[actor_id]?.block_data_json;
  const shapes = new Map<string, Shape>();
  if (scripts) collect_shapes(scripts, shapes);
  if (shapes.size > 0) define_unknown_blocks(theatre);
}
