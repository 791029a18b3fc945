import { get_browser, os_kind, safari_version } from '#app/device/device_detect.ts';

/** Splits off the last ending, if it is one: "game.tpx4" gives `game` and `tpx4`. */
export function split_file_name(name: string): { file_name: string; file_type?: string } {
  const ending = name.match(/\.([A-Za-z0-9]+)$/);
  return ending ? { file_name: name.slice(0, ending.index), file_type: ending[1] } : { file_name: name };
}

export const file_extension = (name: string) => (name.includes('.') ? name.slice(name.lastIndexOf('.') + 1) : '');

export const is_image_file_name = (name: string) => /\.(gif|jpg|jpeg|tiff|png|svg)$/i.test(name);

export const is_audio_file_name = (name: string) => /\.(mp3|wav)$/i.test(name);

/** Sorts dropped files: the last project, all packages of actors and scenes, and the others. */
export function classify_project_files(files: File[]) {
  const sorted: { tpx_file?: File; tpxp_file: File[]; non_tpx_files: File[] } = { tpxp_file: [], non_tpx_files: [] };
  for (const file of files) {
    if (/\.tpxp4?$/i.test(file.name)) sorted.tpxp_file.push(file);
    else if (/\.tpx4?$/i.test(file.name)) sorted.tpx_file = file;
    else sorted.non_tpx_files.push(file);
  }
  return sorted;
}

export function classify_python_files(files: File[]) {
  return {
    py_file: files.findLast((file) => file.name.endsWith('.py')),
    non_py_files: files.filter((file) => !file.name.endsWith('.py')),
  };
}

/** File systems take names of 255 bytes; a character has up to four, and the browser adds some of its own. */
const MAX_NAME_LENGTH = 50;

function shorten_file_name(name: string) {
  const { file_name, file_type } = split_file_name(name);
  return [...file_name].slice(0, MAX_NAME_LENGTH).join('') + (file_type ? `.${file_type}` : '');
}

/** Saves the text by a link that is clicked. Tells whether the browser can do so. */
export function download_json_file(name: string, text: string) {
  const is_old_safari = get_browser() === 'Safari' && Number(safari_version()) < 10;
  if (is_old_safari || os_kind() === 'ios') return false;
  download_file(name, new Blob([text], { type: 'application/json' }));
  return true;
}

export function download_file(name: string, file: Blob) {
  const link = document.createElement('a');
  link.href = URL.createObjectURL(file);
  link.download = shorten_file_name(name);
  link.click();
  setTimeout(() => URL.revokeObjectURL(link.href));
}
