export const PICTURE_FILES = 'image/gif,image/jpeg,image/jpg,image/png,image/bmp,image/svg+xml';

/** Lets the user choose files of this computer. */
export function choose_files(accept: string, on_choose: (files: File[]) => void, multiple = true) {
  const input = document.createElement('input');
  input.type = 'file';
  input.multiple = multiple;
  input.accept = accept;
  input.onchange = () => on_choose([...(input.files ?? [])]);
  input.click();
}
