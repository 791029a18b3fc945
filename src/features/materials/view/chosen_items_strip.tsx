import './chosen_items_strip.css';
import { type ReactNode, useEffect, useRef, useState } from 'react';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { chosen_frames } from '../dialog/material_choice.ts';
import { frame_names_of, material_display_name, resource_urls_of } from '../material_item.ts';
import { MaterialPreview, Thumbnail } from './material_preview.tsx';
import { useDialogState, useSession } from './session_context.ts';

/** How long a tile takes to leave, in ms. */
const LEAVING_TIME = 100;

export const with_count = (label: string, count: number) => (count > 0 ? `${label}(${count})` : label);

/** What has been chosen, in its order. It is there only while something is. */
export function ChosenItemsStrip() {
  const text = useText();
  const { choice, handle_chosen_confirm } = useSession();
  const is_painter = useDialogState((state) => state.is_painter);
  const items = useDialogState((state) => state.chosen_items);
  const row = useRef<HTMLUListElement>(null);
  const count_before = useRef(0);
  useEffect(() => {
    if (items.length > count_before.current) row.current?.scrollTo({ left: row.current.scrollWidth });
    count_before.current = items.length;
  }, [items.length]);

  if (items.length === 0) return null;
  return (
    <div className="material-strip">
      <ul ref={row}>
        {is_painter ? (
          <ChosenFrames />
        ) : (
          items.map((item) => (
            <ChosenTile
              key={item.id}
              name={material_display_name(item.name)}
              on_remove={() => choice.remove_item(item.id)}
            >
              <MaterialPreview item={item} />
            </ChosenTile>
          ))
        )}
      </ul>
      {!is_painter && (
        <>
          <ZuiButton type="secondary" width={96} onClick={choice.clear_choices}>
            {text('material_dialog/clear')}
          </ZuiButton>
          <ZuiButton width={136} onClick={() => handle_chosen_confirm()}>
            {with_count(text('material_dialog/footer/add'), items.length)}
          </ZuiButton>
        </>
      )}
    </div>
  );
}

function ChosenFrames() {
  const { choice } = useSession();
  return chosen_frames(useDialogState((state) => state)).map(({ item, url }) => (
    <ChosenTile
      key={`${item.id} ${url}`}
      name={frame_names_of(item)[resource_urls_of(item).indexOf(url)] ?? ''}
      on_remove={() => choice.remove_frame_by_url(item, url)}
    >
      <Thumbnail url={url} is_wide={item.file_type === 'BACKGROUND'} />
    </ChosenTile>
  ));
}

function ChosenTile({ name, on_remove, children }: { name: string; on_remove: () => void; children: ReactNode }) {
  const text = useText();
  const [is_leaving, set_is_leaving] = useState(false);
  const leave = () => {
    set_is_leaving(true);
    setTimeout(on_remove, LEAVING_TIME);
  };
  return (
    <li className={class_names(is_leaving && 'leaving')} title={name}>
      {children}
      <span className="material-name">{name}</span>
      <button type="button" aria-label={text('material_dialog/delete')} disabled={is_leaving} onClick={leave}>
        <Icon id="#iconicon-jiaose-shanchu" size={12} />
      </button>
    </li>
  );
}
