import type { ComponentType } from 'react';
import { create_registry } from '#app/registry.ts';

/** The panels above the blocks of a category, by the id of their element. */
export const flyout_panels = create_registry<{ category: string; Panel: ComponentType }>('flyout panel');
