import { two_digits } from '#app/utils/texts.ts';
import { time_since } from '#app/utils/time_since.ts';

/** What the save button tells of the last save: a message id and what it is about. */
export function last_save_text(saved_at: number): [id: string, values?: Record<string, string | number>] {
  const { min_before, hour_before, day_before } = time_since(saved_at);
  if (!day_before && !hour_before && !min_before) return ['header/save'];
  const date = new Date(saved_at);
  if (day_before === 3) {
    const day = [date.getFullYear(), date.getMonth() + 1, date.getDate()].join('-');
    return ['save_icon/last_save_by_date', { date: day }];
  }
  if (day_before === 2 || (day_before === 1 && hour_before >= 6)) {
    const min = two_digits(date.getMinutes());
    return ['save_icon/last_save_by_day', { day: day_before, hour: date.getHours() || '00', min }];
  }
  if (day_before === 0 && hour_before === 0 && min_before === 1) return ['save_icon/just_save'];
  return ['save_icon/last_save_by_hour', { hour: hour_before, min: min_before - day_before }];
}
