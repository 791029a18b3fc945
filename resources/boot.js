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
}
