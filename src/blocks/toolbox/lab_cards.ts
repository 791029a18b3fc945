// The extension lab knows every card's image and texts, and shows those that a feature has registered here.
import { create_registry } from '#app/registry.ts';
import type { RootState } from '#app/store/app_store.ts';

export type LabCard = {
  /** Block elements for the preview, where they are not those of the card's toolbox category. */
  preview_xml?(): string;
};

type LabExtension = LabCard & {
  /** The lab has switched the category on and closed. */
  on_added?(): void;
  /** The user takes the category out of the toolbox. It goes when `remove` is called. */
  before_removal?(remove: () => void): void;
};

type LabDevice = LabCard & {
  /** Puts the device into the project, with its category. */
  add(): void;
  is_added(state: RootState): boolean;
};

/** By toolbox switch. */
export const lab_extensions = create_registry<LabExtension>('lab extension');

/** Boards and widgets of the hardware tab, by type id. The extension "hardware" is started before they are shown. */
export const lab_devices = create_registry<LabDevice>('lab device');
