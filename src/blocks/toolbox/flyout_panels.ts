import type { ComponentType } from 'react';
import { create_registry } from '#app/registry.ts';
import type { ToolboxSwitch } from '#document/project_document.ts';

/** Its code is loaded once the switch is on. */
export type LazyPanel = { shown_by: ToolboxSwitch; load(): Promise<ComponentType<object>> };

/** The panels above the blocks of a category, by the id of their element. */
export const flyout_panels = create_registry<{ category: string } & ({ Panel: ComponentType } | LazyPanel)>(
  'flyout panel',
);
