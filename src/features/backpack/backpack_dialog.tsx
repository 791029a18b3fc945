import './backpack_dialog.css';
import { type MouseEvent, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { PlaceholderImage } from '#features/cloud/works/placeholder_image.tsx';
import { PACKAGE_DROP_LIMIT } from '#files/import/open_package_files.ts';
import { action_fetch_tpxps_by_urls } from '#files/load/project_fetch_actions.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { DialogFrame, Icon, ThemedSpinner } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import {
  action_clear_selected_materials,
  action_set_selected_group_id,
  action_set_selected_materials,
  type BackpackMaterial,
  LoadStatus,
} from './backpack_state.ts';
import {
  BackpackEditDialog,
  BackpackMoveDialog,
  type BackpackSubDialogType,
  type Target,
} from './backpack_sub_dialogs.tsx';
import { useBackpackLoading } from './use_backpack_loading.ts';

type SubDialog = { type: BackpackSubDialogType | 'move'; target: Target };

const BACKPACK_TOOLTIP_OFFSET_X = -80;
const BACKPACK_TOOLTIP_OFFSET_Y = 27;

const GROUP_MENU = { rename: 'rename_group', delete: 'delete_group' } as const;
const MATERIAL_MENU = { move_to_group: 'move', rename: 'rename_material', delete: 'delete_material' } as const;

const close = () => app_store.dispatch(close_dialog({ dialog_type: 'backpack' }));

function toggle(material: BackpackMaterial) {
  const { selected_materials } = app_store.get_state().backpack_state;
  const others = selected_materials.filter(({ id }) => id !== material.id);
  app_store.dispatch(
    action_set_selected_materials(others.length < selected_materials.length ? others : [...others, material]),
  );
}

function add_to_work(materials: BackpackMaterial[]) {
  if (materials.length > PACKAGE_DROP_LIMIT) return show_error_toast('backpack/notice/tpxp_limit');
  app_store.dispatch(
    action_fetch_tpxps_by_urls({ urls: materials.map(({ resource_url: url, name }) => ({ url, name })) }),
  );
  close();
}

function SelectionBar({ materials }: { materials: BackpackMaterial[] }) {
  const text = useText();
  return (
    <footer className="backpack-selection">
      <ul>
        {materials.map((material) => (
          <li key={material.id}>
            <button
              type="button"
              aria-label={`${text('backpack/cancel')}: ${material.name}`}
              onClick={() => toggle(material)}
            >
              <img src={material.preview_url} alt="" />
              <span>{material.name}</span>
              <Icon id="#zui_iconnor2" size={10} />
            </button>
          </li>
        ))}
      </ul>
      <ZuiButton type="secondary" width={96} onClick={() => app_store.dispatch(action_clear_selected_materials())}>
        {text('backpack/clear')}
      </ZuiButton>
      <ZuiButton width={128} onClick={() => add_to_work(materials)}>
        {text('backpack/confirm_add_tpxp')}({materials.length})
      </ZuiButton>
    </footer>
  );
}

/** The actors that the user has collected, to be ticked and added to the open work. */
export function BackpackDialogComponent() {
  const { groups, materials, selected_materials, selected_group_id, load_status } = useAppSelector(
    (state) => state.backpack_state,
  );
  const [sub_dialog, set_sub_dialog] = useState<SubDialog>();
  const list_props = useBackpackLoading();
  const text = useText();

  function options_button(target: Target, menu: Record<string, SubDialog['type']>) {
    function show_menu({ currentTarget }: MouseEvent) {
      const { left, top } = currentTarget.getBoundingClientRect();
      const menu_items = Object.entries(menu).map(([label, type]) => ({
        text: `backpack/${label}`,
        on_click: () => set_sub_dialog({ type, target }),
      }));
      app_store.dispatch(
        show_context_menu({ x: left + BACKPACK_TOOLTIP_OFFSET_X, y: top + BACKPACK_TOOLTIP_OFFSET_Y, menu_items }),
      );
    }
    return (
      <button
        type="button"
        className="backpack-options"
        aria-haspopup="menu"
        aria-label={`${target.name} …`}
        onClick={show_menu}
      >
        <Icon id="#iconmore_dark" size={16} />
      </button>
    );
  }
  const close_sub_dialog = () => set_sub_dialog(undefined);

  return (
    <DialogFrame class_name="backpack" is_window title={text('backpack/title')} close_btn on_request_close={close}>
      <nav>
        <h3>
          {text('backpack/my_materials')}
          <ZuiButton
            type="transparent"
            size="custom"
            width={32}
            height={32}
            tooltip={text('backpack/add_group')}
            onClick={() => set_sub_dialog({ type: 'add_group', target: { id: '', name: '' } })}
          >
            <Icon id="#iconicon_add" size={18} />
          </ZuiButton>
        </h3>
        <ul className="backpack-groups">
          {groups.map((group) => (
            <li key={group.id}>
              <button
                type="button"
                aria-current={group.id === selected_group_id}
                onClick={() => app_store.dispatch(action_set_selected_group_id(group.id))}
              >
                <Icon id="#iconwenjianjiafenge" size={18} />
                <span>{group.name}</span>
              </button>
              {!group.is_default && options_button(group, GROUP_MENU)}
            </li>
          ))}
        </ul>
      </nav>
      <div className="backpack-list" {...list_props}>
        <ul>
          {materials.map((material) => {
            const is_ticked = selected_materials.some(({ id }) => id === material.id);
            return (
              <li key={material.id}>
                <button
                  type="button"
                  className="backpack-tile"
                  aria-pressed={is_ticked}
                  onClick={() => toggle(material)}
                >
                  <img src={material.preview_url} alt="" />
                  <span title={material.name}>{material.name}</span>
                  {is_ticked && <Icon id="#iconbaise1" size={20} />}
                </button>
                {!is_ticked && options_button(material, MATERIAL_MENU)}
              </li>
            );
          })}
        </ul>
        {materials.length === 0 && load_status === LoadStatus.LOADING && (
          <ThemedSpinner theme_color="0" size={36} margin="auto" />
        )}
        {materials.length === 0 && load_status === LoadStatus.ALL_LOADED && (
          <PlaceholderImage text={text('backpack/no_materials')} hint={text('backpack/how_to_add_materials')} />
        )}
      </div>
      {selected_materials.length > 0 && <SelectionBar materials={selected_materials} />}
      {sub_dialog?.type === 'move' && (
        <BackpackMoveDialog material_id={sub_dialog.target.id} close={close_sub_dialog} />
      )}
      {sub_dialog && sub_dialog.type !== 'move' && (
        <BackpackEditDialog type={sub_dialog.type} target={sub_dialog.target} close={close_sub_dialog} />
      )}
    </DialogFrame>
  );
}
