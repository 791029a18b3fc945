/** What blocks do on their own when something on them, or around them, changes. */
import { type BaseEvent, type Block, ChangeEvent, FieldDropdown, FieldNumber, I, Plyk } from '#plyk';
import { operator_signs } from './operator_menu.ts';
import { get_block_data_provider as provider } from './provider_slot.ts';

/** Whether the child has just chosen another value in a field of the block. Loading and undoing are no choice. */
const is_choice = (event: BaseEvent, block: Block, field_name: string): event is ChangeEvent =>
  event instanceof ChangeEvent &&
  event.block_id === block.id &&
  event.element === 'field' &&
  event.name === field_name &&
  !Plyk.events.is_undoing();

/** `null` leaves a side open. A full turn is taken as typed, though it equals 0. */
type Range = { min: number; max: number | null; full_turn?: true };

/** A number whose meaning depends on the menu beside it: with another choice it starts again in another range. */
const number_beside = (menu: string, input: string, start: number, range_of: (choice: string) => Range) => ({
  onchange(this: Block, event: BaseEvent) {
    if (!is_choice(event, this, menu)) return;
    const shown = this.get_input_target_block(input);
    const cover = shown?.is_shadow() ? null : shown?.output_connection;
    // The number comes back when the value that covers it goes, and must fit then. Within one edit nobody sees this.
    cover?.disconnect();
    const number = this.get_input_target_block(input)?.get_field('NUM');
    if (number instanceof FieldNumber) {
      const { min, max, full_turn } = range_of(this.get_field_value(menu) ?? '');
      number.set_range(min, max);
      number.set_mod(full_turn ? 'false' : null);
      number.set_exceptions(full_turn ? [360] : null);
      number.set_value(start);
    }
    if (cover) this.get_input(input)?.connection?.connect(cover);
  },
});

const COLOUR_CIRCLE: Range = { min: 0, max: 360, full_turn: true };
const PERCENT: Range = { min: 0, max: 100 };

/** By the code of the effect; the others are percentages. */
const effect_ranges: Record<string, Range> = {
  '0': COLOUR_CIRCLE,
  '2': { min: 0, max: 200 },
  '3': { min: 0, max: null },
  '7': { min: 0, max: null },
};

/** The variables of an actor are chosen by their ids; everything else one can ask of it has a short code. */
const VARIABLE_ID = /[\da-z]{8}-[\da-z]{4}-[\da-z]{4}-[\da-z]{4}-[\da-z]{12}/i;

/** Another actor lacks the variables of the one before. */
const property_of_another = {
  onchange(this: Block, event: BaseEvent) {
    if (this.is_in_flyout || !is_choice(event, this, 'sprite')) return;
    if (VARIABLE_ID.test(this.get_field_value('attribute') ?? '')) {
      this.set_field_value('attribute', '0');
    }
  },
};

/** An actor that clones itself whenever it starts as a clone would never end. */
const no_endless_clones = {
  onchange(this: Block, { kind }: BaseEvent) {
    const { MOVE, CHANGE, CREATE } = I.BlockEventType;
    if (this.is_in_flyout || (kind !== MOVE && kind !== CHANGE && kind !== CREATE)) return;
    const original = this.get_field_value('sprite');
    const clones_itself = original === '__self' || original === provider().get_current_entity();
    this.set_disabled(clones_itself && this.find_around(({ type }) => type === 'start_as_a_mirror') !== null);
  },
};

export function register_reactions() {
  const { extensions } = Plyk;
  extensions.register_mixin(
    'set_effect_value',
    number_beside('scope', 'val', 10, (effect) => effect_ranges[effect] ?? PERCENT),
  );
  extensions.register_mixin(
    'set_pen_property_value',
    number_beside('scope', 'val', 50, (property) => (property === 'hue' ? COLOUR_CIRCLE : PERCENT)),
  );
  extensions.register_mixin(
    'set_volume_or_rate',
    number_beside('audio_key', 'audio_value', 100, (key) => (key === 'rate' ? { min: 5, max: 400 } : PERCENT)),
  );
  extensions.register_mixin('get_property_constain', property_of_another);
  extensions.register_mixin('disable_clone_self_in_start_as_mirror', no_endless_clones);
  extensions.register('replace_dropdown_text', function () {
    const operator = this.get_field('OP');
    if (operator instanceof FieldDropdown) {
      operator.get_text = () => operator_signs[operator.get_value() as keyof typeof operator_signs] ?? '?';
    }
  });
}
