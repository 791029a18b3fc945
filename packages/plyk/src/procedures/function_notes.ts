/** What the mutations of calls and definitions note of functions. Services read them, too, which have no parser of XML. */
import type { BlockRecord } from '../stored/block_data.ts';
import { number_in } from '../stored/named_inputs.ts';
import { escape_text, unescape_text } from '../stored/xml_text.ts';
import { MOST_PARAMETERS, PARAMETER_TAG } from './procedure_names.ts';

export type CallNote = {
  name: string;
  /** Of the definition. A call without one goes by its name. */
  function_id: string;
  /** That of the call which this is a copy of. */
  copied_id?: string;
  /** With the start value that stored calls note: what is typed is in the block that stands there. */
  parameters: { name: string; value: string }[];
  /** The name and the parameters that a call had with its own function, which is gone, if it has others now. */
  was?: { name: string; param_names: string[] };
  /** What stood in the places of parameters that are gone, by their names. */
  spare: Map<string, string>;
};

/** The attributes of each element. */
const elements_in = (xml: string) =>
  xml
    .split('<')
    .filter((tag) => /^\w/.test(tag))
    .map(
      (tag) =>
        new Map(
          [...tag.matchAll(/\s([\w:-]+)=(["'])(.*?)\2/gs)].map(([, key = '', , text = '']) => [
            key,
            unescape_text(text),
          ]),
        ),
    );

const join = (texts: string[]) => texts.map((text) => text.replaceAll('%', '%25').replaceAll(' ', '%20')).join(' ');
const split = (text = '') =>
  text ? text.split(' ').map((part) => part.replaceAll('%20', ' ').replaceAll('%25', '%')) : [];

/** Records never change, they are replaced. */
const known = new WeakMap<BlockRecord, CallNote>();

export function read_call(call: BlockRecord): CallNote {
  const earlier = known.get(call);
  if (earlier) return earlier;
  const [head, ...parameters] = elements_in(call.mutation ?? '').slice(0, 1 + MOST_PARAMETERS);
  const [was_called, ...param_names] = split(head?.get('was')).slice(0, 1 + MOST_PARAMETERS);
  const spare = split(head?.get('spare'));
  const id = head?.get('id') ?? '';
  // A copy has another `id`. It belongs to the function that has its name where it arrives, and leaves its blocks to the first.
  const is_copy = id !== head?.get('function');
  const note: CallNote = {
    name: head?.get('name') ?? '',
    function_id: is_copy ? '' : id,
    copied_id: is_copy ? head?.get('function') : undefined,
    parameters: parameters.map((one) => ({ name: one.get('name') ?? '', value: one.get('value') ?? '0' })),
    was: was_called === undefined ? undefined : { name: was_called, param_names },
    spare: new Map(
      spare.flatMap((name, index) => {
        const content = spare[index + 1] ?? '0';
        return index % 2 ? [] : [[name, is_copy ? number_in(content) : content]];
      }),
    ),
  };
  known.set(call, note);
  return note;
}

const write_element = (tag: string, attributes: Record<string, string>, inside = '') => {
  const texts = Object.entries(attributes).map(([key, text]) => ` ${key}="${escape_text(text)}"`);
  return inside ? `<${tag}${texts.join('')}>${inside}</${tag}>` : `<${tag}${texts.join('')}/>`;
};

export function write_call({ name, function_id, parameters, was, spare }: CallNote): string {
  const attributes = {
    name,
    id: function_id,
    function: function_id,
    ...(was && { was: join([was.name, ...was.param_names]) }),
    ...(spare.size > 0 && { spare: join([...spare].flat()) }),
  };
  return write_element('mutation', attributes, parameters.map((one) => write_element(PARAMETER_TAG, one)).join(''));
}

/** The ids of deleted functions whose calls a definition has taken over. */
export const stands_for = ({ mutation }: BlockRecord) => split(elements_in(mutation ?? '')[0]?.get('for'));

export function standing_for(definition: BlockRecord, ids: string[]): BlockRecord {
  if (ids.join() === stands_for(definition).join()) return definition;
  const parameters = elements_in(definition.mutation).slice(1);
  const inside = parameters.map((one) => write_element('arg', { name: one.get('name') ?? '' })).join('');
  const is_empty = ids.length === 0 && !inside;
  const attributes: Record<string, string> = ids.length === 0 ? {} : { for: join(ids) };
  return { ...definition, mutation: is_empty ? '' : write_element('mutation', attributes, inside) };
}
