import './zui_checkbox.css';
import { ZuiIcon } from '#ui_kit/icons/zui_icon.tsx';

/** `label` names it for those who don't see the text beside it. */
type ZuiCheckboxProps = {
  checked: boolean;
  label: string;
  /** For the label around the text beside it. */
  id?: string;
  onChange(checked: boolean): void;
  onEnterDown?(): void;
};

export const ZuiCheckbox = ({ checked, label, id, onChange, onEnterDown }: ZuiCheckboxProps) => (
  <label className="ZUI-checkbox">
    <input
      type="checkbox"
      id={id}
      aria-label={label}
      checked={checked}
      onChange={(event) => onChange(event.target.checked)}
      onKeyDown={({ key }) => key === 'Enter' && onEnterDown?.()}
    />
    {checked && <ZuiIcon id="#zui_check" size={8} />}
  </label>
);
