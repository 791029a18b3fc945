/** The images of menu entries. The blocks say what they show, as attributes of a drawing. */
import type { OptionIcon } from '#plyk';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { SceneIndexIcon } from './scene_index_icon.tsx';

const read = (icon: OptionIcon | undefined, name: string) =>
  (icon?.src instanceof Element && icon.src.getAttribute(`data-${name}`)) || '';

/** The drawing itself, as the block shows it. */
function OwnDrawing({ src, width, height }: OptionIcon) {
  const draw = (svg: SVGSVGElement | null) => {
    if (src instanceof Element) svg?.replaceChildren(src.cloneNode(true));
  };
  return <svg ref={draw} width={width} height={height} aria-hidden="true" />;
}

const CUSTOM = '__CUSTOM__';

export function EntryIcon({ icon }: { icon: OptionIcon | undefined }) {
  const id = read(icon, 'icon-id');
  if (id === `${CUSTOM}broadcast_scene_index`) return <SceneIndexIcon />;
  if (icon && id.startsWith(CUSTOM)) return <OwnDrawing {...icon} />;
  return id && <Icon id={id} size={Number(read(icon, 'icon-size')) || 16} />;
}
