import './mode_switch.css';

type ModeSwitchProps = { label: string; hint?: string; is_on: boolean; on_change(is_on: boolean): void };

export const ModeSwitch = ({ label, hint, is_on, on_change }: ModeSwitchProps) => (
  <label className="mode-switch">
    <span>
      {label}
      {hint && <small>{hint}</small>}
    </span>
    <input
      type="checkbox"
      name="mode"
      role="switch"
      aria-label={label}
      aria-checked={is_on}
      checked={is_on}
      onChange={() => on_change(!is_on)}
    />
  </label>
);
