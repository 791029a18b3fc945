/** What stands in a menu. There are older and newer ways to write an option down. */

/** An image beside or instead of an option's text. Sizes in px. */
export type OptionIcon = { src: SVGElement | string; width?: number; height?: number; margin_right?: number };

export type DropdownOption =
  | { type: 'basic'; text: string; value: string; icon?: OptionIcon; enabled?: boolean }
  | { type: 'group'; name: string; options: DropdownOption[] }
  | { type: 'line' }
  | [text: string, value: string, icon?: OptionIcon];

export type Choice = { text: string; value: string; icon?: OptionIcon; enabled?: boolean };

/** The option as something to choose; undefined for groups and lines. */
export function read_choice(option: DropdownOption): Choice | undefined {
  if (!Array.isArray(option)) return option.type === 'basic' ? option : undefined;
  const [text, value, icon] = option;
  return { text, value, ...(icon && { icon }) };
}

/** The first choice that fits, out of groups and lines. */
export function find_choice(options: DropdownOption[], fits: (choice: Choice) => boolean): Choice | undefined {
  for (const option of options) {
    const choice = read_choice(option);
    if (choice && fits(choice)) return choice;
    const inner = 'options' in option ? find_choice(option.options, fits) : undefined;
    if (inner) return inner;
  }
  return undefined;
}

/** Everything that can be chosen, out of groups and lines. */
export function list_choices(options: DropdownOption[]): Choice[] {
  return options.flatMap((option): Choice[] => {
    const choice = read_choice(option);
    return choice ? [choice] : 'options' in option ? list_choices(option.options) : [];
  });
}

/** The choices by their values; nothing yet for a list that was read once. */
const known_lists = new WeakMap<DropdownOption[], Map<string, Choice> | undefined>();

/** The choice with this value. Thousands of blocks may share a list, so that it is searched only the first time. */
export function choice_of(options: DropdownOption[], value: string): Choice | undefined {
  const known = known_lists.get(options);
  if (known) return known.get(value);
  if (!known_lists.has(options)) {
    known_lists.set(options, undefined);
    return find_choice(options, (choice) => choice.value === value);
  }
  // Of several with the same value the first one counts.
  const choices = list_choices(options).reverse();
  const by_value = new Map(choices.map((choice) => [choice.value, choice]));
  known_lists.set(options, by_value);
  return by_value.get(value);
}
