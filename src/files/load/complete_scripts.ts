import { complete, complete_all, record_defaults as defaults, is_record, is_text, only_records, text_of } from '#coll';
import { empty_block_data } from '#document/builders/entity_of_now.ts';
import { filter_values, map_values } from '#document/builders/map_values.ts';
import { type BlockConnection, type BlockDataJson, type BlockRecord, new_comment_record, settled_scripts } from '#plyk';

const holds_texts = (record: unknown) => is_record(record) && Object.values(record).every(is_text);

const is_text_or_null = (value: unknown) => value === null || is_text(value);

const is_whole = ([id, block]: [string, BlockRecord]) =>
  is_record(block) &&
  block.id === id &&
  is_text(block.type) &&
  holds_texts(block.fields) &&
  holds_texts(block.shadows) &&
  is_record(block.field_constraints) &&
  is_record(block.field_extra_attr) &&
  is_text(block.mutation) &&
  is_text_or_null(block.comment) &&
  is_text_or_null(block.parent_id) &&
  Array.isArray(block.location) &&
  block.location.every(Number.isFinite);

const only_texts = (record: Record<string, unknown>) =>
  filter_values(map_values(record, text_of), is_text) as Record<string, string>;

const text_or_null = (value: unknown) => (is_text(value) ? value : null);

const repair_block = (block: BlockRecord): BlockRecord => ({
  ...block,
  fields: only_texts(block.fields),
  shadows: only_texts(block.shadows),
  comment: text_or_null(block.comment),
  parent_id: text_or_null(block.parent_id),
});

const is_link = (link: BlockConnection) =>
  is_record(link) && (link.type === 'next' || (link.type === 'input' && is_text(link.input_name)));

/** Scripts on which workspace and compiler can rely, whoever has written them. */
export function complete_scripts(stored: BlockDataJson): BlockDataJson {
  const scripts = complete<BlockDataJson>(empty_block_data(), stored);
  const { blocks, connections, comments } = scripts;
  const is_linked = (children: object) => is_record(children) && Object.values(children).every(is_link);
  // Nearly always: a copy of thousands of blocks takes longer than everything else here.
  const has_whole_blocks = Object.entries(blocks).every(is_whole) && Object.values(connections).every(is_linked);
  return settled_scripts({
    ...scripts,
    blocks: has_whole_blocks
      ? blocks
      : map_values(complete_all(blocks, defaults.block as () => BlockRecord), repair_block),
    connections: has_whole_blocks
      ? connections
      : map_values(only_records(connections), (children) => filter_values(children, is_link)),
    comments: complete_all(comments, () => new_comment_record('')),
  });
}
