import { increment_name_number, strip_name_chars } from '#document/naming/name_rules.ts';
import type { Sb3Block, Sb3Target } from '../sb3_project.ts';
import { block, element, holding } from './block_xml.ts';
import type { Converters, Signature, SourceBlock } from './source_block.ts';

/** Gives a name that is not taken, and takes it. With each name stands the last one that was made of it. */
function claim_name(wanted: string, taken: Map<string, string>) {
  let name = taken.get(wanted) ?? wanted;
  while (taken.has(name)) name = increment_name_number(name);
  taken.set(name, name).set(wanted, name);
  return name;
}

function parse_texts(json = '[]'): string[] {
  try {
    return [JSON.parse(json)].flat().map(String);
  } catch {
    return [];
  }
}

/** Nobody makes blocks with so many. To show more would hold up the page. */
const MOST_PARAMETERS = 500;

/** The own blocks of a target by `proccode`. Procedures belong to the whole project here, so each needs its own name. */
export function read_procedure_signatures(blocks: Sb3Target['blocks'], procedure_names: Map<string, string>) {
  const signatures = new Map<string, Signature>();
  for (const record of Object.values(blocks)) {
    if (Array.isArray(record) || record.opcode !== 'procedures_prototype') continue;
    const { proccode = '', argumentids, argumentnames, warp } = record.mutation ?? {};
    const inputs = parse_texts(argumentids);
    const names = parse_texts(argumentnames);
    if (names.length > MOST_PARAMETERS) continue;
    const parameter_names = new Map<string, string>();
    signatures.set(proccode, {
      name: claim_name(strip_name_chars(proccode.replace(/\s|%[sbn]/g, '')) || 'function', procedure_names),
      is_warp: String(warp) === 'true',
      parameters: names.map((scratch_name, index) => ({
        input: inputs[index] ?? '',
        scratch_name,
        name: claim_name(strip_name_chars(scratch_name) || 'parameter', parameter_names),
      })),
    });
  }
  return signatures;
}

const listed = (tag: string, { parameters }: Signature) =>
  parameters.map(({ name }) => element(tag, { name })).join('');

/** A small file could ask for millions of parameters, so each counts as a block. */
function take_signature({ conversion, scope }: SourceBlock, named?: Sb3Block): Signature | undefined {
  const signature = conversion.signatures.get(named?.mutation?.proccode ?? '');
  const count = signature?.parameters.length ?? 0;
  if (count > scope.room.blocks) return void scope.on_full();
  scope.room.blocks -= count;
  return signature;
}

function definition(source: SourceBlock) {
  const { conversion, scope } = source;
  const signature = take_signature(source, source.shadow('custom_block'));
  if (!signature) return undefined;
  conversion.procedure = signature;
  if (signature.is_warp) scope.toolbox.advanced = true;
  const labels = signature.parameters.map(
    ({ name }, index) =>
      [`PARAMS${index}`, holding(block('procedures_2_stable_parameter', { param_name: name }))] as const,
  );
  const STACK = signature.is_warp ? [block('warp', { DO: source.body() })] : source.body();
  const mutation = labels.length > 0 ? element('mutation', {}, listed('arg', signature)) : '';
  return block('procedures_2_defnoreturn', { NAME: signature.name, ...Object.fromEntries(labels), STACK }, mutation);
}

function call(source: SourceBlock) {
  const signature = take_signature(source, source.record);
  if (!signature) return undefined;
  // The input of a condition has no shadow, and counts as 0 when it is empty.
  const argument = (input: string) => (source.shadow(input) ? source.value(input) : source.number(input));
  const given = signature.parameters.map(({ input }, index) => [`ARG${index}`, argument(input)] as const);
  const mutation = element('mutation', { name: signature.name }, listed('procedures_2_parameter_shadow', signature));
  return block('procedures_2_callnoreturn', { NAME: signature.name, ...Object.fromEntries(given) }, mutation);
}

/** One outside its definition would keep the whole program from starting. */
function parameter(source: SourceBlock) {
  const found = source.conversion.procedure?.parameters.findLast(
    ({ scratch_name }) => scratch_name === source.field('VALUE'),
  );
  return found && block('procedures_2_parameter', { param_name: found.name });
}

export const procedure_converters: Converters = {
  procedures_definition: definition,
  procedures_call: call,
  argument_reporter_string_number: parameter,
  argument_reporter_boolean: parameter,
};
