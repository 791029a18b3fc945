import './key_picker_keyboard.css';
import { type ReactNode, useState } from 'react';
import type { WidgetRequest } from '#blocks/definitions/building/widget_request.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { FirstLineKeys, NumKeys, OtherKeys, read_key, SecondLineKeys, ThirdLineKeys } from './key_picker_tables.ts';
import { useClosing, usePlaceBeside } from './popup.ts';

const Arrow = ({ rotate }: { rotate: number }) => <Icon id="#iconanniunor" size={18} rotate={rotate} />;

/** A key is chosen here or pressed on the real keyboard; the field shows it at once. */
export function KeyPickerKeyboard({ request }: { request: WidgetRequest }) {
  const element = usePlaceBeside(request);
  const [chosen, choose] = useState(request.value);
  const [is_refused, refuse] = useState(false);
  const text = useText();

  const take = (value: string | undefined) => {
    refuse(value === undefined);
    if (value === undefined) return;
    choose(value);
    request.set_value(value, true);
  };
  useClosing(element, (event) => {
    if (event.key === 'Escape') return false;
    if (!event.repeat) take(read_key(event));
    return true;
  });

  const key = (label: ReactNode, value: string, class_name?: string, name?: string) => (
    <button
      key={value}
      type="button"
      tabIndex={-1}
      className={class_names('key', class_name)}
      aria-pressed={value === chosen}
      aria-label={name}
      onClick={() => take(value)}
    >
      {label}
    </button>
  );
  const row = (keys: [string, string][]) => keys.map(([label, value]) => key(label, value));
  const state = is_refused ? 'error' : chosen === OtherKeys.any ? 'press_any' : 'normal';
  return (
    <div
      ref={element}
      className={class_names('key-picker', chosen === OtherKeys.any && 'all-keys')}
      role="dialog"
      tabIndex={-1}
    >
      <p className={is_refused ? 'refused' : undefined} role="status">
        {text(`widget/keyboard/${state}`)}
      </p>
      <div className="keys">
        <div>{row(NumKeys)}</div>
        <div>{row(FirstLineKeys)}</div>
        <div>
          {row(SecondLineKeys)}
          {key(<Icon id="#iconicon_huiche2" size={16} />, OtherKeys.enter, 'enter', 'Enter')}
        </div>
        <div>
          {row(ThirdLineKeys)}
          {key(<Arrow rotate={0} />, OtherKeys.up, 'arrow', '↑')}
        </div>
        <div>
          {key(text('widget/keyboard/any_key'), OtherKeys.any, 'any')}
          {key(text('widget/keyboard/space_key'), OtherKeys.space, 'space')}
          {key(<Arrow rotate={-90} />, OtherKeys.left, 'arrow', '←')}
          {key(<Arrow rotate={180} />, OtherKeys.down, 'arrow', '↓')}
          {key(<Arrow rotate={90} />, OtherKeys.right, 'arrow', '→')}
        </div>
      </div>
    </div>
  );
}
