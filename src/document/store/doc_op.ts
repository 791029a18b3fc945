import type { JSONOp, JSONOpComponent, JSONOpList } from 'ot-json1';

/** One json1 operation on the project document; an unset one is skipped. */
export type DocOp = JSONOp | undefined;
/** One change: its operations are applied in order and stored together. */
export type DocOpList = DocOp[];

/** Object keys as texts, list positions as numbers. */
export type DocPath = (string | number)[];

/** One key of one component of an operation, with the place in the document that it changes. */
export type DocChange = {
  path: DocPath;
  op: JSONOpComponent & {
    /** The value leaves its place and no other takes it: a removal or the source of a move, not a replace. */
    is_pure_remove?: boolean;
  };
};
type DocChanges = { pick: DocChange[]; drop: DocChange[]; edit: DocChange[] };

/** Takes an operation apart, changes nearer the root first. */
export function decompose_op_tree(op: JSONOpList): DocChanges {
  const changes: DocChanges = { pick: [], drop: [], edit: [] };
  let level: { path: DocPath; op: JSONOpList }[] = [{ path: [], op }];
  while (level.length > 0) {
    const next_level: typeof level = [];
    for (const branch of level) {
      const path = [...branch.path];
      for (const element of branch.op) {
        if (typeof element !== 'object') path.push(element);
        else if (Array.isArray(element)) next_level.push({ path: [...path], op: element });
        else add_component(changes, [...path], element);
      }
    }
    level = next_level;
  }
  return changes;
}

function add_component(changes: DocChanges, path: DocPath, component: JSONOpComponent) {
  const keys = Object.keys(component);
  for (const key of keys) {
    if (key === 'p') changes.pick.unshift({ path, op: { p: component.p, is_pure_remove: true } });
    else if (key === 'r') changes.pick.push({ path, op: { r: component.r, is_pure_remove: keys.length === 1 } });
    else if (key === 'i') changes.drop.push({ path, op: { i: component.i } });
    else if (key === 'd') changes.drop.push({ path, op: { d: component.d } });
    else if (key === 'es') changes.edit.push({ path, op: { es: component.es } });
    else if (key === 'ena') changes.edit.push({ path, op: { ena: component.ena } });
    else throw new Error(`Unknown kind of document change: ${key}`);
  }
}

/** True for an operation inside the scripts of one scene or actor. */
export const is_block_op = (op: JSONOpList) => op[3] === 'block_data_json';
