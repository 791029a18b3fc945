import { app, dialog } from 'electron';
import { claim_port, data_folder } from '../services/port.ts';
import { start_services } from '../services/server.ts';
import { PAGE_FOLDER } from './local_files.ts';

const CODE_LABELS: Record<string, string> = { zh: '验证码', 'zh-TW': '驗證碼', fr: 'Code de vérification' };

function show_code(phone_number: string, code: string) {
  const language = app.getLocale();
  const label = CODE_LABELS[language] ?? CODE_LABELS[language.slice(0, 2)] ?? 'Verification code';
  void dialog.showMessageBox({ title: 'Tavlon', message: code, detail: `${label} · ${phone_number}` });
}

/** Starts the local services in this process, unless they run already or TAVLON_SERVICES names others. Gives their URL. */
export async function ensure_services() {
  if (process.env.TAVLON_SERVICES) return process.env.TAVLON_SERVICES;
  const folder = data_folder();
  const { url, server } = await claim_port(folder);
  if (server) start_services(server, { folder, pages: [PAGE_FOLDER], deliver_code: show_code });
  return url;
}
