import { create_registry } from '#app/registry.ts';
import type { DeviceWidget, WidgetEvent, WidgetInfo } from './widget_info.ts';

export type WidgetEntry = {
  info: WidgetInfo;
  /** Loads the code that talks to the devices. */
  create(on_event: (event: WidgetEvent) => void): Promise<DeviceWidget>;
};

/** By widget type. */
export const widget_registry = create_registry<WidgetEntry>('device widget');
