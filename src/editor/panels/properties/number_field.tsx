import { useRef } from 'react';
import { report_click } from '#app/reports/analytics.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { get_stage_facade } from '#stage/facade/stage_facade.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { flash_refusal } from '#ui_kit/inputs/flash_refusal.ts';
import { useTypedOver } from '#ui_kit/inputs/use_typed_over.ts';
import type { TextElement, TextEvent } from '#ui_kit/inputs/use_typed_text.ts';
import { IntlInput } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import type { NumberProperty, Placement } from './number_properties.ts';

type NumberFieldProps = { property: NumberProperty; entity: Placement & { id: string }; disable: boolean };

/** While it is typed, a number changes the stage alone; the project takes it once the field is left. */
export function NumberField({ property, entity, disable }: NumberFieldProps) {
  const { key, unit } = property;
  const text = useText();
  const input = useRef<TextElement>(undefined);
  const shown = property.show(entity[key]);
  const typing = useTypedOver(String(shown), (typed) => {
    const record_value = property.to_record(property.read(typed));
    project_doc_ops.actor.set_actor_props(entity.id, { [key]: record_value });
    return String(property.show(record_value));
  });

  const take_typing = ({ currentTarget }: TextEvent) => {
    const parsed = property.read_typing(currentTarget.value);
    if (parsed) {
      // The record may be finer than what is shown of it.
      const is_saved = parsed.text === String(shown);
      property.preview(get_stage_facade(), entity.id, is_saved ? entity[key] : property.to_record(parsed.number));
      typing.type(parsed.text);
    }
    if (!parsed || parsed.text === typing.text) flash_refusal(input.current?.parentElement);
  };
  const label = text(property.label);
  return (
    <IntlInput
      classname={`property-${key}`}
      icons_prefix={
        <span className="property-label">
          {key === 'rotation' && <Icon id="#iconanniunor" size={16} rotate={90 - property.read(typing.text)} />}
          <span>{label}: </span>
        </span>
      }
      icons_suffix={unit ? <span className="property-unit">{unit}</span> : undefined}
      aria-label={label}
      align="right"
      tooltip
      value_prefix={`${label}: `}
      value_suffix={unit}
      hint_y_direction="up"
      disable={disable}
      value={typing.text}
      get_input_el={(element) => {
        input.current = element;
      }}
      on_change={take_typing}
      saved_text={typing.saved_text}
      on_blur={() => {
        if (!disable) report_click(`角色设置区-编辑${property.report}`);
        typing.leave();
      }}
    />
  );
}
