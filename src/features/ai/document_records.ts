import { app_store } from '#app/store/app_store.ts';
import { rename_references } from '#blocks/engine/references/block_references.ts';
import { apply_ops, set } from '#document/edit/doc_ops.ts';
import { open_document } from '#document/open_document.ts';
import type { ProjectDocument } from '#document/project_document.ts';
import type { EffectCallback, EffectTable } from '#document/store/project_doc_adapter.ts';

type Records = Record<string, object>;

/**
 * Models and matrices are kept beside the document until the project is saved. A co-edited work opens from its shared
 * document, so there they are written into it, and read again when a co-editor has done so.
 */
export function document_records(
  key: 'models' | 'matrix',
  read: () => Records,
  load: (tpx: Partial<ProjectDocument>) => void,
) {
  /** As they were last read or written. A changed record is a new object. */
  let known: Records = {};

  function take_over(tpx: Partial<ProjectDocument>) {
    load(tpx);
    known = read();
  }

  function share() {
    if (!app_store.get_state().project_state.is_coll_work) return;
    const [before, records] = [known, read()];
    const ids = Object.keys({ ...before, ...records });
    if (ids.every((id) => records[id] === before[id])) return;
    known = records;
    // The built-in ones go along with the first change: they are only made for a project that has none.
    const changed = ids.filter((id) => records[id] !== before[id] || !open_document()[key]?.[id]);
    const stored = JSON.parse(JSON.stringify(records));
    // A work that has long been co-edited may lack the key.
    if (open_document()[key]) apply_ops(...changed.map((id) => set([key, id], stored[id])));
    else apply_ops(set([key], stored));
  }

  const follow: EffectCallback = ({ fromServer }) => {
    if (!fromServer) return;
    take_over(open_document());
    // Of two models that friends name alike, one gets another name.
    rename_references(key === 'matrix' ? key : 'model');
  };
  const one = `${key}/:id`;
  const effects: EffectTable = { pick: { [one]: follow }, drop: { [key]: follow, [one]: follow }, edit: {} };

  return { take_over, share, effects };
}
