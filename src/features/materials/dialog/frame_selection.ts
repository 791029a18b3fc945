/** Picking frames of one material. A selection is their indexes in the order of the picks; `room` is how many fit. */

export type SelectionChange = { selection: number[]; is_limited: boolean };

export function toggle_frame(selection: number[], index: number, room: number): SelectionChange {
  if (selection.includes(index)) return { selection: selection.filter((one) => one !== index), is_limited: false };
  const is_limited = selection.length >= room;
  return { selection: is_limited ? selection : [...selection, index], is_limited };
}

/** All frames or none; where not all fit, as many as do. */
export function toggle_all_frames(selection: number[], count: number, room: number): SelectionChange {
  const all = Array.from({ length: count }, (_frame, index) => index);
  if (count > room) return { selection: [...new Set([...selection, ...all])].slice(0, room), is_limited: true };
  return { selection: selection.length === count ? [] : all, is_limited: false };
}
