import type { ToolboxSwitch } from '#document/project_document.ts';

export type Category = {
  /** What reports call it. */
  report: string;
  /** Keys of its name and its colour. */
  message: string;
  colour: string;
  /** Symbol of the editor's icons. */
  icon: string;
  /** By this kind the engine asks for the content of the flyout; a kind that nobody answers for shows the blocks here. */
  flyout?: string;
  is_board?: true;
  /** The project's switch that turns an extension on. */
  shown_by?: ToolboxSwitch;
  /** Only older projects use it: its blocks run, but the toolbox offers them no more. */
  is_retired?: true;
  /** Its name in saved orders, where that is not its key. */
  saved_as?: string;
  /** Block types, in groups with a gap between them. */
  blocks: string[][];
  /** For the scripts of scenes, where they differ. */
  scene_blocks?: string[][];
  /** The maker's services do the work. */
  online_only?: true;
  /** Scenes cannot do it: they show the category grey, with a word why. */
  not_in_scenes?: true;
};
