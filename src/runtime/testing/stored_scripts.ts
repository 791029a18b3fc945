import type { BlockDataJson, BlockRecord } from '#plyk';
import { entity, type TestBlock } from '#vorn/testing';

/** Scripts as the project stores them, one below the other. */
export function stored_scripts(entity_id: string, ...scripts: TestBlock[][]): BlockDataJson {
  const { blocks, connections } = entity(entity_id, ...scripts).blocksJSON;
  const parents = new Map(
    Object.entries(connections).flatMap(([id, children]) => Object.keys(children).map((child) => [child, id])),
  );
  let y = 0;
  const records = Object.entries(blocks).map(([id, block]): [string, BlockRecord] => {
    const parent_id = parents.get(id) ?? null;
    if (!parent_id) y += 200;
    return [
      id,
      {
        ...block,
        collapsed: false,
        deletable: true,
        movable: true,
        editable: true,
        visible: 'visible',
        location: parent_id ? [0, 0] : [40, y],
        field_constraints: {},
        field_extra_attr: {},
        comment: null,
        parent_id,
      },
    ];
  });
  return { blocks: Object.fromEntries(records), connections, comments: {} };
}
