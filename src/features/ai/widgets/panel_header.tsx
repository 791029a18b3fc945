import './panel_header.css';
import type { ReactNode } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';

type PanelHeaderProps = {
  /** Message id. */
  tooltip: string;
  data_report: string;
  /** The button is grey, but still answers: with the reason. */
  is_full?: boolean;
  on_add(): void;
  children: ReactNode;
};

/** The top of a category's panel: how many things there are, and the button that adds one. */
export const PanelHeader = ({ tooltip, data_report, is_full, on_add, children }: PanelHeaderProps) => (
  <div className={class_names('ai-panel-header', is_full && 'full')}>
    {children}
    <LegacyButton
      type="primary"
      width={28}
      height={28}
      size="custom"
      tooltip={tooltip}
      data_report={data_report}
      on_click={on_add}
    >
      <Icon id="#iconicon_add" size={14} />
    </LegacyButton>
  </div>
);
