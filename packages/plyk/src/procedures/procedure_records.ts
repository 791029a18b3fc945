/** What stored scripts say of procedures. */
import type { BlockDataJson, BlockRecord } from '../stored/block_data.ts';
import { stands_for } from './function_notes.ts';
import {
  CALL_TYPES,
  MOST_PARAMETERS,
  PARAMETER_INPUT,
  PROCEDURE_BLOCK_FIELD_NAMES,
  PROCEDURE_BLOCK_TYPES,
  RETURN_TYPE,
} from './procedure_names.ts';

const { PROCEDURE_NAME } = PROCEDURE_BLOCK_FIELD_NAMES;

export type Procedure = {
  name: string;
  /** Id of the definition block. */
  def_id: string;
  disabled: boolean;
  /** How many blocks inside give a result back. */
  return_count: number;
  param_names: string[];
  /** Ids of deleted functions whose calls it has taken over. */
  stands_for: string[];
};

export const is_definition = ({ type }: BlockRecord) => type === PROCEDURE_BLOCK_TYPES.DEF;
export const is_call = ({ type }: BlockRecord) => CALL_TYPES.includes(type);

/** The procedure that a definition makes or a call calls. */
export const name_of = (record: BlockRecord) => record.fields[PROCEDURE_NAME] ?? '';

export function describe_definition(record: BlockRecord, data: BlockDataJson): Procedure {
  return {
    name: name_of(record),
    def_id: record.id,
    disabled: record.disabled === true,
    return_count: count_returns(record.id, data),
    param_names: param_names_of(record.id, data),
    stands_for: stands_for(record),
  };
}

/** Calls run only while their definition exists, and give a result only where it gives one. */
export const is_call_off = ({ type }: Pick<BlockRecord, 'type'>, procedure: Procedure | undefined) =>
  !procedure || procedure.disabled || (type === PROCEDURE_BLOCK_TYPES.CALL_RETURN && procedure.return_count === 0);

/** Functions, and the ids of their definitions and of all calls. */
type Found = { procedures: Procedure[]; ids: string[] };

const known = new WeakMap<BlockDataJson, Found>();

/** Stored scripts never change, they are replaced: of thousands of blocks, these few are looked for once. */
export function find_procedures(data: BlockDataJson): Found {
  const earlier = known.get(data);
  if (earlier) return earlier;
  const blocks = Object.values(data.blocks).filter((record) => is_definition(record) || is_call(record));
  const procedures = blocks.filter(is_definition).map((record) => describe_definition(record, data));
  const found = { procedures, ids: blocks.map(({ id }) => id) };
  known.set(data, found);
  return found;
}

function param_names_of(definition: string, { blocks, connections }: BlockDataJson): string[] {
  return Object.entries(connections[definition] ?? {})
    .flatMap(([id, connection]) =>
      connection.type === 'input' && connection.input_name.startsWith(PARAMETER_INPUT)
        ? [{ index: Number(connection.input_name.slice(PARAMETER_INPUT.length)), id }]
        : [],
    )
    .sort((a, b) => a.index - b.index)
    .slice(0, MOST_PARAMETERS)
    .map(({ id }) => blocks[id]?.fields.param_name ?? '');
}

function count_returns(definition: string, { blocks, connections }: BlockDataJson): number {
  const inside = new Set([definition]);
  // The set grows while it is walked.
  for (const id of inside) {
    for (const child of Object.keys(connections[id] ?? {})) inside.add(child);
  }
  return [...inside].filter((id) => blocks[id]?.type === RETURN_TYPE).length;
}

/** The name, or the next one that is new: after "jump" comes "jump2", and then "jump3". */
export function get_free_name(name: string, taken: { has(name: string): boolean }): string {
  const [, stem = '', last = ''] = /^(.*?)(\d{0,9})$/s.exec(name) ?? [];
  let free = name;
  for (let number = Number(last || 1) + 1; taken.has(free); number += 1) free = `${stem}${number}`;
  return free;
}

/** A call repeats its name in its mutation. */
export const with_name = (record: BlockRecord, name: string): BlockRecord =>
  name_of(record) === name ? record : { ...record, fields: { ...record.fields, [PROCEDURE_NAME]: name } };
