import type { ToolboxSwitch } from '#document/project_document.ts';

export type Category = {
  /** What reports call it. */
  report: string;
  /** What the report of its removal calls it, where that differs; without a text there is none. */
  removal_report?: string;
  /** Keys of its name and its colour. */
  message: string;
  colour: string;
  /** Symbol of an icon sprite. */
  icon: string;
  /** Its page in the help book. */
  help_page?: string;
  /** By this kind the engine asks for the content of the flyout; a kind that nobody answers for shows the blocks here. */
  flyout?: string;

  /** Block types, in groups with a gap between them. */
  blocks: string[][];
  /** For the scripts of scenes, where they differ. */
  scene_blocks?: string[][];
  /** Those that the project itself fills in: the attributes that an example has. */
  made_blocks?: Record<string, () => Record<string, string>>;
  /** Those for which the maker's services do the work. */
  online_blocks?: string[];
  /** The same for the whole category. */
  online_only?: true;
  /** Scenes cannot do it: they show the category grey, with a word why. */
  not_in_scenes?: true;
  /** Its blocks make sense only together, so the search finds none of them. */
  not_searched?: true;
  /** The images stand large on its blocks. */
  has_large_images?: true;

  /** The project's switch that turns an extension on; the categories without one are always there. */
  shown_by?: ToolboxSwitch;
  /** Of an extension, from the top. Without one it stands at the end. */
  place?: number;
  /** The same in the lists that files carry for older programs. */
  place_in_files?: number;
  is_board?: true;
  /** Only older projects use it: its blocks run, but the toolbox offers them no more. */
  is_retired?: true;
  /** What it keeps lies outside the document: a co-edited work cannot have it. */
  not_shareable?: true;
  /** Switches that go on together, and the key of their common name. */
  family?: { message: string; switches: ToolboxSwitch[] };
};
