import { type BlockShowState, TOOLBOX_SWITCHES, type ToolboxSwitch } from '#document/project_document.ts';

/** Documents carry these too; they switch nothing. */
const WITHOUT_CATEGORY: ToolboxSwitch[] = ['lang', 'cellphone', 'pen'];

/** The switches of the extension categories, all off. */
export const default_toolbox_show_state = () =>
  ({
    current_type: '',
    ...Object.fromEntries(
      TOOLBOX_SWITCHES.filter((name) => !WITHOUT_CATEGORY.includes(name)).map((name) => [name, false]),
    ),
  }) as BlockShowState;
