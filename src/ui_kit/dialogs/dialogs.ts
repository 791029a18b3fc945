import { create_registry } from '#app/registry.ts';
import type { ComponentSource } from '../component_source.ts';

/** By `dialog_type`. Dialogs that ask for a name are `ready`: no letter typed while one opens may be lost. */
export const dialogs = create_registry<ComponentSource<{ type: string }>>('dialog');
