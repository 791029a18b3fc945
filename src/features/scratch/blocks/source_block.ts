import type { ConvertedVariable } from '../convert_variables.ts';
import type { BlockReference, Primitive, Sb3Block, Sb3Target } from '../sb3_project.ts';
import { look_up, typed_value } from '../scratch_values.ts';
import { block, condition, number, type Socket, socket, type Written } from './block_xml.ts';

/** What the scripts of all targets share. Converting adds to the names and switches. */
export type ProjectScope = {
  actor_ids: Map<string, string>;
  procedure_names: Map<string, string>;
  toolbox: Partial<Record<'camera' | 'advanced' | 'cloud_variable', boolean>>;
  /** How many blocks the project still takes. */
  room: { blocks: number };
};

/** What the scripts of one target can name. Its own variables come first. */
export type TargetScope = ProjectScope & {
  is_stage?: boolean;
  variables: ConvertedVariable[];
  style_ids: Map<string, string>;
  sound_ids: Map<string, string | undefined>;
  /** Loading will add the script that starts the timer to this target. */
  has_timer_script?: boolean;
  /** Called when blocks are left out. */
  on_full(): void;
};

export type Signature = {
  name: string;
  is_warp: boolean;
  parameters: { input: string; scratch_name: string; name: string }[];
};

/** The conversion of one target, as its blocks see it. */
export type Conversion = {
  blocks: Sb3Target['blocks'];
  scope: TargetScope;
  /** By `proccode`. */
  signatures: Map<string, Signature>;
  /** Of the script that is being converted, if that is a definition. */
  procedure?: Signature;
  stack(first: BlockReference | undefined): Written[];
  reporter(reference: BlockReference | undefined): Written | undefined;
  /** Makes a script of its own of blocks that have no place in the converted one. */
  set_aside(blocks: Written[]): void;
};

/** Gives nothing, before it has read an input, for a block that has no counterpart. */
export type Converter = (source: SourceBlock) => Written | undefined;
export type Converters = Record<string, Converter>;

const REPORTER_PRIMITIVES: Record<number, [opcode: string, field: string] | undefined> = {
  12: ['data_variable', 'VARIABLE'],
  13: ['data_listcontents', 'LIST'],
};

/** Variables and lists are reporters; every other primitive is a shadow. */
function expand_primitive([kind, text, id, x, y]: Primitive): Sb3Block {
  const [opcode, field] = REPORTER_PRIMITIVES[kind] ?? [];
  if (!opcode || !field) return { opcode: 'text', shadow: true, fields: { TEXT: [text] } };
  return { opcode, fields: { [field]: [text, id] }, topLevel: x !== undefined, x, y };
}

export function resolve(blocks: Sb3Target['blocks'], reference: BlockReference | undefined): Sb3Block | undefined {
  const entry = typeof reference === 'string' ? look_up(blocks, reference) : reference;
  return Array.isArray(entry) ? expand_primitive(entry) : (entry ?? undefined);
}

const TEXT_REPORTERS = ['text_join', 'text_select_changeable'];

/** Where Scratch needs a number it reads one from a text. Here "+" would join the text, and no list has such an item. */
const as_number = (reporter?: Written) =>
  reporter && TEXT_REPORTERS.includes(reporter.type)
    ? block('convert_type', { original_value: socket('text', { TEXT: '' }, reporter), type: 'number' })
    : reporter;

/** A Scratch block as a converter reads it. Reading an input converts what is in it. */
export class SourceBlock {
  readonly record: Sb3Block;
  readonly conversion: Conversion;

  constructor(record: Sb3Block, conversion: Conversion) {
    this.record = record;
    this.conversion = conversion;
  }

  get scope() {
    return this.conversion.scope;
  }

  private input(name: string) {
    return look_up(this.record.inputs ?? {}, name) ?? [];
  }

  field(name: string) {
    return String(this.record.fields?.[name]?.[0] ?? '');
  }

  shadow(name: string) {
    const [, top, covered] = this.input(name);
    const shadow = resolve(this.conversion.blocks, covered ?? top);
    return shadow?.shadow ? shadow : undefined;
  }

  /** What is typed or chosen in the shadow of an input, covered or not. */
  literal(name: string) {
    return String(Object.values(this.shadow(name)?.fields ?? {})[0]?.[0] ?? '');
  }

  /** What is typed in an input that no reporter covers. */
  typed(name: string) {
    return this.input(name)[0] === 1 ? this.literal(name) : undefined;
  }

  reporter(name: string) {
    return this.conversion.reporter(this.input(name)[1]);
  }

  /** For a menu that becomes a field, which no reporter can cover. */
  menu(name: string) {
    const reporter = this.reporter(name);
    if (reporter) this.conversion.set_aside([reporter]);
    return this.literal(name);
  }

  colour(name: string) {
    const chosen = this.menu(name);
    return /^#[\da-f]{6}$/i.test(chosen) ? chosen : '#000000';
  }

  /** The actor that a menu names, or what one of its other entries stands for. */
  actor(name: string, others: Record<string, string>) {
    const chosen = this.menu(name);
    return look_up(others, chosen) ?? this.scope.actor_ids.get(chosen) ?? chosen;
  }

  /** An input that takes a number. An empty one counts as 0. */
  number(name: string): Socket {
    const value = Number(this.literal(name));
    return Number.isFinite(value) ? number(value, as_number(this.reporter(name))) : this.value(name);
  }

  /** An input that takes a number or a text. */
  value(name: string): Socket {
    const value = typed_value(this.literal(name));
    const reporter = this.reporter(name);
    if (typeof value === 'number') return number(value, reporter);
    return number(0, reporter ?? block('text', { TEXT: String(value) }));
  }

  text(name: string) {
    return socket('text', { TEXT: this.literal(name) }, this.reporter(name));
  }

  condition(name: string) {
    return condition(this.reporter(name));
  }

  substack(name = 'SUBSTACK') {
    return this.conversion.stack(this.input(name)[1]);
  }

  /** The blocks below a hat, for one that holds them inside. */
  body() {
    return this.conversion.stack(this.record.next);
  }

  /** Blocks that were copied between sprites may know only the name. */
  variable(field: 'VARIABLE' | 'LIST') {
    const [name, id] = this.record.fields?.[field] ?? [];
    const fitting = this.scope.variables.filter(({ kind }) => (kind === 'list') === (field === 'LIST'));
    return (
      fitting.find(({ scratch_id }) => scratch_id === id) ?? fitting.find(({ scratch_name }) => scratch_name === name)
    );
  }
}
