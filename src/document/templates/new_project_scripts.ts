/*
 * Builds the block scripts of the new project's scene and mascot as plain records. A script holds
 * `blocks`, a flat table by id, and `connections`, which says for each block what hangs on it and
 * by which link. The `parent_id` of a block repeats that link from the other side. A new block
 * therefore needs a record, a `parent_id` unless it starts the script, an entry in its parent's
 * connections and an entry of its own, which is empty for a leaf.
 */
import type { BlockDataJson, BlockRecord } from '#plyk';

/**
 * The id and value have to equal those of the number record it describes: "-2" stands both in the
 * shadow of `steps` and in the record's NUM. The value goes into the markup unescaped, so pass
 * plain number text.
 */
const number_shadow = (id: string, value: string) =>
  `<shadow type='math_number' id='${id}' visible='visible'><field constraints='-Infinity,Infinity,0,' name='NUM'>${value}</field></shadow>`;

/**
 * `parts` is spread last and replaces whole properties: a given `fields` is not merged with the
 * empty one. The default objects are made at each call, so no two records share them.
 */
const block = (type: string, id: string, parts: Partial<BlockRecord> = {}): BlockRecord => ({
  type,
  id,
  is_shadow: false,
  collapsed: null,
  disabled: null,
  deletable: true,
  movable: true,
  editable: true,
  visible: 'visible',
  location: [0, 0],
  shadows: {},
  fields: {},
  field_constraints: {},
  field_extra_attr: {},
  comment: null,
  mutation: '',
  is_output: null,
  parent_id: null,
  ...parts,
});

/**
 * The limits are text, so a missing one is the string 'null', whereas `mod` is a real null. The
 * scene's "-2" passes 'null' as its minimum, the waiting time "0.2" passes '0'.
 */
const number = (id: string, value: string, min: string, parts: Partial<BlockRecord> = {}) =>
  block('math_number', id, {
    is_shadow: true,
    deletable: false,
    fields: { NUM: value },
    field_constraints: { NUM: { min, max: 'null', precision: '0', mod: null } },
    ...parts,
  });

/**
 * Keys come from the records, so a key and its record's id cannot differ. Of two records with the
 * same id the later one would win.
 */
const by_id = (...blocks: BlockRecord[]) => Object.fromEntries(blocks.map((record) => [record.id, record]));

/** The stage rolls past: two steps back, for ever. */
export const scene_script = (): BlockDataJson => ({
  blocks: by_id(
    number('2PhDGtFYwpJ8KCMhUzWC', '-2', 'null', { parent_id: '5cfmmqKPlArcr0Glixc6' }),
    block('self_go_forward', '5cfmmqKPlArcr0Glixc6', {
      shadows: { steps: number_shadow('2PhDGtFYwpJ8KCMhUzWC', '-2') },
      parent_id: '7BwQo7AgC972R2huRkk9',
    }),
    block('repeat_forever', '7BwQo7AgC972R2huRkk9', { parent_id: 'JYze0SFUKJjhSRih6aP2' }),
    block('start_on_click', 'JYze0SFUKJjhSRih6aP2', { location: [-178, 130] }),
  ),
  connections: {
    JYze0SFUKJjhSRih6aP2: { '7BwQo7AgC972R2huRkk9': { type: 'next' } },
    '7BwQo7AgC972R2huRkk9': {
      '5cfmmqKPlArcr0Glixc6': { type: 'input', input_type: 'statement', input_name: 'DO' },
    },
    '5cfmmqKPlArcr0Glixc6': {
      '2PhDGtFYwpJ8KCMhUzWC': { type: 'input', input_type: 'value', input_name: 'steps' },
    },
    '2PhDGtFYwpJ8KCMhUzWC': {},
  },
  comments: {},
});

/** The mascot jumps: the next costume every fifth of a second, for ever. */
export const actor_script = (): BlockDataJson => ({
  blocks: by_id(
    block('start_on_click', 'bDzm26OLitVn7CGUHZw7', { location: [0, 90], is_output: false }),
    block('self_prev_next_style', 'Zuq0nFAYw1H8CqDR2QCB', {
      fields: { prev_or_next: 'next' },
      is_output: false,
      parent_id: 'kJJEN5ZDDCwl75CiTK0v',
    }),
    number('lorR4bUDaQIpVoGk6O8c', '0.2', '0', { is_output: true, parent_id: '1A7LUWie502hO2zsV0BG' }),
    block('wait', '1A7LUWie502hO2zsV0BG', {
      shadows: { time: number_shadow('lorR4bUDaQIpVoGk6O8c', '0.2') },
      is_output: false,
      parent_id: 'Zuq0nFAYw1H8CqDR2QCB',
    }),
    block('repeat_forever', 'kJJEN5ZDDCwl75CiTK0v', {
      shadows: { DO: '' },
      is_output: false,
      parent_id: 'bDzm26OLitVn7CGUHZw7',
    }),
  ),
  connections: {
    bDzm26OLitVn7CGUHZw7: { kJJEN5ZDDCwl75CiTK0v: { type: 'next' } },
    kJJEN5ZDDCwl75CiTK0v: {
      Zuq0nFAYw1H8CqDR2QCB: { type: 'input', input_type: 'statement', input_name: 'DO' },
    },
    Zuq0nFAYw1H8CqDR2QCB: { '1A7LUWie502hO2zsV0BG': { type: 'next' } },
    '1A7LUWie502hO2zsV0BG': {
      lorR4bUDaQIpVoGk6O8c: { type: 'input', input_type: 'value', input_name: 'time' },
    },
    lorR4bUDaQIpVoGk6O8c: {},
  },
  comments: {},
});
