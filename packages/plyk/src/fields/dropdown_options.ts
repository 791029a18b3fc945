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

/** Everything that can be chosen, out of groups and lines. */
export function list_choices(options: DropdownOption[]): Choice[] {
  return options.flatMap((option): Choice[] => {
    const choice = read_choice(option);
    return choice ? [choice] : 'options' in option ? list_choices(option.options) : [];
  });
}
