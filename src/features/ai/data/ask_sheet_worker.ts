import { get_language } from '#app/i18n/i18n_core.ts';
import { TableTooLarge } from './sheet.ts';
import type { SheetAnswer, SheetForms, SheetRequest } from './sheet_worker.ts';

/** Of CSV files that are not in UTF-8, by the editor's language. */
const system_encodings: Record<string, string> = { tw: 'big5', fr: 'windows-1252' };

/** Reads a spreadsheet beside the page, which a large one would freeze. Rejects when it can't, or once it is aborted. */
export function ask_sheet_worker<Form extends keyof SheetForms>(file: File, form: Form, signal?: AbortSignal) {
  const worker = new Worker(new URL('./sheet_worker.ts', import.meta.url), { type: 'module' });
  const request: SheetRequest = { file, form, system_encoding: system_encodings[get_language()] ?? 'gb18030' };
  return new Promise<SheetForms[Form]>((resolve, reject) => {
    worker.onmessage = ({ data }: MessageEvent<SheetAnswer>) => {
      if ('content' in data) resolve(data.content as SheetForms[Form]);
      else reject(data.is_too_large ? new TableTooLarge() : new Error(data.error));
    };
    worker.onerror = reject;
    signal?.addEventListener('abort', reject);
    worker.postMessage(request);
  }).finally(() => worker.terminate());
}
