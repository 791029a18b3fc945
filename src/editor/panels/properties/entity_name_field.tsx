import { useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { unique_actor_name, unique_scene_name } from '#document/entities/entity_names.ts';
import { take_name } from '#document/naming/take_name.ts';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';
import { IntlInput } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

type EntityNameFieldProps = { entity: { id: string; name: string }; is_scene: boolean; disable: boolean };

/** Gives an actor or scene the name typed, as far as it may be one, and returns the name it has then. */
function rename(id: string, is_scene: boolean, typed: string, old_name: string) {
  report_click('角色设置区-编辑名称');
  const checked = take_name(typed, old_name);
  const name = is_scene ? unique_scene_name(checked, old_name) : unique_actor_name(checked, old_name);
  if (is_scene) project_doc_ops.scene.set_scene_props_value(id, { name });
  else project_doc_ops.actor.set_actor_props(id, { name });
  return name;
}

export function EntityNameField({ entity, is_scene, disable }: EntityNameFieldProps) {
  const text = useText();
  const [typed, set_typed] = useState<{ over: object; text: string }>();
  const value = typed?.over === entity ? typed.text : entity.name;
  const show = (name: string) => set_typed({ over: entity, text: name });
  return (
    <IntlInput
      classname="property-name"
      aria-label={text('name_util/name')}
      tooltip
      hint_y_direction="up"
      disable={disable}
      max_length={MAX_NAME_LENGTH}
      value={value}
      on_change={({ currentTarget }) => show(currentTarget.value)}
      on_enter_down={({ currentTarget }) => currentTarget.blur()}
      on_blur={() => {
        if (!disable && value !== entity.name) show(rename(entity.id, is_scene, value, entity.name));
      }}
    />
  );
}
