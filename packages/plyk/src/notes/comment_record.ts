import type { CommentRecord } from '../stored/block_data.ts';

/** An empty note in the corner of the workspace. */
export const new_comment_record = (id: string): CommentRecord => ({
  id,
  text: '',
  location: [0, 0],
  size: [200, 120],
  theme: 'BLUE_COMMENT',
  expanded: true,
  element_type: 'comment',
});
