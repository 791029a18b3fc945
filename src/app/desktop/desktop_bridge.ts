import { app_store } from '#app/store/app_store.ts';
import type { FsHelper, IpcRenderer } from '#main/desktop_api.ts';

declare global {
  interface Window {
    /** Both are there in the desktop window only. */
    desktop_shell?: { ipc_renderer: IpcRenderer; get_file_path(file: File): string };
    FS?: FsHelper;
  }
}

export const get_ipc_renderer = () => window.desktop_shell?.ipc_renderer;

export const get_fs_helper = () => window.FS;

/** Where a file lies that the user has chosen or dropped. */
export const get_file_path = (file: File) => window.desktop_shell?.get_file_path(file) || undefined;

export const is_desktop_app = () => navigator.userAgent.toLowerCase().includes('electron_for_tavlon4');

export const is_desktop_offline_mode = () =>
  is_desktop_app() && app_store.get_state().common_state.ui_cfg?.mode === 'tavlon4_desktop_offline';
