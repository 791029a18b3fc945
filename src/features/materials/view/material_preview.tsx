import './material_preview.css';
import { useEffect, useState } from 'react';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { ThemedSpinner } from '#ui_kit/progress/themed_spinner.tsx';
import { is_placeholder, resource_urls_of, thumbnail_url } from '../material_item.ts';
import type { MaterialItem } from '../material_library.ts';

const FRAME_TIME = 200;
const SOUND_HUES = ['events', 'control', 'actions', 'appearance', 'sound', 'sensing', 'variable'];

export const Spinner = () => <ThemedSpinner size={30} theme_color={['0', 's2']} />;

/** As an image only: an SVG from a server cannot run anything there. */
export const Thumbnail = ({ url, is_wide }: { url: string; is_wide?: boolean }) => (
  <span className={class_names('material-preview', is_wide && 'wide')}>
    <img src={thumbnail_url(url)} alt="" decoding="async" draggable={false} />
  </span>
);

/** Sounds all have the same icon; a colour of its own makes one easier to find again. */
export function SoundIcon({ id }: { id: string }) {
  const sum = [...id].reduce((total, sign) => total + sign.charCodeAt(0), 0);
  return (
    <span className="material-preview sound" style={{ color: `var(--block-${SOUND_HUES[sum % SOUND_HUES.length]})` }}>
      <Icon id="#iconicn_shengyin_act" size={54} />
    </span>
  );
}

function useFrame(count: number, is_animated: boolean) {
  const [step, set_step] = useState(0);
  useEffect(() => {
    if (!is_animated || count < 2) return;
    const timer = setInterval(() => set_step((before) => before + 1), FRAME_TIME);
    return () => {
      clearInterval(timer);
      set_step(0);
    };
  }, [count, is_animated]);
  return step % count;
}

/** What stands for a material; `is_animated` steps through its frames. */
export function MaterialPreview({ item, is_animated = false }: { item: MaterialItem; is_animated?: boolean }) {
  const urls = resource_urls_of(item);
  const frame = useFrame(urls.length, is_animated);
  if (item.file_type === 'AUDIO') return <SoundIcon id={item.id} />;
  if (!is_placeholder(item)) return <Thumbnail url={urls[frame] ?? ''} is_wide={item.file_type === 'BACKGROUND'} />;
  return (
    <span className="material-preview">
      <Spinner />
    </span>
  );
}

/** For a tile whose frames move while the pointer is over it. */
export function useHover() {
  const [is_hovered, set_is_hovered] = useState(false);
  const hover_events = { onPointerEnter: () => set_is_hovered(true), onPointerLeave: () => set_is_hovered(false) };
  return { is_hovered, hover_events };
}
