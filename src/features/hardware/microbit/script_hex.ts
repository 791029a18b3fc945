/** Only for `microbit_repl.ts`: a script inside MicroPython's hex file, where the firmware finds it at 0x3E000. */
import { hex_digits } from '#app/utils/texts.ts';
import { checksum_of, read_record, SCRIPT_PLACEHOLDER } from '../devices/intel_hex.ts';

/**
 * An Intel HEX record of type 04: it sets the upper half of the address to 0x0003, so that 0xE000
 * in the records after it means 0x3E000.
 */
const UPPER_ADDRESS_RECORD = ':020000040003F7';
const SCRIPT_ADDRESS = 0xe000;
const RECORD_BYTES = 16;
/**
 * That is 512 records. The last one starts at 0xFFF0, so the addresses never outgrow their 16
 * bits.
 */
const LONGEST_BLOCK = 8192;
/** "MP" and the script's length. */
const HEADER_BYTES = 4;

function write_record(address: number, data: Uint8Array) {
  const bytes = [data.length, address >> 8, address & 0xff, 0, ...data];
  return `:${hex_digits([...bytes, checksum_of(bytes)])}`.toUpperCase();
}

export function getHexFile(firmware: string, script: string) {
  const bytes = new TextEncoder().encode(script);
  // At least one zero byte ends the script.
  const record_count = Math.floor((HEADER_BYTES + bytes.length) / RECORD_BYTES) + 1;
  // The longest script that passes has 8187 bytes: with the header 8191, which leaves one zero
  // byte in record 512.
  if (record_count * RECORD_BYTES > LONGEST_BLOCK) throw new RangeError('Too long');
  const block = new Uint8Array(record_count * RECORD_BYTES);
  // The length counts UTF-8 bytes, not characters, low byte first: 300 is written as 0x2C, 0x01.
  block.set([0x4d, 0x50, bytes.length & 0xff, bytes.length >> 8, ...bytes]);
  const records = Array.from({ length: record_count }, (_, index) => {
    const offset = index * RECORD_BYTES;
    return write_record(SCRIPT_ADDRESS + offset, block.subarray(offset, offset + RECORD_BYTES));
  });
  return firmware.replace(SCRIPT_PLACEHOLDER, records.join('\n'));
}

export function extractScript(hex: string) {
  const lines = hex.trim().split(/\r?\n/);
  const start = lines.lastIndexOf(UPPER_ADDRESS_RECORD);
  if (start < 1) return '';
  const records = lines.slice(start + 1, -2).filter((line) => line !== SCRIPT_PLACEHOLDER);
  // Undoes write_record: four bytes in front (length, two of address, type) and the checksum
  // behind are cut from each record, then the block's own header once.
  const bytes = records.flatMap((line) => read_record(line).slice(4, -1)).slice(HEADER_BYTES);
  return new TextDecoder().decode(Uint8Array.from(bytes)).replace(/\0+$/, '');
}
