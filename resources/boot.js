// Runs while the editor's own files are still on their way.
window.tavlon_is_ide = true;
{
  const chinese = navigator.language.slice(0, 2) === 'zh';
  const loading = document.getElementById('loading-text');
  const offline = document.getElementById('offline-text');
  const show = (text) => {
    loading.textContent = `\u00a0\u00a0${text}`;
  };
  show(chinese ? '努力加载程序中...' : 'Loading program...');
  offline.textContent = chinese ? '离线打开' : 'Offline Open';
  // Only the desktop application has an offline mode.
  offline.hidden = !navigator.userAgent.toLowerCase().includes('electron_for_tavlon4');
  window.switch_mode = () => {
    window.use_offline_mode = true;
    show(chinese ? '正在进入“离线模式”...' : 'Opening in offline mode...');
    offline.remove();
  };
  offline.addEventListener('click', window.switch_mode);
  // Safari gives a failed preload to every later import, even after a reload, until a fetch takes its place.
  const forget_failures = () => {
    for (const { href } of document.querySelectorAll('[rel=modulepreload]')) fetch(href).catch(() => {});
  };
  window.addEventListener('error', ({ target }) => target.type === 'module' && forget_failures(), true);
  window.addEventListener('vite:preloadError', forget_failures);
  // Of what the editor needs, browsers got these last.
  if (!Intl.Segmenter || !AbortSignal.any) {
    // Its own files may run all the same, and would draw over the reason.
    document.getElementById('root').remove();
    const reason = chinese
      ? '浏览器版本太旧，请使用 Chrome 或 Edge 120、Firefox 125、Safari 17.4 或更新的版本。'
      : 'This browser is too old. Tavlon needs Chrome or Edge 120, Firefox 125, Safari 17.4, or newer.';
    document.querySelector('.tavlon-loader-content').innerHTML =
      `<img src="./asset/loading/sorry.svg" width="304" height="164" alt="" /><p>${reason}</p>`;
  }
}
