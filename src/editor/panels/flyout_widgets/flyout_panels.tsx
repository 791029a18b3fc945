import type { ComponentType } from 'react';
import { VariablePanel } from '../variables/variable_panel.tsx';

type FlyoutPanel = {
  /** Key of the toolbox category that begins with the panel. */
  category: string;
  Panel: ComponentType;
};

/** The panels that stand above the blocks of a category, by the id of their element. */
export const flyout_panels: Record<string, FlyoutPanel> = {
  list_widget: { category: 'list', Panel: () => <VariablePanel type="list" /> },
  variable_widget: { category: 'variable', Panel: () => <VariablePanel type="variable" /> },
};

/** Stands at the top of every other category. */
export const HELP_BUTTON = 'source_code_book';
