import { LegacyButton } from '../buttons/legacy_button.tsx';
import { Icon } from '../icons/icon.tsx';

type RowButtonProps = {
  icon: string;
  label: string;
  class_name?: string;
  data_report?: string;
  on_click: () => void;
};

/** A small button in a row of a list. Its click does not select the row. */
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
      on_click();
    }}
  >
    <Icon id={icon} size={16} />
  </LegacyButton>
);
