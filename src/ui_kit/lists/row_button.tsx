import { LegacyButton } from '../buttons/legacy_button.tsx';
import { on_first_click } from '../first_click.ts';
import { Icon } from '../icons/icon.tsx';

type RowButtonProps = {
  icon: string;
  label: string;
  class_name?: string;
  data_report?: string;
  on_click: () => void;
};

/** A small button in a row of a list. Its click does not select the row, and a double click does not take it back. */
export const RowButton = ({ icon, label, class_name, data_report, on_click }: RowButtonProps) => (
  <LegacyButton
    type="dark4"
    classnames={class_name}
    width={24}
    height={24}
    aria-label={label}
    data_report={data_report}
    on_click={(event) => {
      event.stopPropagation();
      on_first_click(on_click)(event);
    }}
  >
    <Icon id={icon} size={16} />
  </LegacyButton>
);
