const END_RECORD = ':00000001FF';
/** Where MicroPython's file takes a script. */
export const SCRIPT_PLACEHOLDER = ':'.repeat(43);

export const checksum_of = (bytes: number[]) => -bytes.reduce((sum, byte) => sum + byte, 0) & 0xff;

/** A record's bytes: length, address (two), type, data and checksum. */
export const read_record = (line: string) =>
  (line.slice(1).match(/../g) ?? []).map((pair) => Number.parseInt(pair, 16));

function is_record(line: string) {
  if (line === SCRIPT_PLACEHOLDER) return true;
  if (!/^:([\da-f]{2}){5,}$/i.test(line)) return false;
  const bytes = read_record(line);
  return bytes[0] === bytes.length - 5 && checksum_of(bytes) === 0;
}

export function is_intel_hex(text: string) {
  const lines = text.trim().split(/\r?\n/);
  return lines.length > 1 && lines.at(-1)?.toUpperCase() === END_RECORD && lines.every(is_record);
}
