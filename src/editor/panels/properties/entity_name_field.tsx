import { report_click } from '#app/reports/analytics.ts';
import { MAX_NAME_LENGTH } from '#document/naming/unique_names.ts';
import { useTypedOver } from '#ui_kit/inputs/use_typed_over.ts';
import { IntlInput } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { rename_actor, rename_background } from '../sprites/entity_commands.ts';

type EntityNameFieldProps = { entity: { id: string; name: string }; is_scene: boolean; disable: boolean };

export function EntityNameField({ entity, is_scene, disable }: EntityNameFieldProps) {
  const text = useText();
  const typing = useTypedOver(entity.name, (typed) => {
    report_click('角色设置区-编辑名称');
    const rename = is_scene ? rename_background : rename_actor;
    return rename(entity.id, typed) ?? entity.name;
  });
  return (
    <IntlInput
      classname="property-name"
      aria-label={text('name_util/name')}
      tooltip
      hint_y_direction="up"
      disable={disable}
      max_length={MAX_NAME_LENGTH}
      value={typing.text}
      on_change={({ currentTarget }) => typing.type(currentTarget.value)}
      saved_text={typing.saved_text}
      on_blur={typing.leave}
    />
  );
}
