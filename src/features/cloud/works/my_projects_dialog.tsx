/** Nothing in the editor opens this dialog. Users see their works in `my_works_dialog.tsx`. */
import { useEffect, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { ZuiDialog } from '#ui_kit/dialogs/zui_dialog.tsx';
import { is_second_press } from '#ui_kit/double_click.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { DialogFrame } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { open_work } from './open_work.ts';
import { PlaceholderImage } from './placeholder_image.tsx';
import { type SharedWork, ShareQrTooltip } from './share_qr_tooltip.tsx';
import { useWorkList } from './use_work_list.ts';
import { WorkCard } from './work_card.tsx';
import { change_work, PublishedStatus, type WorkListItem, WorkVersionFilter } from './work_list_api.ts';

const DIALOG = 'manage_project';
const PAGE_SIZE = 12;
/**
 * One object for the life of the module. useWorkList starts again whenever it gets a new filter
 * object, so a literal written inside the component would empty and fetch the list on each render.
 */
const EVERY_WORK = { published_status: PublishedStatus.All, version_no: WorkVersionFilter.ALL };

/** The plain list of the user's cloud works: edit, share by QR code, delete. */
export function ManageProjectComponent() {
  const text = useText();
  // While ui_cfg has not arrived this is undefined, and WorkCard leaves out the share action.
  const can_share = useAppSelector((state) => state.common_state.ui_cfg?.qr_code);
  const { creation_api, api } = get_client_config();
  const list = useWorkList({
    url: `${creation_api}/tavlon/v4/work/ide/list`,
    page_size: PAGE_SIZE,
    filter: EVERY_WORK,
  });
  // Holds one work and the point of the click, so a second share moves the bubble instead of
  // adding another. Undefined means no bubble.
  const [shared, set_shared] = useState<SharedWork>();
  useEffect(() => {
    const close_bubble = () => set_shared(undefined);
    window.addEventListener('resize', close_bubble);
    return () => window.removeEventListener('resize', close_bubble);
  }, []);

  function ask_to_delete({ id }: WorkListItem) {
    set_shared(undefined);
    // The handlers close over dispose, which has its value only once the call has returned, so
    // none of them may run during it.
    const dispose = ZuiDialog.warning({
      title: text('delete_project_dialog/warning'),
      content: text('delete_project_dialog/delete_project'),
      cancelText: text('delete_project_dialog/cancel'),
      okText: text('delete_project_dialog/confirm'),
      onCancel: () => dispose(),
      onEscape: () => dispose(),
      async onOk() {
        // Closed before the request, so the question cannot be confirmed again while the server
        // answers.
        dispose();
        // The list changes only after the server has agreed. With 24 works loaded, remove fetches
        // offset 12 to 23 again, adds the work that moved up into it, and then drops the deleted
        // one.
        if (await change_work('DELETE', `${api.host}/tarsk/work/${id}/temporarily`)) await list.remove(id);
        else show_error_toast('project_dashboard/delete_failed');
      },
    });
  }

  return (
    <DialogFrame
      class_name="work-list"
      is_window
      title={text('manage_project/my_project')}
      close_btn
      on_request_close={() => app_store.dispatch(close_dialog({ dialog_type: DIALOG }))}
    >
      {list.works?.length === 0 ? (
        <PlaceholderImage text={text('project/no_project')} />
      ) : (
        <ul
          className="work-list-cards"
          onPointerDown={() => is_second_press() || set_shared(undefined)}
          onScroll={(event) => {
            // The bubble is placed by the click and does not follow the cards, so scrolling closes
            // it at once, while the check for a next page is debounced.
            set_shared(undefined);
            list.on_scroll(event);
          }}
        >
          {list.works?.map((work) => (
            <WorkCard
              key={work.id}
              work={work}
              actions={[
                {
                  tooltip: 'manage_project/edit',
                  icon: '#iconicon_project_edit',
                  // This closes the dialog before the work is opened; while a save is running it
                  // does nothing, and the dialog stays.
                  on_click: () => open_work(DIALOG, work),
                },
                can_share && {
                  tooltip: 'project_dashboard/share_btn',
                  icon: '#iconicon_project_share',
                  // The bubble turns round near an edge: in a window 1000 wide, a click at x 900
                  // leaves 100, less than 230, so its left is 900 + 33 - 300 = 633.
                  on_click: ({ pageX, pageY }) => set_shared({ id: work.id, x: pageX, y: pageY }),
                },
                {
                  tooltip: 'manage_project/delete',
                  icon: '#iconicon_project_delete',
                  on_click: () => ask_to_delete(work),
                },
              ]}
            />
          ))}
        </ul>
      )}
      {shared && <ShareQrTooltip {...shared} />}
    </DialogFrame>
  );
}
