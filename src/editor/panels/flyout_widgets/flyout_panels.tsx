import type { ComponentType } from 'react';
import { VariablePanelComponent } from '../variables/variable_panel.tsx';

type FlyoutPanel = {
  /** Key of the toolbox category that begins with the panel. */
  category: string;
  Panel: ComponentType;
};

/** The panels that stand above the blocks of a category, by the id of their element. */
export const flyout_panels: Record<string, FlyoutPanel> = {
  list_widget: { category: 'list', Panel: () => <VariablePanelComponent type="list" /> },
  variable_widget: { category: 'variable', Panel: () => <VariablePanelComponent type="variable" /> },
};

/** Stands at the top of every other category. */
export const HELP_BUTTON = 'source_code_book';
