/** The ".vxmid" file: a piece as JSON, whose header name is tagged with a prefix and a query. */
import { read_sounds } from '#files/load/read_pieces.ts';
import { INIT_NAME, parse, type RawMidi } from './piece.ts';

const MIDI_NAME_PREFIX = 'vlmo-midi_';

export const tag_name = ({ header, obb, inst }: RawMidi, mode: number) =>
  encodeURIComponent(`${MIDI_NAME_PREFIX}${header.name}?obb=${obb}&inst=${inst}&mode=${mode}`);

export function read_tagged_name(tagged: string) {
  const text = decodeURIComponent(tagged);
  const [base = ''] = text.split('?');
  return { name: base.replaceAll(MIDI_NAME_PREFIX, '') || INIT_NAME, ...read_sounds(text) };
}

export function write_vxmid(piece: RawMidi, mode: number) {
  const { header, tracks, duration, inst, obb } = piece;
  return JSON.stringify({ header: { ...header, name: tag_name(piece, mode) }, tracks, duration, inst, obb, mode });
}

/** Nothing for another program's file. Throws for a piece that cannot be played. */
export function read_vxmid(text: string) {
  const { mode, ...piece }: RawMidi & { mode?: unknown } = JSON.parse(text);
  if (!piece.header.name.startsWith(MIDI_NAME_PREFIX)) return undefined;
  const { name, ...tagged } = read_tagged_name(piece.header.name);
  const { inst, obb } = parse({ ...tagged, ...(piece as Omit<RawMidi, 'inst' | 'obb'>) });
  const data: RawMidi = { ...piece, header: { ...piece.header, name }, inst, obb };
  return { data, mode: Number(mode) === 1 ? 1 : 0 };
}
