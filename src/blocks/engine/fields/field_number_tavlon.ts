import { app_store } from '#app/store/app_store.ts';
import { place_beside } from '#blocks/definitions/building/field_editors.ts';
import { type BlockSvg, FieldNumber } from '#plyk';
import { choose_inline_controller } from './choose_inline_controller.ts';
import { action_hide_controller, action_set_controller_value, action_show_controller } from './controller_state.ts';

const GAP = 8;

/** A number that is typed, or set with the dial or slider that its block has for it. */
export class ControllerNumberField extends FieldNumber {
  override field_type = 'field_number_tavlon';

  override show_editor() {
    super.show_editor();
    const block = this.source_block as BlockSvg | null;
    const value = Number(this.get_value());
    const controller = block && choose_inline_controller(block.parent_block, block);
    if (!this.input || !controller || Number.isNaN(value)) return;

    const scale = Math.max(1, block.workspace.get_scale());
    const place = this.input.getBoundingClientRect();
    app_store.dispatch(
      action_show_controller({
        controller,
        value,
        position: place_beside(place, GAP * scale),
        block_info: { scale, field_width: place.width },
        set_value: (chosen, is_final) => this.set_edited_field_value(String(chosen), is_final),
      }),
    );
  }

  /** As if it had been typed; Escape then takes back only what is typed after it. */
  private set_edited_field_value(text: string, is_final: boolean) {
    if (!this.input) return;
    this.input.value = text;
    if (!is_final) return;
    this.input.dispatchEvent(new InputEvent('input'));
    this.value_before_editing = this.get_value();
    // What is typed next takes its place, as it does when the field opens.
    this.input.select();
  }

  protected override take_value(value: string) {
    super.take_value(value);
    const number = Number(value);
    if (this.input && value.trim() && !Number.isNaN(number)) app_store.dispatch(action_set_controller_value(number));
  }

  protected override finish_editing() {
    super.finish_editing();
    app_store.dispatch(action_hide_controller());
  }
}
