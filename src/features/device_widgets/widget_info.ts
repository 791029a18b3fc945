/** A device widget is a family of outside devices: its blocks as data, and an object that talks to the devices. */

export type WidgetOption = { label: string; value: string };
type SliderEnd = [value: number, label: string];

export type WidgetParamSpec = {
  /** Names the field or input, and the argument that the widget gets. */
  key: string;
  label?: string;
  /** Not shown on event blocks. */
  labelAfter?: string;
} & (
  | {
      fieldType: 'dropdown';
      fieldOptions: WidgetOption[] | (() => WidgetOption[]);
      /** Shown until something is chosen. A block that leaves the flyout chooses the first entry by itself. */
      defaultText?: string;
    }
  | { fieldType: 'colour'; fieldOptions: { defaultValue: string } }
  | { fieldType?: never; defaultValue: number; fieldOptions: { min: SliderEnd; max: SliderEnd; controller: true } }
);

export type WidgetBlockSpec = {
  /** An event block starts a script when the widget reports `key` with the values of the first two parameters. */
  type?: 'event';
  key: string;
  label?: string;
  /** Makes the block a reporter. */
  valueType?: 'Number' | 'Boolean';
  params: WidgetParamSpec[];
  /** The image at the head of an event block. */
  icon?: string;
};

export type WidgetInfo = {
  type: string;
  title: string;
  icon: string;
  color: string;
  /** The flyout leaves a gap between them. */
  groups: WidgetBlockSpec[][];
};

/** `type` is the key of an event block; the other fields are named like its parameters. */
export type WidgetEvent = { type: string } & Record<string, string>;

export type DeviceWidget = {
  connect(path?: string): Promise<void>;
  disconnect(): Promise<void>;
  /** What the blocks do, by key. */
  operations: Record<string, (args: Record<string, unknown>) => unknown>;
};

/** The value of a menu in which nothing is chosen yet. */
export const NO_CHOICE = '?';
/** The value of a menu's first entry, which names the kind of device: an event block then hears all of them. */
export const ANY = 'none';

export const is_choice = (value: unknown): value is string =>
  typeof value === 'string' && value !== NO_CHOICE && value !== ANY;

/** Also the id of the block's function or action. */
export const widget_block_type = (type: string, key: string) => `${type}_${key}`;
