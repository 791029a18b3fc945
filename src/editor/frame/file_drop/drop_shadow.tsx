import './drop_shadow.css';
import { type CSSProperties, type DragEvent, useState } from 'react';
import { app_store } from '#app/store/app_store.ts';
import { get_dom_element } from '#app/utils/dom_elements.ts';
import { stop_then } from '#runtime/control/run_control.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { DragType } from '../drag_type.ts';
import { hide_shadow } from '../shadow_state.ts';
import { take_files } from './take_files.ts';

type DropShadowProps = { handle_drop: (event: DragEvent) => void };

const hide = () => app_store.dispatch(hide_shadow());

/** Lies over the editor while files are dragged over it, and takes what is dropped. */
export function DropShadow({ handle_drop }: DropShadowProps) {
  const [area, set_area] = useState<DragType>(DragType.None);
  const drop = (event: DragEvent) => {
    event.preventDefault();
    event.stopPropagation();
    const files = [...event.dataTransfer.files];
    const { save_state, theatre_state } = app_store.get_state();
    handle_drop(event);
    if (save_state.is_saving) return;
    const owner_id = area === DragType.Style ? theatre_state.current_entity : undefined;
    stop_then(() => void take_files(files, owner_id));
  };
  const enter = ({ target }: DragEvent) => {
    const entered = (target as Element).closest<HTMLElement>('[data-drag-type]');
    set_area(Number(entered?.dataset.dragType ?? DragType.None) as DragType);
  };
  const left = get_dom_element('content_entity')?.getBoundingClientRect().right ?? 0;
  const right = left + (get_dom_element('style_panel')?.offsetWidth ?? 0);
  return (
    // biome-ignore lint/a11y: files can be chosen in the panels as well
    <div
      className="drop-shadow"
      style={{ '--styles-left': `${left}px`, '--styles-right': `${right}px` } as CSSProperties}
      onDragEnter={enter}
      onDragOver={(event) => event.preventDefault()}
      onDrop={drop}
      onClick={hide}
      // No pointer moves while something is dragged: the drag has ended somewhere else.
      onPointerMove={hide}
    >
      <DropZone type={DragType.Actor} name="actor" is_entered={area === DragType.Actor} />
      <DropZone type={DragType.Style} name="style" is_entered={area === DragType.Style} />
    </div>
  );
}

type DropZoneProps = { type: DragType; name: 'actor' | 'style'; is_entered: boolean };

function DropZone({ type, name, is_entered }: DropZoneProps) {
  const text = useText();
  return (
    <div className={class_names('drop-zone', `for-${name}`, is_entered && 'entered')} data-drag-type={type}>
      <p>
        <Icon id={name === 'actor' ? '#iconicn_character_of' : '#iconicn_sucai_act'} size={28} />
        <strong>{text(`drag_shadow/drag_${name}_area`)}</strong>
        {text('drag_shadow/drag_here')}
      </p>
    </div>
  );
}
