import { editor_parts } from '../editor_parts.ts';
import { open_document } from '../open_document.ts';
import type { GroupRecord } from '../project_document.ts';
import type { EffectTable } from '../store/project_doc_adapter.ts';
import { end_scene_drag } from './co_editors.ts';
import { on_removal, record_changed, record_removed, update_stage_order } from './follow_change.ts';
import { update_group_visibility } from './group_visibility.ts';

const group_of = (id: string): GroupRecord | undefined => open_document().theatre.groups[id];

const group_removed = record_removed('groups', (id, removed, { fromServer }) => {
  if (fromServer) end_scene_drag(removed?.scene);
  else editor_parts.block_references.clear_references(id, 'group');
});

const group_renamed = record_changed('groups', () => editor_parts.block_references.rename_references('group'));

const members_changed = record_changed('groups', (id, { fromServer }) => {
  const group = group_of(id);
  if (!group) return;
  // Its own field may be empty.
  const scene_id = Object.values(open_document().theatre.scenes).find((one) => one.group_order.includes(id))?.id;
  if (scene_id !== undefined) {
    if (fromServer) end_scene_drag(scene_id);
    update_stage_order(scene_id);
  }
  update_group_visibility(id);
});

export const group_effects: EffectTable = {
  pick: {
    'theatre/groups/:id': group_removed,
    'theatre/groups/:id/actors/:d': on_removal(members_changed),
  },
  drop: {
    'theatre/groups/:id': record_changed('groups'),
    'theatre/groups/:id/scene': record_changed('groups'),
    'theatre/groups/:id/is_fold': record_changed('groups'),
    'theatre/groups/:id/is_group': record_changed('groups'),
    'theatre/groups/:id/visible': record_changed('groups'),
    'theatre/groups/:id/name': group_renamed,
    'theatre/groups/:id/actors': members_changed,
    'theatre/groups/:id/actors/:d': members_changed,
  },
  edit: {},
};
