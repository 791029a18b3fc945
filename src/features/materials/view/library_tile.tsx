/*
 * Draws one material of the library as a tile whose click hands the item to the session's choice.
 * Whether it is chosen is read back from the dialog state, so the tile keeps only the hovering to
 * itself, which sets the preview's frames going. The user's own items also get a menu while they
 * are not chosen.
 */
import { memo } from 'react';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { report_material_button_click } from '#app/reports/analytics.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { ask_to_remove_own } from '#ui_kit/dialogs/ask_before_removal.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { is_chosen } from '../dialog/material_choice.ts';
import { is_placeholder, material_display_name, resource_urls_of } from '../material_item.ts';
import type { MaterialItem } from '../material_library.ts';
import { MaterialPreview, useHover } from './material_preview.tsx';
import { OptionsButton } from './options_button.tsx';
import { useDialogState, useSession } from './session_context.ts';
import { MaterialSound } from './sound_control.tsx';

/**
 * Any source outside this list counts as the user's own, so a new shared source must be added
 * here, or its tiles would offer to delete it.
 */
const SHARED_SOURCES = ['DEFAULT', 'LESSON', 'SCHOOL'];

/**
 * The upload mark wins: an uploaded item with three frames does not show the multi-frame one. A
 * single frame from elsewhere has no mark.
 */
function mark_of(item: MaterialItem) {
  if (item.source === 'UPLOADED') return '#iconuploaded';
  return resource_urls_of(item).length > 1 ? '#iconmultiframe' : undefined;
}

/** A material that a click chooses. */
export const LibraryTile = memo(function LibraryTile({ item }: { item: MaterialItem }) {
  const { choice } = useSession();
  // Selects a boolean instead of the chosen items, so the result changes only when this very item
  // is chosen or dropped.
  const chosen = useDialogState((state) => is_chosen(state, item.id));
  const { is_hovered, hover_events } = useHover();
  const name = material_display_name(item.name);
  const mark = chosen ? '#iconbaise1' : mark_of(item);
  // A placeholder, which the grid shows for a running upload, gets no menu whatever its source.
  const is_own = !SHARED_SOURCES.includes(item.source) && !is_placeholder(item);
  return (
    <li className={class_names('material-tile', chosen && 'chosen')} {...hover_events}>
      <button
        type="button"
        className="material-tile-face"
        title={name}
        aria-pressed={chosen}
        onClick={() => choice.choose_item(item)}
      >
        <MaterialPreview item={item} is_animated={is_hovered} />
        <span className="material-name">{name}</span>
      </button>
      {item.file_type === 'AUDIO' && <MaterialSound item={item} />}
      {mark && <Icon id={mark} size={20} class_name="material-mark" />}
      {is_own && !chosen && <TileOptions item={item} />}
    </li>
  );
});

function TileOptions({ item }: { item: MaterialItem }) {
  const { group_controller, transfers, show_subdialog } = useSession();
  const ask = ask_to_remove_own(material_display_name(item.name));
  // Offline, deleting goes through the transfers instead of the group controller, and there is no
  // moving.
  if (is_desktop_offline_mode())
    return (
      <OptionsButton
        options={[
          { text: 'material_dialog/delete', on_click: () => ask(() => void transfers.delete_offline_item(item)) },
        ]}
      />
    );
  const move = () => {
    report_material_button_click('移动到分组');
    show_subdialog({ name: 'move_to_group', item });
  };
  // The click is reported before the question is asked, so the report does not tell whether the
  // item was really deleted.
  const remove = () => {
    report_material_button_click('删除素材');
    ask(() => void group_controller.delete_group_item(item));
  };
  return (
    <OptionsButton
      options={[
        { text: 'material_dialog/move', on_click: move },
        { text: 'material_dialog/delete', on_click: remove },
      ]}
    />
  );
}
