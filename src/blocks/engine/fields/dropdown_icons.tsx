/** The images of menu entries. The blocks say what they show, as attributes of a drawing. */
import type { ReactNode } from 'react';
import type { OptionIcon } from '#plyk';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { SceneIndexIcon } from './scene_index_icon.tsx';

const read = (icon: OptionIcon | undefined, name: string) =>
  (icon?.src instanceof Element && icon.src.getAttribute(`data-${name}`)) || '';

const PhoneIcon = ({ fill }: { fill: string }) => (
  <svg width="20" height="20" aria-hidden="true">
    <rect x="3" y="1" width="14" height="18" rx="3" fill="#fff" />
    <use href="#iconicon_shoujishoubing" width="20" height="20" fill={fill} />
  </svg>
);

const CUSTOM = '__CUSTOM__';

const drawn_icons: Record<string, ReactNode> = {
  broadcast_scene_index: <SceneIndexIcon />,
  mobile_num_icon_1: <PhoneIcon fill="#6388F1" />,
  mobile_num_icon_2: <PhoneIcon fill="#FF7C76" />,
};

export function EntryIcon({ icon }: { icon: OptionIcon | undefined }) {
  const id = read(icon, 'icon-id');
  if (id.startsWith(CUSTOM)) return drawn_icons[id.slice(CUSTOM.length)];
  return id && <Icon id={id} size={Number(read(icon, 'icon-size')) || 16} />;
}
