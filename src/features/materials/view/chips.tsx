import { useText } from '#ui_kit/use_text.ts';

type ChipsProps<Value> = {
  /** Message ids. */
  label: string;
  options: (readonly [Value, string])[];
  chosen: Value;
  on_choose: (value: Value) => void;
};

/** A row of buttons of which one is chosen. */
export function Chips<Value>({ label, options, chosen, on_choose }: ChipsProps<Value>) {
  const text = useText();
  return (
    <div className="material-chips">
      {text(label)}
      {options.map(([value, name]) => (
        <button
          key={name}
          type="button"
          aria-pressed={value === chosen}
          onClick={() => value !== chosen && on_choose(value)}
        >
          {text(name)}
        </button>
      ))}
    </div>
  );
}
