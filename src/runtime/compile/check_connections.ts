import type { BlockConnection, BlockDataJson } from '#plyk';

export type BrokenConnection = {
  parent_id: string;
  child_id: string;
  /** For the developer console. */
  fault: string;
};

/** The connections that keep an entity's blocks from being trees. Without them the blocks can be compiled. */
export function check_block_connections({ blocks, connections }: BlockDataJson): BrokenConnection[] {
  const broken: BrokenConnection[] = [];
  const parents = new Map<string, string>();
  const missing = (id: string) => (Object.hasOwn(blocks, id) ? undefined : `id为${id}的积木不存在`);
  for (const [parent_id, children] of Object.entries(connections)) {
    const taken = new Set<string>();
    for (const [child_id, connection] of Object.entries(children)) {
      const place = place_of(connection);
      const fault =
        (taken.has(place) && doubled(child_id, connection)) ||
        missing(child_id) ||
        missing(parent_id) ||
        (parents.has(child_id) && `${child_id}有两个父积木`);
      if (fault) broken.push({ parent_id, child_id, fault });
      else {
        taken.add(place);
        parents.set(child_id, parent_id);
      }
    }
  }
  return [...broken, ...find_circles(parents)];
}

const place_of = (connection: BlockConnection) =>
  connection.type === 'next' ? 'next' : `input ${connection.input_name}`;

const doubled = (id: string, connection: BlockConnection) =>
  connection.type === 'next' ? `${id}只允许一个next连接` : `${id}的input${connection.input_name}已经存在了`;

/** One connection of every circle of blocks. */
function find_circles(parents: ReadonlyMap<string, string>): BrokenConnection[] {
  const circles: BrokenConnection[] = [];
  const seen = new Set<string>();
  for (const start of parents.keys()) {
    const path = new Set<string>();
    for (let id: string | undefined = start; id !== undefined && !seen.has(id); id = parents.get(id)) {
      seen.add(id);
      path.add(id);
      const parent_id = parents.get(id);
      if (parent_id !== undefined && path.has(parent_id)) {
        circles.push({ parent_id, child_id: id, fault: `${id}在自己里面` });
      }
    }
  }
  return circles;
}
