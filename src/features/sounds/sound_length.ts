/** Seconds. An MP3 file ends up to this much after the sound that it was made from. */
const MP3_PADDING = 0.08;

/** The length that users read: whole seconds, rounded up. */
export const whole_seconds = (duration: number) => duration && Math.max(1, Math.ceil(duration - MP3_PADDING));
