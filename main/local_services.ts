import { dialog } from 'electron';
import { claim_folder, data_folder, FolderInUse, release_folder } from '../services/claim_folder.ts';
import { LOOPBACK } from '../services/port.ts';
import { start_services } from '../services/server.ts';
import { PAGE_FOLDER } from './local_files.ts';
import { in_own_language, type Text } from './own_language.ts';

const CODE: Text = { en: 'Verification code', zh: '验证码', 'zh-TW': '驗證碼', fr: 'Code de vérification' };
const IN_USE: Text = {
  en: 'Your accounts and cloud projects are open on another computer. Close Tavlon there and start it again here. Until then it works offline.',
  zh: '你的账号和云端作品正在另一台电脑上使用。请在那台电脑上关闭程序，再重新打开这里的程序。在此之前只能离线使用。',
  'zh-TW':
    '你的賬號和雲端作品正在另一台電腦上使用。請在那台電腦上關閉程序，再重新打開這裡的程序。在此之前只能離線使用。',
  fr: 'Vos comptes et vos projets du cloud sont ouverts sur un autre ordinateur. Fermez Tavlon là-bas, puis relancez-le ici. En attendant, il fonctionne hors ligne.',
};
const UNAVAILABLE: Text = {
  en: 'Accounts and cloud projects are not available now. Tavlon works offline; save your project to a file.',
  zh: '账号和云端作品暂时无法使用。程序可以离线使用，请把作品保存到本地文件。',
  'zh-TW': '賬號和雲端作品暫時無法使用。程序可以離線使用，請把作品保存到本地文件。',
  fr: 'Les comptes et les projets du cloud sont indisponibles. Tavlon fonctionne hors ligne : enregistrez votre projet dans un fichier.',
};
const DAMAGED: Text = {
  en: 'The accounts and cloud projects on this computer were damaged. All that could still be read is there again, and the damaged file has been kept. Projects saved in files are not affected.',
  zh: '这台电脑上的账号和云端作品已损坏。能读取的内容都已恢复，损坏的文件也已保留。保存在本地文件中的作品不受影响。',
  'zh-TW':
    '這台電腦上的賬號和雲端作品已損壞。能讀取的內容都已恢復，損壞的文件也已保留。保存在本地文件中的作品不受影響。',
  fr: "Les comptes et les projets du cloud de cet ordinateur ont été endommagés. Tout ce qui reste lisible a été récupéré, et le fichier endommagé a été conservé. Les projets enregistrés dans des fichiers n'ont rien.",
};

/** Nothing answers there, so the page starts in its offline mode. */
const NO_SERVICES = 'http://127.0.0.1:0';

const tell = (message: string, detail: string) => void dialog.showMessageBox({ title: 'Tavlon', message, detail });

const show_code = (phone_number: string, code: string) => tell(code, `${in_own_language(CODE)} · ${phone_number}`);

async function start(folder: string) {
  const claim = await claim_folder(folder);
  if ('url' in claim) {
    if (new URL(claim.url).hostname === LOOPBACK) return claim.url;
    // The window could sign in there, but would keep no cookie.
    throw new Error(`Tavlon is open for everybody in this network. Use it in a browser, at ${claim.url}`);
  }
  try {
    const options = { folder, pages: [PAGE_FOLDER], deliver_code: show_code };
    const { url, damaged_file } = start_services(claim.server, options);
    if (damaged_file) tell(in_own_language(DAMAGED), damaged_file);
    return url;
  } catch (error) {
    await release_folder(claim);
    throw error;
  }
}

/**
 * Starts the local services in this process, unless they run already or TAVLON_SERVICES names others. Gives their URL.
 * The editor opens without them, too.
 */
export async function ensure_services() {
  if (process.env.TAVLON_SERVICES) return process.env.TAVLON_SERVICES;
  return start(data_folder()).catch((error: Error) => {
    tell(in_own_language(error instanceof FolderInUse ? IN_USE : UNAVAILABLE), error.message);
    return NO_SERVICES;
  });
}
