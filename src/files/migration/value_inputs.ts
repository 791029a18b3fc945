import { Plyk } from '#plyk';
import { child, element, field, value } from './block_elements.ts';

/** A number or a text of its own becomes a block with a socket, in which it lies as a shadow. */
function wrap(block: Element, type: string) {
  const typed = child(block, 'field');
  if (!typed) throw new Error('Cannot find field in block');
  block.setAttribute('type', type === 'text' ? 'shadow_text' : 'shadow_number');
  block.append(value('VALUE', element('shadow', { type, id: Plyk.utils.gen_uid() }, typed)));
}

/** The message of a broadcast was any text; it becomes one of the project's messages. */
function convert_message(block: Element, messages: Set<string>) {
  const socket = child(block, 'value');
  if (!socket) {
    const shadow = element('shadow', { type: 'broadcast_input', id: Plyk.utils.gen_uid() }, field('MESSAGE', 'HI'));
    block.append(value('message', shadow));
    messages.add('HI');
    return;
  }
  const shadow = child(socket, 'shadow');
  const typed = shadow && child(shadow, 'field');
  if (!typed) {
    console.warn('A broadcast without a message of its own stays as it is', block.getAttribute('id'));
    return;
  }
  shadow.setAttribute('type', 'broadcast_input');
  typed.setAttribute('name', 'MESSAGE');
  messages.add(typed.textContent ?? '');
}

const new_names = { string: 'STRING', char_start_index: 'NUM0', char_end_index: 'NUM1' };

function convert_text_select(block: Element) {
  block.setAttribute('type', 'text_select_changeable');
  for (const [old_name, new_name] of Object.entries(new_names)) {
    child(block, 'value', old_name)?.setAttribute('name', new_name);
  }
  block.prepend(element('mutation', { items: '2' }));
}

/** Brings sockets and what lies in them into their present form. Notes the messages that it meets. */
export function upgrade_value_inputs(scripts: Element, messages: Set<string>) {
  for (const block of [...scripts.querySelectorAll('block')]) {
    const type = block.getAttribute('type');
    if (!type) throw new Error(`No type attr in block: ${Plyk.xml.dom_to_text(block)}`);
    if (type === 'math_number' || type === 'text') wrap(block, type);
    else if (type === 'text_select') convert_text_select(block);
    else if (['self_listen', 'self_broadcast', 'self_broadcast_and_wait'].includes(type)) {
      convert_message(block, messages);
    }
  }
}
