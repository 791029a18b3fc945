/*
 * Draws the user's own groups in the sidebar, or a single uploads entry when the desktop app is
 * offline. The groups come from the dialog state, and a group's place in that list decides its
 * category number, so sorting changes the numbers as well. Nothing is changed here directly:
 * sorting goes to the group controller, and adding, renaming and deleting open a sub-dialog.
 */
import { useRef } from 'react';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { report_material_button_click } from '#app/reports/analytics.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useDragSort } from '#ui_kit/lists/use_drag_sort.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { group_category, type MaterialGroup, OFFLINE_UPLOADS_CATEGORY } from '../material_library.ts';
import { OptionsButton, show_options } from './options_button.tsx';
import { useDialogState, useSession } from './session_context.ts';
import { SidebarEntry } from './sidebar_entry.tsx';

const GROUP_ICON = '#iconicn_sucai_act';

/** The sidebar's part for what is the user's own. */
export function GroupList() {
  const text = useText();
  // Room for another group is asked for at the click, not while drawing, so the button stays
  // enabled at the limit and a false answer merely keeps the sub-dialog closed.
  const { group_controller, show_subdialog } = useSession();
  const is_offline = is_desktop_offline_mode();
  return (
    <>
      <h3>
        {text('material_dialog/my_material')}
        {!is_offline && (
          <button
            type="button"
            className="material-options"
            aria-label={text('material_dialog/dialog/create_group_title')}
            onClick={() => group_controller.has_room_for_group() && show_subdialog({ name: 'new_group' })}
          >
            <Icon id="#iconicon_add" size={14} />
          </button>
        )}
      </h3>
      {is_offline ? (
        <SidebarEntry
          category={OFFLINE_UPLOADS_CATEGORY}
          icon={GROUP_ICON}
          name={text('material_dialog/sidebar/my_uploads')}
        />
      ) : (
        <Groups />
      )}
    </>
  );
}

/** The default group stays on top; the others can be sorted. */
function Groups() {
  const { group_controller } = useSession();
  // The first group of the state is taken for the default one, whatever its id. With an empty list
  // it is undefined and no entry is drawn for it.
  const [default_group, ...others] = useDialogState((state) => state.groups);
  const sortable = useRef<HTMLDivElement>(null);
  const guide = useDragSort(sortable, {
    item: '.material-group',
    except: '.material-options',
    on_sort: (from, to) => {
      report_material_button_click('分组排序');
      // The indexes count the sortable groups alone, but the controller's list has the default
      // group in front: from 0 and to 2 become 1 and 3.
      void group_controller.sort_group(from + 1, to + 1);
    },
  });
  return (
    <div ref={sortable} className="material-groups">
      {default_group && <SidebarEntry category={group_category(0)} icon={GROUP_ICON} name={default_group.name} />}
      {others.map((group, index) => (
        <OwnGroup key={group.id} group={group} category={group_category(index + 1)} />
      ))}
      {guide}
    </div>
  );
}

function OwnGroup({ group, category }: { group: MaterialGroup; category: number }) {
  const { show_subdialog } = useSession();
  // One array serves both the right click and the button, so the two menus cannot differ.
  const options = [
    { text: 'material_dialog/rename', on_click: () => show_subdialog({ name: 'rename_group', group }) },
    { text: 'material_dialog/delete', on_click: () => show_subdialog({ name: 'delete_group', group }) },
  ];
  return (
    // biome-ignore lint/a11y/noStaticElementInteractions: its options button opens the same menu
    <div className="material-group" onContextMenu={({ clientX: x, clientY: y }) => show_options({ x, y }, options)}>
      <SidebarEntry category={category} icon={GROUP_ICON} name={group.name} />
      <OptionsButton options={options} />
    </div>
  );
}
