/** Blocks as XML text: what the clipboard, images of blocks and the `shadows` of stored blocks hold. */
import type { Block } from '../model/block.ts';
import type { Connection } from '../model/connection.ts';
import type { FieldConstraints } from './block_data.ts';
import { escape_text } from './xml_text.ts';

const EMPTY_SLOT = 'logic_empty';

/** Pages read XML only so deep: a longer stack goes on beside its beginning, in the same `next`. */
const LONGEST_RUN = 200;

/** The block with everything inside it and below it. */
export function block_to_text(block: Block): string {
  const below: Block[] = [];
  // Collected in a loop first, since the runs are cut from the top but each is written from its
  // end.
  for (let next = block.get_next_block(); next; next = next.get_next_block()) below.push(next);
  let runs = '';
  for (let start = 0; start < below.length; start += LONGEST_RUN) {
    const run = below.slice(start, start + LONGEST_RUN);
    // Starts with the last block of the run and wraps each one above around it. With 450 blocks
    // below, the `next` of the first holds three elements, which begin runs of 200, 200 and 50.
    // `read_stack` hangs each run below the end of the one before.
    runs += run.reduceRight((rest, next) => write_block(next, rest), '');
  }
  return write_block(block, runs);
}

function write_block(block: Block, below: string) {
  const tag = block.is_shadow() ? (block.type === EMPTY_SLOT ? 'empty' : 'shadow') : 'block';
  // With nothing below, no `next` is written at all.
  const next = below && `<next>${below}</next>`;
  return `<${tag}${write_attributes(block)}>${write_content(block)}${next}</${tag}>`;
}

function write_content(block: Block) {
  let text = block.get_mutation_text();
  for (const { fieldRow } of block.inputList) {
    for (const field of fieldRow) {
      // Fields without a name could not be found again when read, so they are left out like those
      // that are not serializable.
      if (field.name !== undefined && field.serializable) {
        const extra = field.get_extra_attributes();
        const attributes =
          attribute('constraints', write_constraints(field.get_constraints())) +
          attribute('exceptions', extra?.exceptions && String(extra.exceptions)) +
          attribute('allow_text', extra?.allow_text && 'true') +
          attribute('name', field.name);
        text += `<field${attributes}>${escape_text(field.get_value())}</field>`;
      }
    }
  }
  const comment = block.get_comment_text();
  // Only null means no comment; an empty one is still written and read back.
  if (comment !== null) text += `<comment>${escape_text(comment)}</comment>`;
  for (const { name, type, connection } of block.inputList) {
    const content = connection ? write_socket(connection) : '';
    // The type of the input is the tag itself; `read_block` understands "value" and "statement".
    // Sockets with neither block nor shadow are left out.
    if (content) text += `<${type}${attribute('name', name)}>${content}</${type}>`;
  }
  return text;
}

/** What covers the socket, after the shadow under it. */
function write_socket(connection: Connection) {
  const target = connection.targetBlock();
  // A shadow on show is written as it stands now. Under a block only its stored text is left,
  // which is XML already and must not be escaped. `read_socket` takes both from the same input.
  return target?.is_shadow()
    ? block_to_text(target)
    : (connection.get_shadow_text() ?? '') + (target ? block_to_text(target) : '');
}

function write_attributes(block: Block) {
  // Inside a parent both are undefined, so `attribute` leaves them out.
  const [x, y] = block.parent_block ? [] : block.get_location();
  return (
    attribute('type', block.type) +
    attribute('id', block.id) +
    attribute('visible', block.visible) +
    (block.is_shadow()
      ? ''
      : attribute('x', x) +
        attribute('y', y) +
        attribute('collapsed', block.collapsed && 'true') +
        attribute('disabled', block.disabled && 'true') +
        attribute('deletable', !block.deletable && 'false') +
        attribute('movable', !block.movable && 'false') +
        attribute('editable', !block.editable && 'false'))
  );
}

/** Left out for an absent or false value. */
function attribute(name: string, value: unknown) {
  // Zero counts as a value: a block at the left edge gets x='0'. The quotes around the value are
  // single ones, which `escape_text` escapes as well.
  return value === undefined || value === false ? '' : ` ${name}='${escape_text(String(value))}'`;
}

/** "minimum,maximum,precision,wrap flag". */
function write_constraints(constraints: FieldConstraints | undefined) {
  if (!constraints) return undefined;
  const { min, max, precision, mod } = constraints;
  // An open bound may be null or the text 'null', as `read_constraints` gives it.
  const bound = (value: string | number | null, none: string) => (value === null || value === 'null' ? none : value);
  // min '0', max 'null', precision '1' and mod null give "0,Infinity,1,". Empty parts keep their
  // commas, because the reader goes by position.
  return [bound(min, '-Infinity'), bound(max, 'Infinity'), precision ?? '', mod ?? ''].join();
}
