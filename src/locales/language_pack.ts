/** Texts by message id. */
export type Messages = Record<string, string>;

/** Block texts; `WEEK` is the one entry that is a table itself: the weekdays, "0" being Sunday. */
export type BlockMessages = Record<string, string | Messages>;

/** All texts of one language. Every pack holds the same ids, listed in catalogue.json. */
export interface LanguagePack {
  ai_lab: Messages;
  audio: Messages;
  cloud_variables: Messages;
  velmora_ai: Messages;
  default_blocks: { blockly: BlockMessages; tavlon: Messages };
  default_functions: Messages;
  hardware: Messages;
  midi_painter: Messages;
  painter2: Messages;
  theatre: Messages;
  runtime_error: Messages;
  blockly: Messages;
  tavlon: Messages;
}
