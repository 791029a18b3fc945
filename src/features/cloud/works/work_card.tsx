/*
 * Draws one work of a list as a card: a face with image, name and time, and a row of round action
 * buttons beside it. The card decides nothing about the work itself; the caller passes the
 * actions, the click and any labels. The buttons stand outside the face, so pressing one does not
 * also trigger the face's click.
 */
import './work_lists.css';
import type { MouseEvent, ReactNode } from 'react';
import { CollRole } from '#coll';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { useRestingPointer } from '#ui_kit/inputs/use_resting_pointer.ts';
import { Tip } from '#ui_kit/tips/tip.tsx';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import type { WorkListItem } from './work_list_api.ts';
import { format_update_time } from './work_times.ts';

type CardAction = { tooltip: string; icon: string; on_click(event: MouseEvent): void };

const NAME_TIP_DELAY = 950;

type WorkCardProps = {
  work: WorkListItem;
  /**
   * Falsy entries are skipped, so callers can write a condition in place. The tooltip is both text
   * key and React key, and must differ within a card.
   */
  actions: (CardAction | false | undefined)[];
  on_click?(): void;
  /** Labels over the image. */
  children?: ReactNode;
};

export function CollLabel({ work }: { work: WorkListItem }) {
  const text = useText();
  const is_author = work.role === CollRole.Author;
  // Returns only after the hook above, since React needs the same hooks on every render.
  if (!work.is_coll_work) return null;
  return (
    <span className={is_author ? 'work-card-label of-author' : 'work-card-label'}>
      {is_author && <Icon id="#iconicn_team" size={12} />}
      {text('coll/collaboration')}
    </span>
  );
}

export function WorkCard({ work, actions, on_click, children }: WorkCardProps) {
  const text = useText();
  // An empty cover falls back to the preview. An image that fails to load removes its element, and
  // the key on the address makes a fresh one when the address changes.
  const image = work.cover_url || work.preview_url;
  // A pointer resting at 100, 200 puts the full name at 101, 216, with 192 as the place above.
  const { rest_place, events } = useRestingPointer(NAME_TIP_DELAY);
  // Without a click handler the face is a plain div, so it takes no keyboard focus as a button
  // would.
  const Face = on_click ? 'button' : 'div';
  return (
    <li className="work-card">
      <Face className="work-card-face" type={on_click && 'button'} onClick={on_click} {...events}>
        <span className="work-card-image">
          {image && <img key={image} src={image} alt="" onError={(event) => event.currentTarget.remove()} />}
          {children}
        </span>
        <span className="work-card-name">
          <b>{work.name}</b>
          {!work.version && <small>V3.0</small>}
        </span>
        <time>{format_update_time(work.date_desc, work.updated_time, text)}</time>
      </Face>
      {rest_place && (
        <Tip x={rest_place.x + 1} y={rest_place.y + 16} y_above={rest_place.y - 8}>
          {work.name}
        </Tip>
      )}
      <div className="work-card-actions">
        {actions.map(
          (action) =>
            action && (
              <ZuiButton
                key={action.tooltip}
                size="custom"
                width={32}
                height={32}
                borderRadius={16}
                tooltip={text(action.tooltip)}
                onClick={action.on_click}
              >
                <Icon id={action.icon} size={20} />
              </ZuiButton>
            ),
        )}
      </div>
    </li>
  );
}
