import './sprite_panel.css';
import { useMemo } from 'react';
import { useSelector } from 'react-redux';
import type { RootState } from '#app/store/app_store.ts';
import { SceneItem } from './entity_item.tsx';
import { GroupItem } from './group_item.tsx';
import { get_shown_groups } from './shown_groups.ts';

/** The actors of the scene on the stage, and the scene itself. */
export function SpritePanel() {
  const scene = useSelector(({ theatre_state }: RootState) => theatre_state.scenes[theatre_state.current_scene]);
  const groups = useSelector((state: RootState) => state.theatre_state.groups);
  const actors = useSelector((state: RootState) => state.theatre_state.actors);
  const mode = useSelector((state: RootState) => state.switch_mode_dialog_states.current_mode);
  const shown = useMemo(
    () => get_shown_groups(scene?.group_order ?? [], { groups, actors }, mode),
    [scene, groups, actors, mode],
  );
  return (
    <section className="sprite-panel">
      <div className="entity_scroll">
        {shown.map(({ group, actor_ids }) => (
          <GroupItem key={group.id} group={group} actor_ids={actor_ids} />
        ))}
        {scene && <SceneItem scene={scene} />}
      </div>
    </section>
  );
}
