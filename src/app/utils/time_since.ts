const DAY = 86_400_000;

/** How long ago a time (ms) was: hours and the minutes over them, and calendar days, of which 3 means "more than 2". */
export function time_since(ms: number) {
  const now = Date.now();
  if (!ms || ms > now) return { min_before: 0, hour_before: 0, day_before: 0 };
  const seconds = (now - ms) / 1000;
  const midnight = new Date(now).setHours(0, 0, 0, 0);
  return {
    min_before: Math.ceil((seconds % 3600) / 60),
    hour_before: Math.floor(seconds / 3600),
    day_before: [midnight, midnight - DAY, midnight - 2 * DAY].filter((start) => ms < start).length,
  };
}
