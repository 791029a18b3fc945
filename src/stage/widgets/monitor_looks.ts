import type { Graphics, Sprite, Text, TextStyleOptions } from 'pixi.js';
import type { Point, Size } from '#document/project_document.ts';

export const MonitorTheme = {
  DEFAULT: 0,
  /** For cloud variables. */
  DEFAULT_WITH_ICON: 1,
  /** A large icon with the value beside it. */
  ICON: 2,
  /** The value alone, large. */
  PLAIN_TEXT: 3,
} as const;
export type MonitorTheme = (typeof MonitorTheme)[keyof typeof MonitorTheme];

export type MonitorParts = { background: Graphics; icon: Sprite; prefix: Text; name: Text; value: Text };

type MonitorLook = {
  value_style: TextStyleOptions;
  icon_size: number;
  /** How far the scale handle stands inside the lower right corner. */
  handle_inset: Point;
  /** Puts the parts in their places and tells how large the monitor is. */
  layout(parts: MonitorParts): Size;
};

const TEXT_TOP = 15;
const LARGE_ICON = 63;
const SMALL_VALUE: TextStyleOptions = { fontSize: 18, fill: '#000' };

const label = (text_start: (has_prefix: boolean) => number, has_icon: boolean): MonitorLook => ({
  value_style: SMALL_VALUE,
  icon_size: 20,
  handle_inset: { x: 6, y: 6 },
  layout({ background, icon, prefix, name, value }) {
    const has_prefix = prefix.text !== '';
    icon.visible = has_icon;
    icon.position.set(10, 17);
    prefix.visible = has_prefix;
    name.visible = true;
    prefix.position.set(text_start(has_prefix), TEXT_TOP);
    name.position.set(text_start(has_prefix) + (has_prefix ? prefix.width : 0), TEXT_TOP);
    value.position.set(name.x + name.width + 20, TEXT_TOP);
    const size = { width: value.x + value.width + 20, height: value.height + 30 };
    background
      .clear()
      .roundRect(0, 0, size.width, size.height, 11)
      .fill('#FFAD48')
      .roundRect(value.x - 10, value.y - 5, value.width + 20, value.height + 10, 11)
      .fill('#fff');
    return size;
  },
});

export const monitor_looks: Record<MonitorTheme, MonitorLook> = {
  [MonitorTheme.DEFAULT]: label(() => 10, false),
  [MonitorTheme.DEFAULT_WITH_ICON]: label((has_prefix) => (has_prefix ? 45 : 35), true),
  [MonitorTheme.ICON]: {
    value_style: { fontSize: 18, fill: '#fff' },
    icon_size: LARGE_ICON,
    handle_inset: { x: 8, y: 15 },
    layout({ background, icon, prefix, name, value }) {
      const side = LARGE_ICON;
      prefix.visible = name.visible = false;
      icon.visible = true;
      icon.position.set(0, 0);
      value.position.set(side + 10, (side - value.height) / 2);
      background
        .clear()
        .roundRect(side / 2, side / 4, side + value.width, side / 2, side / 4)
        .fill({ color: '#000', alpha: 0.3 })
        .stroke({ width: 2, color: '#fff' });
      return { width: side * 1.5 + value.width, height: side };
    },
  },
  [MonitorTheme.PLAIN_TEXT]: {
    value_style: {
      fontFamily: [
        'NotoSansCJKsc-Black',
        'NotoSansCJKsc',
        'Noto Sans CJK SC',
        'Noto Sans SC',
        'Noto Sans SC Variable',
        'sans-serif',
      ],
      fontSize: 45,
      fontWeight: '900',
      fill: '#000',
      stroke: { width: 3, color: '#fff', join: 'round' },
      dropShadow: { color: '#333', alpha: 1, blur: 2, angle: Math.PI / 6, distance: 2 },
    },
    icon_size: 0,
    handle_inset: { x: 8, y: 15 },
    layout({ background, icon, prefix, name, value }) {
      icon.visible = prefix.visible = name.visible = false;
      value.position.set(0, 0);
      background.clear();
      return { width: value.width, height: value.height };
    },
  },
};
