/** What a teacher ticks in the toolbox manager. A category is shown as long as one of its blocks is. */

/** Category key -> block type -> whether the class sees it. */
type ToolboxChoice = Record<string, Record<string, boolean>>;

/** As a project stores it: category keys, and block types of the other categories. */
type HiddenLists = { toolbox: string[]; blocks: string[] };

const each = (types: string[], is_shown: (type: string) => boolean) =>
  Object.fromEntries(types.map((type) => [type, is_shown(type)]));

/** `whitelist`: category key -> the types that can be hidden. */
export const choice_of = (whitelist: Record<string, string[]>, hidden: HiddenLists): ToolboxChoice =>
  Object.fromEntries(
    Object.entries(whitelist).map(([key, types]) => [
      key,
      each(types, (type) => !hidden.toolbox.includes(key) && !hidden.blocks.includes(type)),
    ]),
  );

export function category_tick(choice: ToolboxChoice, key: string): boolean | 'mixed' {
  const ticks = Object.values(choice[key] ?? {});
  return ticks.every(Boolean) || (ticks.some(Boolean) && 'mixed');
}

/** A mixed mark counts as not ticked. */
export function toggle_category(choice: ToolboxChoice, key: string): ToolboxChoice {
  const is_shown = category_tick(choice, key) !== true;
  return { ...choice, [key]: each(Object.keys(choice[key] ?? {}), () => is_shown) };
}

export const toggle_block = (choice: ToolboxChoice, key: string, type: string): ToolboxChoice => ({
  ...choice,
  [key]: { ...choice[key], [type]: !choice[key]?.[type] },
});

export function hidden_lists_of(choice: ToolboxChoice): HiddenLists {
  const toolbox = Object.keys(choice).filter((key) => category_tick(choice, key) === false);
  const blocks = Object.entries(choice)
    .filter(([key]) => !toolbox.includes(key))
    .flatMap(([, ticks]) => Object.keys(ticks).filter((type) => !ticks[type]));
  return { toolbox, blocks };
}
