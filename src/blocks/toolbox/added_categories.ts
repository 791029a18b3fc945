import { create_registry } from '#app/registry.ts';

/** Categories that a feature's toolbox step adds and the user may remove, by their label. */
export const added_categories = create_registry<{ blocks: string[]; remove(): void }>('added category');
