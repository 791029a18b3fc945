export const IMAGE_FILES = 'image/gif,image/jpeg,image/jpg,image/png,image/bmp,image/svg+xml';

/** An input that is not in the page could be collected before its dialog answers. */
const waiting = new Set<HTMLInputElement>();

/** Firefox calls WAV files by an older name. */
const with_usual_type = (file: File) =>
  file.type === 'audio/x-wav' ? new File([file], file.name, { type: 'audio/wav' }) : file;

/** Lets the user choose files of this computer. */
export function choose_files(accept: string, on_choose: (files: File[]) => void, multiple = true) {
  const input = document.createElement('input');
  input.type = 'file';
  input.multiple = multiple;
  input.accept = accept;
  input.oncancel = () => waiting.delete(input);
  input.onchange = () => {
    waiting.delete(input);
    on_choose([...(input.files ?? [])].map(with_usual_type));
  };
  waiting.add(input);
  input.click();
}
