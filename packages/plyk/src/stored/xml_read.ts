/** XML in its stored form. It needs no workspace: types and mutations are only copied. */

import { new_comment_record } from '../notes/comment_record.ts';
import { gen_uid } from '../utils/uid.ts';
import type { BlockConnection, BlockDataJson, BlockRecord, CommentRecord, FieldConstraints } from './block_data.ts';
import { new_record } from './record.ts';
import { dom_to_text } from './xml_text.ts';

/**
 * Lower-case, since `tag_of` lowers what it compares. `read_block` takes every tag here but
 * "block" for a shadow, "empty" too.
 */
const BLOCK_TAGS = ['block', 'shadow', 'empty'];

/** `element.children` makes a list that follows the page, which takes longer than to read the block. */
function children_of(element: Element) {
  // Following siblings by hand gives a plain array, which stays as it is if the page changes.
  const children: Element[] = [];
  for (let child = element.firstElementChild; child; child = child.nextElementSibling) children.push(child);
  return children;
}

const tag_of = (element: Element) => element.tagName.toLowerCase();

export const is_block_element = (element: Element) => BLOCK_TAGS.includes(tag_of(element));

/** Whether an id may not be used again; such blocks get a new one. */
type IsTaken = (id: string) => boolean;
/**
 * Without a workspace to ask, only ids already read into the same `data` count as used.
 */
const no_id: IsTaken = () => false;

/** Old scripts: every block and every note below the root. */
export function workspace_dom_to_json(root: Element): BlockDataJson {
  const data: BlockDataJson = { blocks: {}, connections: {}, comments: {} };
  for (const element of children_of(root)) {
    if (is_block_element(element)) {
      // The null parent makes `read_block` note a location for the top block of each stack.
      read_stack(element, null, data, no_id);
    } else if (tag_of(element) === 'comment') {
      const comment = read_comment(element);
      // Of two notes with the same id the later one replaces the earlier, while a block with a
      // used id gets a new id.
      data.comments[comment.id] = comment;
    }
  }
  return data;
}

function read_comment(element: Element): CommentRecord {
  // A missing attribute or one that is no number gives 0. For `w` and `h` that means the size of a
  // new record is kept.
  const number = (name: string) => Number(element.getAttribute(name)) || 0;
  const comment = new_comment_record(element.getAttribute('id') ?? gen_uid());
  const [width, height] = comment.size;
  return {
    ...comment,
    text: element.textContent ?? '',
    location: [number('x'), number('y')],
    size: [number('w') || width, number('h') || height],
  };
}

/** One block element with everything inside it and below it. */
export function block_dom_to_json(element: Element, parent_id: string | null = null, is_taken = no_id): BlockDataJson {
  const data: BlockDataJson = { blocks: {}, connections: {}, comments: {} };
  read_stack(element, parent_id, data, is_taken);
  return data;
}

/** A block and those below it; gives the first. Each element of a `next` hangs below whatever the one before ends in. */
function read_stack(element: Element, parent_id: string | null, data: BlockDataJson, is_taken: IsTaken): BlockRecord {
  // Blocks below are read in a loop and not by recursion, so a long stack doesn't deepen the
  // calls; only sockets do.
  const first = read_block(element, parent_id, data, is_taken);
  let last = first;
  const waiting = elements_below(element);
  // `waiting` is a stack with the next element at its end. If the `next` of a holds b and d, and b
  // has c below it, the blocks are taken as b, c, d: c is pushed after b was read and so comes
  // before d. This joins the runs that `block_to_text` writes side by side.
  for (let next = waiting.pop(); next; next = waiting.pop()) {
    const record = read_block(next, last.id, data, is_taken);
    record.is_output = false;
    // `read_block` has already entered the inputs of `last` here, so they are spread in and not
    // overwritten.
    data.connections[last.id] = { ...data.connections[last.id], [record.id]: { type: 'next' } };
    last = record;
    waiting.push(...elements_below(next));
  }
  return first;
}

/** The last one first. */
const elements_below = (element: Element) =>
  children_of(element)
    .filter((child) => tag_of(child) === 'next')
    .flatMap((next) => children_of(next).filter(is_block_element))
    .reverse();

