import { type ConverterTable, statement } from '#blocks/generators/converter_table.ts';

/** A project has one video at most, so the text does not name it. */
const video = () => "'?'";

export const video_converters: ConverterTable = {
  play_video: statement('play_video', video),
  play_video_until_end: statement('play_video_and_wait', video),
  continue_pause_video: statement('{option}_play_video', video),
  show_hide_video: statement('{display}_video', video),
};
