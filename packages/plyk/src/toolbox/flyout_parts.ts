/** What a program gives a workspace's flyout to work with, by name. */

/** Gives what a category shows, each time it opens. */
export type CategoryCallback = () => Element[];

/** `relation`: what the pressed button belongs to, as its element says. */
export type FlyoutButton = { relation: string | null };
export type ButtonCallback = (button: FlyoutButton, event: MouseEvent) => void;

/** In units of the flyout's workspace. */
export type WidgetSize = { width: number; height: number };

/** A drawing of the program's own. */
export type FlyoutWidget = { svg_group: SVGElement; update_callback: (size: WidgetSize) => void };
export type WidgetFactory = () => FlyoutWidget;

export class FlyoutParts {
  /** By the category's `custom` kind. */
  readonly categories = new Map<string, CategoryCallback>();
  /** By the button's `callbackkey`. */
  readonly buttons = new Map<string, ButtonCallback>();
  /** By the `type` of labels and buttons. */
  readonly widgets = new Map<string, WidgetFactory>();
  /** By the `type` of labels. */
  readonly panels = new Map<string, HTMLElement>();
}
