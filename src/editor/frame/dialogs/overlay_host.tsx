import { useAppSelector } from '#app/store/app_store.ts';
import { BlockWidgetHost } from '#blocks/engine/fields/block_widget_host.tsx';
import { ConfirmDialog } from '#ui_kit/dialogs/confirm_dialog.tsx';
import { ContextMenuHost } from '#ui_kit/menus/context_menu_host.tsx';
import { SnackbarContainer } from '#ui_kit/notices/snackbar_container.tsx';
import { ToastContainer } from '#ui_kit/notices/toast_container.tsx';
import { Overlays } from '#ui_kit/overlays.tsx';
import { LoaderHost } from '../loaders/loader_host.tsx';
import { DialogHost } from './dialog_host.tsx';

/** Every layer above the editor. Later ones lie above earlier ones. */
export function OverlayHost() {
  const is_asking = useAppSelector((state) => state.dialog_state.display.confirm);
  const has_context_menu = useAppSelector(
    (state) => state.context_menu_state.is_show && !state.tutorial_state.guide_v2,
  );
  const is_loading = useAppSelector((state) => state.loader_state.is_show);
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: only keeps drags away from the page below
    <div onDragStart={(event) => event.preventDefault()} onDragEnter={(event) => event.preventDefault()}>
      <Overlays place="page" />
      {is_loading && <LoaderHost />}
      <BlockWidgetHost />
      <DialogHost />
      {is_asking && <ConfirmDialog />}
      {has_context_menu && <ContextMenuHost />}
      <SnackbarContainer />
      <ToastContainer />
    </div>
  );
}