function read_block(element: Element, parent_id: string | null, data: BlockDataJson, is_taken: IsTaken): BlockRecord {
  const flag = (name: string) => element.getAttribute(name);
  const type = flag('type');
  if (!type) throw new Error(`A ${tag_of(element)} element has no type (id ${flag('id') ?? 'none'})`);
  const is_shadow = tag_of(element) !== 'block';
  const given_id = flag('id');
  // An id is kept only if neither this reading nor the workspace has it. When "a" comes twice in
  // one XML, the first block stays "a" and the second gets a generated id.
  const id = given_id && !data.blocks[given_id] && !is_taken(given_id) ? given_id : gen_uid();
  const record: BlockRecord = {
    ...new_record(type, id, parent_id),
    is_shadow,
    collapsed: flag('collapsed') === 'true' || null,
    disabled: flag('disabled') === 'true' || null,
    deletable: !is_shadow && flag('deletable') !== 'false',
    movable: flag('movable') !== 'false',
    editable: flag('editable') !== 'false',
    visible: flag('visible') === 'translucent' || flag('visible') === 'hidden' ? 'translucent' : 'visible',
  };
  // Blocks with a parent are placed by it, so their `x` and `y` are not read.
  if (parent_id === null) record.location = [Number(flag('x')) || 0, Number(flag('y')) || 0];
  // Entered before the children are read: a block further inside with the same id must find it
  // used. `children` is also in `data` from now on and is filled through the same object.
  data.blocks[id] = record;
  const children: Record<string, BlockConnection> = {};
  data.connections[id] = children;
  for (const child of children_of(element)) {
    const name = child.getAttribute('name') ?? '';
    switch (tag_of(child)) {
      case 'mutation':
        record.mutation = dom_to_text(child);
        break;
      case 'field':
        read_field(child, name, record);
        break;
      case 'comment':
        record.comment = child.textContent ?? '';
        break;
      case 'value':
      case 'statement': {
        const input_type = tag_of(child) === 'value' ? 'value' : 'statement';
        // The callback runs once the whole stack in the socket is read, and gets only its first
        // block. Those further down already hang on the one above by `next`.
        read_socket(child, name, record, data, is_taken, (target) => {
          children[target.id] = { type: 'input', input_type, input_name: name };
          target.is_output = input_type === 'value';
        });
        break;
      }
    }
  }
  return record;
}

/** A socket holds a shadow, a block, or both: then the shadow is only remembered. */
function read_socket(
  socket: Element,
  name: string,
  parent: BlockRecord,
  data: BlockDataJson,
  is_taken: IsTaken,
  hang: (child: BlockRecord) => void,
) {
  const elements = children_of(socket).filter(is_block_element);
  const [block, second] = elements.filter((element) => tag_of(element) === 'block');
  const shadow = elements.find((element) => tag_of(element) !== 'block');
  // Shadows are not counted here: of several, the first is used.
  if (second) throw new Error(`Block ${parent.id} (${parent.type}) has two blocks in input "${name}"`);
  const target = block ?? shadow;
  // An empty socket leaves neither a connection nor a shadow.
  if (!target) return;
  const child = read_stack(target, parent.id, data, is_taken);
  hang(child);
  // A shadow that is itself the child may have got a new id in `read_block`, so its text is
  // written with that id and agrees with the record. Under a block it is not read as a record: it
  // keeps its own id, or gets one if it has none.
  if (shadow) parent.shadows[name] = with_id(shadow, block ? (shadow.getAttribute('id') ?? gen_uid()) : child.id);
}

function with_id(element: Element, id: string): string {
  if (element.getAttribute('id') === id) return dom_to_text(element);
  // The element belongs to the caller, so the id is set on a copy.
  const copy = element.cloneNode(true) as Element;
  copy.setAttribute('id', id);
  return dom_to_text(copy);
}

function read_field(element: Element, name: string, record: BlockRecord) {
  record.fields[name] = element.textContent ?? '';
  const constraints = element.getAttribute('constraints');
  if (constraints !== null) record.field_constraints[name] = read_constraints(constraints);
  const exceptions = element.getAttribute('exceptions');
  const allow_text = element.getAttribute('allow_text') === 'true';
  // Fields with neither attribute get no entry. "1,2" in `exceptions` becomes [1, 2].
  if (exceptions || allow_text) {
    record.field_extra_attr[name] = {
      ...(exceptions && { exceptions: exceptions.split(',').map(Number) }),
      ...(allow_text && { allow_text }),
    };
  }
}

/** "minimum,maximum,precision,wrap flag"; parts may be empty or missing, further ones mean nothing. */
function read_constraints(text: string): FieldConstraints {
  // "-Infinity,10" gives min 'null', max '10', precision '0' and mod null.
  const [min, max, precision, mod] = text.split(',').map((part) => part.trim());
  // Bounds stay texts. What is no finite number becomes the text 'null', which `write_constraints`
  // turns back into an infinite bound.
  const bound = (part: string | undefined) => (part && Number.isFinite(Number(part)) ? part : 'null');
  return { min: bound(min), max: bound(max), precision: precision || '0', mod: mod || null };
}
