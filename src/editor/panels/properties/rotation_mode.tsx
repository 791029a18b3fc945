import type { MouseEvent } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { RotationType } from '#stage/objects/pose.ts';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { CommonDropDownButton } from '#ui_kit/ui_kit_index.ts';

/** How an actor's image follows its direction, as the menu lists it. */
const rotation_mode_items = [
  { type: RotationType.ALL, text: 'properties_panel/free_rotate', icon: '#iconxuanzhuan' },
  { type: RotationType.LEFT_RIGHT, text: 'properties_panel/flip_rotate', icon: '#iconzuoyou' },
  { type: RotationType.NONE, text: 'properties_panel/not_rotate', icon: '#iconjinzhi' },
];

type RotationModeProps = { entity: { id: string; rotation_type: number }; disabled: boolean };

export function RotationMode({ entity: { id, rotation_type }, disabled }: RotationModeProps) {
  const current = rotation_mode_items.find(({ type }) => type === rotation_type);
  const open_menu = ({ currentTarget }: MouseEvent<HTMLElement>) => {
    const { right, top } = currentTarget.getBoundingClientRect();
    const menu_items = rotation_mode_items.map(({ type, text, icon }) => ({
      text,
      icon,
      checked: type === rotation_type,
      style: { justifyContent: 'left' },
      data_report: '角色设置区-旋转模式',
      on_click: () => project_doc_ops.actor.set_actor_props(id, { rotation_type: type }),
    }));
    app_store.dispatch(show_context_menu({ x: right - 126, y: top - 120, menu_items, check_type: 'bar' }));
  };
  return (
    <CommonDropDownButton
      value={current?.text}
      icon_prefix={current?.icon}
      direction="up"
      disabled={disabled}
      on_click={disabled ? undefined : open_menu}
    />
  );
}
