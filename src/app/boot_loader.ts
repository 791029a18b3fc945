const loader = document.getElementById('tavlon-loader-wrap');
const loading_text = document.getElementById('text');

/** Where a loader of the editor shows how far it is: in the boot page's loader, under its image. */
export const boot_loader_place = loading_text?.parentElement ?? document.body;

/** Lets the boot page's loader cover the editor while a project loads: the first one, and each later one. */
export function keep_boot_loader() {
  if (!loader || !loading_text) return;
  loading_text.hidden = true;
  if (!loader.isConnected) document.body.append(loader);
}

export function remove_boot_loader() {
  loader?.remove();
}

const texts = {
  settings: {
    en: 'Tavlon could not start, because its settings did not load. Check the network and try again.',
    zh: '设置加载失败，程序无法启动。请检查网络后重试。',
  },
  program: {
    en: 'Tavlon could not start, because a part of it did not load. Check the network and try again.',
    zh: '部分内容加载失败，程序无法启动。请检查网络后重试。',
  },
};

/** Says on the boot page why the editor does not come. No language pack may have loaded yet. */
export function show_start_problem(what: keyof typeof texts) {
  if (!loading_text) return;
  const is_chinese = navigator.language.startsWith('zh');
  const again = document.createElement('button');
  again.textContent = is_chinese ? '重试' : 'Try again';
  again.addEventListener('click', () => location.reload());
  const reason = document.createElement('p');
  reason.textContent = texts[what][is_chinese ? 'zh' : 'en'];
  loading_text.replaceChildren(reason, again);
  loader?.querySelector('img')?.setAttribute('src', './asset/loading/sorry.svg');
}
