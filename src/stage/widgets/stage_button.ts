import type { Container, FederatedPointerEvent } from 'pixi.js';
import { is_second_press } from '#ui_kit/double_click.ts';

type Reactions = {
  on_click(): void;
  /** The mouse comes over the button or a finger presses it; or either leaves. */
  on_light(is_lit: boolean): void;
};

/**
 * Makes a button of a dialog. Its presses are no taps on the stage, and one that began elsewhere is not its own. Nor is
 * the second press of a double click: the button may have come with the first.
 */
export function make_button(button: Container, { on_click, on_light }: Reactions) {
  button.eventMode = 'static';
  button.cursor = 'pointer';
  let is_pressed = false;
  const press = (event: FederatedPointerEvent) => {
    event.stopPropagation();
    if (is_second_press()) return;
    is_pressed = true;
    on_light(true);
  };
  const leave = () => {
    is_pressed = false;
    on_light(false);
  };
  const release = (event: FederatedPointerEvent) => {
    if (!is_pressed) return;
    event.stopPropagation();
    leave();
    on_click();
  };
  button.on('mouseover', () => on_light(true));
  button.on('mousedown', press).on('touchstart', press);
  button.on('mouseup', release).on('touchend', release);
  button.on('mouseout', leave).on('mouseupoutside', leave).on('touchendoutside', leave);
}
