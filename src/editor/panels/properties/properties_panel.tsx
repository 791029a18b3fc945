import './properties_panel.css';
import { useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import type { TheatreActor, TheatreScene } from '#document/theatre/theatre_records.ts';
import { get_current_entity, is_scene } from '#document/theatre/theatre_selectors.ts';
import { RunType } from '#runtime/control/run_state.ts';
import { useEarlyLeave } from '#ui_kit/inputs/use_early_leave.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { EntityNameField } from './entity_name_field.tsx';
import { NumberField } from './number_field.tsx';
import { number_properties } from './number_properties.ts';
import { RotationMode } from './rotation_mode.tsx';
import { useStagePlacement } from './use_stage_placement.ts';

/** The properties of the selected actor or scene, under the stage. */
export function PropertiesPanel() {
  const entity = useAppSelector((state) => get_current_entity(state.theatre_state));
  const panel = useRef<HTMLElement>(null);
  useEarlyLeave(panel);
  return (
    <section id="property_panel" ref={panel}>
      {/* With the key, a field that is being typed in never goes on to another entity. */}
      {entity && <Properties key={entity.id} entity={entity} />}
    </section>
  );
}

function Properties({ entity }: { entity: TheatreActor | TheatreScene }) {
  const is_running = useAppSelector((state) => state.run_state.run_state === RunType.global);
  const placed = useStagePlacement(entity);
  const of_scene = is_scene(entity);
  const is_locked = !of_scene && Boolean(entity.lock);
  const is_fixed = is_running || is_locked || of_scene;
  return (
    <>
      <EntityNameField entity={entity} is_scene={of_scene} disable={is_running} />
      <VisibilityButton entity={entity} of_scene={of_scene} disable={is_running} />
      <LegacyButton
        type="dark4"
        width={34}
        height={34}
        tooltip={`properties_panel/${of_scene ? 'scene_lock' : is_locked ? 'actor_lock' : 'actor_unlock'}`}
        data_report="角色设置区-锁定/解锁"
        disable={is_running || of_scene}
        on_click={() => project_doc_ops.actor.set_actor_props(entity.id, { lock: !is_locked })}
      >
        <Icon id={is_locked || of_scene ? '#iconsuoding' : '#iconjiesuo'} />
      </LegacyButton>
      <RotationMode entity={entity} disabled={is_fixed} />
      <div className="number-properties">
        {number_properties.map((property) => (
          <NumberField key={property.key} property={property} entity={placed} disable={is_fixed} />
        ))}
      </div>
    </>
  );
}

type VisibilityButtonProps = { entity: { id: string; visible: boolean }; of_scene: boolean; disable: boolean };

function VisibilityButton({ entity: { id, visible }, of_scene, disable }: VisibilityButtonProps) {
  const toggle = () => {
    report_click('角色设置区-隐藏/显示');
    if (of_scene) project_doc_ops.scene.set_scene_props_value(id, { visible: !visible });
    else project_doc_ops.actor.set_actor_props(id, { visible: !visible });
  };
  return (
    <LegacyButton
      type="dark4"
      width={34}
      height={34}
      tooltip={`properties_panel/${of_scene ? 'scene' : 'actor'}_${visible ? 'visible' : 'invisible'}`}
      data_report="角色设置区-显示/隐藏"
      disable={disable}
      on_click={toggle}
    >
      <Icon id={visible ? '#iconxianshi' : '#iconicon_yincang'} />
    </LegacyButton>
  );
}
