import { useState } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';
import { IntlInput } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { rename_actor, rename_background } from '../sprites/entity_commands.ts';

type EntityNameFieldProps = { entity: { id: string; name: string }; is_scene: boolean; disable: boolean };

export function EntityNameField({ entity, is_scene, disable }: EntityNameFieldProps) {
  const text = useText();
  const [typed, set_typed] = useState<{ over: object; text: string }>();
  const value = typed?.over === entity ? typed.text : entity.name;
  const show = (name: string) => set_typed({ over: entity, text: name });
  const rename = is_scene ? rename_background : rename_actor;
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
      saved_text={entity.name}
      on_blur={() => {
        if (disable || value === entity.name) return;
        report_click('角色设置区-编辑名称');
        show(rename(entity.id, value) ?? entity.name);
      }}
    />
  );
}
