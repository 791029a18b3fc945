/** What stands in the places of a call, one for each parameter of its function. */
import type { BlockConnection, BlockDataJson, BlockRecord } from '../stored/block_data.ts';
import type { BlockEntries } from '../stored/build.ts';
import { type BlockEntry, entry_in } from '../stored/record.ts';
import { escape_text } from '../stored/xml_text.ts';
import { type CallNote, write_call } from './function_notes.ts';
import { PROCEDURE_BLOCK_INPUT_NAMES } from './procedure_names.ts';

const { ARG_PREFIX } = PROCEDURE_BLOCK_INPUT_NAMES;

/** Stored blocks with those that have changed, by id. */
export class ChangedBlocks {
  readonly entries: BlockEntries = new Map();
  private readonly scripts: BlockDataJson;

  constructor(scripts: BlockDataJson) {
    this.scripts = scripts;
  }

  get(id: string): BlockEntry | undefined {
    return this.entries.has(id)
      ? this.entries.get(id)
      : Object.hasOwn(this.scripts.blocks, id)
        ? entry_in(this.scripts, id)
        : undefined;
  }

  set(id: string, entry: BlockEntry | undefined) {
    this.entries.set(id, entry);
  }

  hang(id: string, parent_id: string | null, location: BlockRecord['location']) {
    const { record, children } = this.get(id) as BlockEntry;
    this.set(id, { record: { ...record, parent_id, location }, children });
  }
}

/** In workspace units: a reporter and the space below it. */
const ROW = 48;

/** Where a block lies that has lost its place: above the script, where it covers nothing of it. */
function place_above(blocks: ChangedBlocks, id: string, row: number): BlockRecord['location'] {
  const seen = new Set<string>();
  let top = blocks.get(id)?.record;
  for (let next = top; next && !seen.has(next.id); next = blocks.get(next.parent_id ?? '')?.record) {
    seen.add(next.id);
    top = next;
  }
  const [x, y] = top?.location ?? [0, 0];
  return [x, y - ROW * row];
}

type Place = { index: number; value: string; shadow?: string; child?: string };

/** The places of a call by the names of its parameters, and what else hangs on it. */
function take_places({ record, children }: BlockEntry, note: CallNote, param_names: string[]) {
  const others: BlockEntry['children'] = {};
  const shadows = { ...record.shadows };
  const in_places = new Map<number, string>();
  for (const [child, link] of Object.entries(children)) {
    const is_argument = link.type === 'input' && link.input_name.startsWith(ARG_PREFIX);
    if (is_argument) in_places.set(Number(link.input_name.slice(ARG_PREFIX.length)), child);
    else others[child] = link;
  }
  const places = new Map<string, Place>();
  for (const index of new Set([...note.parameters.keys(), ...in_places.keys()])) {
    // Half an edit may have arrived: then the place is there before its name.
    const name = note.parameters[index]?.name ?? param_names[index] ?? '';
    const input_name = `${ARG_PREFIX}${index}`;
    const { value = '0' } = note.parameters[index] ?? {};
    places.set(places.has(name) ? `${name} ${index}` : name, {
      index,
      value,
      shadow: shadows[input_name],
      child: in_places.get(index),
    });
    delete shadows[input_name];
  }
  return { places, shadows, children: others };
}

/** Gives a call, whose record and note are new, the places of these parameters. */
export function place_arguments(blocks: ChangedBlocks, call: BlockRecord, note: CallNote, param_names: string[]) {
  const { id } = call;
  const { places, shadows, children } = take_places(blocks.get(id) as BlockEntry, note, param_names);
  const spare = new Map(note.spare);
  const number_of = (name: string) => {
    const child = blocks.get(places.get(name)?.child ?? '')?.record;
    const number = child ? child.is_shadow && child.fields.NUM : spare.get(name);
    return number && !number.startsWith('#') ? number : '0';
  };
  const own_names = note.was?.param_names ?? [];
  const own_numbers = own_names.map(number_of);
  /** A function that has taken the call over gets the numbers from before in the order of its parameters. */
  const first_number = (name: string, index: number) =>
    (own_names[index] === name ? undefined : own_numbers[index]) ?? '0';

  /** Puts back what was there, or a number. */
  function fill(name: string, index: number): Place {
    const kept = spare.get(name) ?? first_number(name, index);
    spare.delete(name);
    const returning = blocks.get(kept.startsWith('#') ? kept.slice(1) : '')?.record;
    const number = kept.startsWith('#') ? '0' : kept;
    const shadow = `<shadow type="math_number"><field name="NUM">${escape_text(number)}</field></shadow>`;
    let child = returning?.parent_id === null ? returning.id : '';
    if (child) {
      blocks.hang(child, id, [0, 0]);
    } else {
      // The same one for all editors that do this at once.
      for (child = `${id}_${name}`; blocks.get(child); ) child += '_';
      blocks.set(child, { record: number_block(child, id, number), children: {} });
    }
    return { index, value: '0', shadow, child };
  }

  const parameters = param_names.map((name, index) => {
    const present = places.get(name);
    places.delete(name);
    const { value, shadow, child } = present?.child && blocks.get(present.child) ? present : fill(name, index);
    const input_name = `${ARG_PREFIX}${index}`;
    const link: BlockConnection = { type: 'input', input_type: 'value', input_name };
    if (child) children[child] = link;
    if (shadow) shadows[input_name] = shadow;
    return { name, value };
  });

  let row = 0;
  for (const [name, { index, child = '' }] of places) {
    const record = blocks.get(child)?.record;
    if (record?.is_shadow) {
      const { NUM = '0' } = record.fields;
      if (NUM !== first_number(name, index)) spare.set(name, NUM);
      blocks.set(child, undefined);
    } else if (record) {
      row += 1;
      spare.set(name, `#${child}`);
      blocks.hang(child, null, place_above(blocks, id, row));
    }
  }
  const mutation = write_call({ ...note, parameters, spare });
  blocks.set(id, { record: { ...call, shadows, mutation }, children });
}

const number_block = (id: string, parent_id: string, number: string): BlockRecord => ({
  type: 'math_number',
  id,
  is_shadow: true,
  collapsed: null,
  disabled: null,
  deletable: false,
  movable: true,
  editable: true,
  visible: 'visible',
  location: [0, 0],
  shadows: {},
  fields: { NUM: number },
  field_constraints: { NUM: { min: '-Infinity', max: 'Infinity', precision: '0', mod: '' } },
  field_extra_attr: {},
  comment: null,
  mutation: '',
  is_output: true,
  parent_id,
});
