/** Stored blocks whose value inputs have names: those of a function's parameters, or of an AI model's features. */
import type { BlockDataJson, BlockRecord } from './block_data.ts';
import type { BlockEntries } from './build.ts';
import { type BlockEntry, entry_in, new_record } from './record.ts';
import { escape_text } from './xml_text.ts';

/** In workspace units: a reporter and the space below it. */
const ROW = 48;

/** Stored blocks with those that have changed, by id. */
export class ChangedBlocks {
  readonly entries: BlockEntries = new Map();
  private readonly scripts: BlockDataJson;
  /** Of all that lies on the workspace, where the first begins. */
  private first: [x: number, y: number] | undefined;

  constructor(scripts: BlockDataJson) {
    this.scripts = scripts;
  }

  get(id = ''): BlockEntry | undefined {
    if (this.entries.has(id)) return this.entries.get(id);
    return Object.hasOwn(this.scripts.blocks, id) ? entry_in(this.scripts, id) : undefined;
  }

  change(id: string, values: Partial<BlockRecord>, children = this.get(id)?.children ?? {}) {
    this.entries.set(id, { record: { ...this.get(id)?.record, ...values } as BlockRecord, children });
  }

  remove(id: string) {
    this.entries.set(id, undefined);
  }

  /** Sets a block free whose place is gone: it lies above all scripts and notes, where it covers none. */
  set_free(id: string) {
    const { blocks, comments } = this.scripts;
    this.first ??= [...Object.values(blocks).filter(({ parent_id }) => !parent_id), ...Object.values(comments ?? {})]
      .map(({ location }) => location)
      .sort((a, b) => a[1] - b[1] || a[0] - b[0])[0];
    const [x, y] = this.first ?? [0, 0];
    this.first = [x, y - ROW];
    this.change(id, { parent_id: null, location: this.first });
  }
}

/** What an input holds: `#` and the id of a block, after its number if it is one. Without an id, a new number is meant. */
type Content = string;

const parts_of = (content: Content) => {
  const [number = '', ...id] = content.split('#');
  return { number, id: id.join('#') };
};
export const number_in = (content = '') => parts_of(content).number || '0';

/** The same for all editors that make it at once. */
const new_number_id = (parent_id: string, name: string) => `${parent_id}_${name}`;

type Inputs = {
  /** Comes before the index of each. */
  prefix: string;
  before: string[];
  now: string[];
};

/** The indexes of the inputs that hold something. */
export const filled_inputs = (blocks: ChangedBlocks, id: string, prefix: string) =>
  Object.values(blocks.get(id)?.children ?? {}).flatMap((link) =>
    link.type === 'input' && link.input_name.startsWith(prefix) ? Number(link.input_name.slice(prefix.length)) : [],
  );

/** Whether they are those of so many inputs, each once. */
export const are_all = (indexes: number[], count: number) =>
  indexes.length === count && new Set(indexes).size === count && indexes.every((index) => index < count);

/** What is in the named inputs of a block. */
export function read_inputs(blocks: ChangedBlocks, id: string, { prefix, before, now }: Inputs) {
  const { record, children } = blocks.get(id) as BlockEntry;
  const found = new Map<string, { child: string; content: Content; index: number; shadow?: string }>();
  for (const [child, link] of Object.entries(children)) {
    const held = blocks.get(child)?.record;
    if (!held || link.type !== 'input' || !link.input_name.startsWith(prefix)) continue;
    const index = Number(link.input_name.slice(prefix.length));
    // Half an edit may have arrived: the input is there before its name.
    const name = before[index] ?? now[index] ?? '';
    const number = held.is_shadow ? held.fields.NUM || '0' : '';
    const content = number && child === new_number_id(id, name) ? number : `${number}#${child}`;
    found.set(found.has(name) ? `${name} ${index}` : name, {
      child,
      content,
      index,
      shadow: record.shadows[link.input_name],
    });
  }
  return found;
}

/**
 * Gives a block inputs of other names. What is in one stays with its name. `fill` says what a new one is to hold, and
 * `empty` hears of what is left: blocks are set free.
 */
export function name_inputs(
  blocks: ChangedBlocks,
  id: string,
  inputs: Inputs,
  fill: (name: string, index: number) => Content = () => '0',
  empty: (name: string, content: Content, index: number) => void = () => {},
) {
  const { prefix, now } = inputs;
  const { record, children } = blocks.get(id) as BlockEntry;
  const found = read_inputs(blocks, id, inputs);
  const is_other = ([name]: [string, unknown]) => !name.startsWith(prefix);
  const shadows = Object.fromEntries(Object.entries(record.shadows ?? {}).filter(is_other));
  const links = Object.fromEntries(
    Object.entries(children).filter(([, link]) => link.type !== 'input' || is_other([link.input_name, link])),
  );
  for (const [index, name] of now.entries()) {
    const { child, shadow } = found.get(name) ?? put(blocks, id, name, index, fill(name, index));
    found.delete(name);
    links[child] = { type: 'input', input_type: 'value', input_name: `${prefix}${index}` };
    if (shadow) shadows[`${prefix}${index}`] = shadow;
  }
  for (const [name, { child, content, index }] of found) {
    empty(name, content, index);
    if (parts_of(content).number) blocks.remove(child);
    else blocks.set_free(child);
  }
  blocks.change(id, { shadows }, links);
}

/** Puts back a block that still lies free, or else makes a number: as the page would, so that nobody takes it for an edit. */
function put(blocks: ChangedBlocks, parent_id: string, name: string, index: number, content: Content) {
  const { number, id: kept_id } = parts_of(content);
  const NUM = number || '0';
  let id = (number && kept_id) || new_number_id(parent_id, name);
  // Damaged files give thousands of inputs the same name.
  if (blocks.get(id)) id += `_${index}`;
  while (blocks.get(id)) id += '_';
  const field = `<field constraints='-Infinity,Infinity,0,' name='NUM'>${escape_text(NUM)}</field>`;
  const shadow = `<shadow type='math_number' id='${escape_text(id)}' visible='visible'>${field}</shadow>`;
  const returning = number ? undefined : blocks.get(kept_id)?.record;
  if (returning?.parent_id === null) {
    blocks.change(returning.id, { parent_id, location: [0, 0] });
    return { child: returning.id, shadow };
  }
  blocks.change(id, {
    ...new_record('math_number', id, parent_id),
    is_shadow: true,
    deletable: false,
    fields: { NUM },
    field_constraints: { NUM: { min: 'null', max: 'null', precision: '0', mod: null } },
    is_output: true,
  });
  return { child: id, shadow };
}
