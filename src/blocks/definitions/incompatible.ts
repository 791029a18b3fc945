import { type Block, type Connection, I } from '#plyk';
import { blocks_of, reporter, statement } from './building/block_table.ts';

/** Imports put it in place of values and of the last steps of scripts alike. */
function fit_place(this: Block, socket: Connection) {
  const is_value = socket.type === I.CONNECTION_TYPE.INPUT_VALUE;
  this.set_output(is_value);
  this.set_previous_statement(!is_value);
}

/** Stand for imported blocks that this program lacks; a run that comes to one stops and says so. */
export const incompatible_blocks = blocks_of('INCOMPATIBLE_HUE', {
  incompatible_block: statement('INCOMPATIBLE_BLOCK'),
  incompatible_output_block: { ...reporter(true, 'INCOMPATIBLE_BLOCK'), members: { fit_place } },
});
