import { two_digits } from '#app/utils/texts.ts';

/** Seconds. */
export const MAX_TIME = 60;
const START_COUNT_DOWN_TIME = 10;

type LookUp = (id: string) => string;

/** "Record0905" for a take that ends at 9:05. */
export const take_name = (end: Date, text: LookUp) =>
  `${text('sidebar/record')}${two_digits(end.getHours())}${two_digits(end.getMinutes())}`;

/** The time of the take; towards the end of a recording, how much is left. */
export function time_label(seconds: number, is_recording: boolean, language: string, text: LookUp) {
  const left = MAX_TIME - seconds;
  if (!is_recording || left > START_COUNT_DOWN_TIME) return `00:${two_digits(seconds)}`;
  const unit = text(`dialog/recording_dialog/${left === 1 ? 'second' : 'seconds'}`).trim();
  const tip = text('dialog/recording_dialog/tips_when_time_less_than_10s');
  if (language === 'en') return `${left} ${unit} ${tip}`;
  return [tip, left, unit].join(language === 'fr' ? ' ' : '');
}
