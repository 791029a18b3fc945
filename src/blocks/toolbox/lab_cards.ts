/** What the extension lab offers. The texts of a card are "lab/<its id>_name" and "lab/<its id>_description". */
import { create_registry } from '#app/registry.ts';
import type { RootState } from '#app/store/app_store.ts';

export type LabCard = {
  /** The id of an icon ("#…"), or the URL of an image. */
  image: string;
  /** What the report of a confirmation calls it. */
  report_name?: string;
  /** What the reports of hovers and clicks call it, where that differs. */
  report_label?: string;
  is_new?: true;
  /** Block elements for the preview, where they are not those of the card's toolbox category. */
  preview_xml?(): string;
};

type LabExtension = LabCard & {
  /** The lab has switched the category on and closed. */
  on_added?(): void;
  /** Whether the project keeps something that only the category can change: then it stays in the toolbox. */
  has_data?(): boolean;
  /** The user takes the category out of the toolbox. It goes when `remove` is called. */
  before_removal?(remove: () => void): void;
};

export type LabDevice = LabCard & {
  /** The category whose blocks the preview shows. */
  category?: string;
  /** Its page in the help book. */
  help_url: string;
  /** Puts the device into the project, with its category. */
  add(): void;
  is_added(state: RootState): boolean;
};

/** By toolbox switch. The UI configuration may leave some out, and says in what order the others are listed. */
export const lab_extension_items = create_registry<LabExtension>('lab extension');

/** Boards and widgets of the hardware tab, by type id. The extension "hardware" is started before they are shown. */
export const lab_hardware_items = create_registry<LabDevice>('lab device');
