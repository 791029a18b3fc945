import { Plyk } from '#plyk';
import { child, element, field, number_shadow, value } from './block_elements.ts';

/** A socket has a number of its own now, for when nothing is plugged into it. */
function add_number(socket: Element | undefined) {
  if (socket && !child(socket, 'shadow')) socket.prepend(number_shadow());
}

/** A definition names its parameters in sockets of its own. */
function convert_definition(block: Element) {
  child(block, 'field', 'PARAMS')?.remove();
  const parameters = [...(child(block, 'mutation')?.children ?? [])];
  for (const [i, parameter] of parameters.entries()) {
    const attributes = { type: 'procedures_2_stable_parameter', id: Plyk.utils.gen_uid(), inline: 'true' };
    const label = element('block', attributes, field('param_name', parameter.getAttribute('name') ?? ''));
    block.append(value(`PARAMS${i}`, number_shadow(), label));
  }
}

function convert_call(block: Element) {
  const mutation = child(block, 'mutation');
  const names = [...(mutation?.children ?? [])].map((parameter) => parameter.getAttribute('name') ?? '');
  mutation?.replaceChildren(...names.map((name) => element('procedures_2_parameter_shadow', { name })));
  child(block, 'field', 'WITH')?.remove();
  for (const i of names.keys()) {
    child(block, 'field', `ARGNAME${i}`)?.remove();
    add_number(child(block, 'value', `ARG${i}`));
  }
}

function convert_return_value(block: Element) {
  add_number(child(block, 'value', 'VALUE'));
  block.prepend(element('mutation', { items: '1' }));
}

const conversions: Record<string, [new_type: string, convert?: (block: Element) => void] | undefined> = {
  procedures_defnoreturn: ['procedures_2_defnoreturn', convert_definition],
  procedures_callnoreturn: ['procedures_2_callnoreturn', convert_call],
  procedures_callreturn: ['procedures_2_callreturn', convert_call],
  procedures_parameter: ['procedures_2_parameter'],
  procedures_return_value: ['procedures_2_return_value', convert_return_value],
};

/** Calls said only in their mutation which function they mean. A program reads it from their field. */
export function name_called_functions(scripts: Element) {
  for (const call of scripts.querySelectorAll('[type=procedures_2_callnoreturn], [type=procedures_2_callreturn]')) {
    const name = child(call, 'mutation')?.getAttribute('name');
    if (name && !child(call, 'field', 'NAME')) call.append(field('NAME', name));
  }
}

/** Makes the first kind of function blocks the present one. */
export function convert_procedures(scripts: Element) {
  for (const block of [...scripts.querySelectorAll('block, shadow')]) {
    const [new_type, convert] = conversions[block.getAttribute('type') ?? ''] ?? [];
    if (!new_type) continue;
    block.setAttribute('type', new_type);
    convert?.(block);
  }
}
