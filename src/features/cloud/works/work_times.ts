/*
 * Turns dates into short local-time texts, from plain day and clock formats to the label that
 * tells when a work was last changed. The label is relative for a recent change and otherwise
 * joins a day to a clock time made by the smaller formatters. Translated words come from the
 * caller's text function.
 */
import { two_digits } from '#app/utils/texts.ts';

const [MINUTE, HOUR] = [60_000, 3_600_000];

/** 2023/7/4 */
export const format_day = (date: Date) => `${date.getFullYear()}/${date.getMonth() + 1}/${date.getDate()}`;

/** 9:05 */
export const format_time = (date: Date) => `${date.getHours()}:${two_digits(date.getMinutes())}`;

/** 9:05:30 */
export const format_seconds = (date: Date) => `${format_time(date)}:${two_digits(date.getSeconds())}`;

/** How long ago within six hours of today, else the day and the time. `updated_time` is in seconds. */
export function format_update_time(
  date_desc: string,
  updated_time: number,
  text: (id: string, values?: Record<string, number>) => string,
) {
  const date = new Date(updated_time * 1000);
  // A timestamp ahead of this computer's clock would give a negative age, so it counts as zero.
  const age = Math.max(0, Date.now() - date.getTime());
  if (date_desc === 'Today' && age <= 6 * HOUR) {
    const [hours, minutes] = [Math.floor(age / HOUR), Math.floor((age % HOUR) / MINUTE)];
    // An age of 20 seconds reads as 1 minute, while exactly 2 hours keeps its 0 minutes.
    return ` ${text('project/updated_ago', { hours, minutes: hours ? minutes : minutes || 1 })}`;
  }
  const day = ['Today', 'Yesterday', 'TDBY'].includes(date_desc) ? text(`project/${date_desc}`) : format_day(date);
  return `${day} ${format_time(date)}`;
}
