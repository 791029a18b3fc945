import { read_sheet } from './read_sheet.ts';
import { type Sheet, sheet_to_arr, TableTooLarge } from './sheet.ts';

export type SheetForms = { sheet: Sheet; rows: (string | number)[][] };
export type SheetRequest = { file: File; form: keyof SheetForms; system_encoding: string };
export type SheetAnswer = { content: SheetForms[keyof SheetForms] } | { error: string; is_too_large: boolean };

async function answer({ file, form, system_encoding }: SheetRequest): Promise<SheetAnswer> {
  try {
    const sheet = await read_sheet(file, system_encoding);
    return { content: form === 'rows' ? sheet_to_arr(sheet) : sheet };
  } catch (error) {
    return { error: String(error), is_too_large: error instanceof TableTooLarge };
  }
}

self.onmessage = async ({ data }: MessageEvent<SheetRequest>) => self.postMessage(await answer(data));
