/** "#" and two digits for each channel of 0 to 255. */
export const rgb_to_hex = (...channels: [red: number, green: number, blue: number]) =>
  `#${channels.map((channel) => channel.toString(16).padStart(2, '0')).join('')}`;
