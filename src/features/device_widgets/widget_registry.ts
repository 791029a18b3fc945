import { create_registry } from '#app/registry.ts';
import type { LabDevice } from '#blocks/toolbox/lab_cards.ts';
import type { DeviceWidget, WidgetEvent, WidgetInfo } from './widget_info.ts';

export type WidgetEntry = {
  info: WidgetInfo;
  card: Pick<LabDevice, 'image' | 'help_url' | 'report_label'>;
  /** What each block does, by its type. */
  help: Record<string, string>;
  /** Loads the code that talks to the devices. */
  create(on_event: (event: WidgetEvent) => void): Promise<DeviceWidget>;
};

/** By widget type. */
export const widget_registry = create_registry<WidgetEntry>('device widget');
