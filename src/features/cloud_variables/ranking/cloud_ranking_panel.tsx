/*
 * Draws the ranking of a private variable over the stage, with the player's own row on top and the
 * list, a spinner or an error note below. Entries and loading status come from the cloud variable
 * state; if loading lasts too long, the panel itself sets the status to an error. Dragging by the
 * header moves the panel within its area. The shift is kept locally, together with the stage scale
 * it was made at.
 */
import './cloud_ranking_panel.css';
import { type PointerEvent, useEffect, useRef, useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { clamp } from '#app/utils/numbers.ts';
import type { StageType } from '#document/stage_size.ts';
import { class_names } from '#ui_kit/class_names.ts';
import default_avatar from '#ui_kit/mascot/default_avatar.svg';
import thinking from '#ui_kit/mascot/velmora_think.svg';
import { Icon, ThemedSpinner } from '#ui_kit/ui_kit_index.ts';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { action_set_cv_state, type RankingEntry, RankingLoadingStatus } from '../cloud_variable_state.ts';
import { format_score } from './rank_players.ts';
import { hide_ranking, own_ranking_entry } from './ranking.ts';

const TIMEOUT = 10_000;
const CENTRE = { x: 0, y: 0 };

/** On a stage of its type's reference width. */
const PANEL_SIZES: Record<StageType, { width: number; height: number }> = {
  vertical: { width: 464, height: 672 },
  landscape_4_3: { width: 555, height: 400 },
  landscape_16_9: { width: 650, height: 400 },
};

/**
 * Without a place it shows '-'. Places 1 to 3 get a medal class, place 4 and those after it none.
 * An empty avatar or name falls back to a default.
 */
function Player({ place, entry }: { place?: number; entry: RankingEntry }) {
  return (
    <>
      <span className={class_names('ranking-place', place !== undefined && place <= 3 && `medal-${place}`)}>
        {place ?? '-'}
      </span>
      <img src={entry.avatar_url || default_avatar} alt="" referrerPolicy="no-referrer" />
      <span className="ranking-name">{entry.nickname || '-'}</span>
      <b>{format_score(entry.value)}</b>
    </>
  );
}

/** The players with the highest values in a private variable. It floats over the stage and can be dragged. */
export function CloudRankingPanel() {
  const { user_list, rank_num, loading_status } = useAppSelector((state) => state.cloud_variable_state);
  const scale = useAppSelector((state) => state.theatre_state.scale);
  const size = PANEL_SIZES[useAppSelector((state) => state.theatre_state.stage_type)];
  const text = useText();
  const area = useRef<HTMLDivElement>(null);
  // The pointer's position less the panel's shift, taken when the drag starts. A ref is enough, as
  // changing it needs no new render.
  const grip = useRef(CENTRE);
  const [dragged, set_dragged] = useState({ ...CENTRE, scale });
  // Read apart from the list, so the player's own row shows while the list is loading or has
  // failed.
  const own = own_ranking_entry();
  // A shift is valid only at the scale it was dragged at. When the stage changes size, the panel
  // goes back to the centre, where it is sure not to lie outside the new bounds.
  const shift = dragged.scale === scale ? dragged : CENTRE;

  useEffect(() => {
    if (loading_status !== RankingLoadingStatus.LOADING) return;
    const give_up = () => app_store.dispatch(action_set_cv_state({ loading_status: RankingLoadingStatus.ERROR }));
    const timer = setTimeout(give_up, TIMEOUT);
    // Cancels the timer when the status changes or the panel goes away, so a list that came in
    // time is not turned into an error afterwards.
    return () => clearTimeout(timer);
  }, [loading_status]);

  function take_hold({ currentTarget, target, pointerId, clientX, clientY }: PointerEvent) {
    // Capturing the pointer would direct the events that follow to the header, and the close
    // button could miss its click.
    if ((target as Element).closest('button')) return;
    // With the capture, moves keep coming to the header when the pointer runs ahead of the panel.
    currentTarget.setPointerCapture(pointerId);
    // Pressed at 300 with a shift of 20, the grip is 280; moving to 350 then gives a shift of 70,
    // with no jump at the start.
    grip.current = { x: clientX - shift.x, y: clientY - shift.y };
  }

  function drag({ currentTarget, pointerId, clientX, clientY }: PointerEvent) {
    // Moves also arrive when the pointer merely passes over the header; only a captured one drags.
    if (!area.current || !currentTarget.hasPointerCapture(pointerId)) return;
    // The shift counts from the centre, so half of the free room lies on each side: an area 1000
    // wide and a panel of 464 at scale 1 leave 536, which allows -268 to 268. A panel larger than
    // the area has no room and stays centred.
    const within = (wanted: number, room: number) => clamp(wanted, -Math.max(room, 0) / 2, Math.max(room, 0) / 2);
    const x = within(clientX - grip.current.x, area.current.clientWidth - size.width * scale);
    const y = within(clientY - grip.current.y, area.current.clientHeight - size.height * scale);
    set_dragged({ x, y, scale });
  }

  // CSS applies `translate` outside `scale`, so the shift is in the same unscaled pixels as the
  // pointer's position.
  return (
    <div ref={area} className="ranking-area">
      <section
        className="ranking"
        aria-label={text('cloud_variable/ranking')}
        style={{ ...size, scale, translate: `calc(${shift.x}px - 50%) calc(${shift.y}px - 50%)` }}
      >
        <header onPointerDown={take_hold} onPointerMove={drag}>
          <h2>{text('cloud_variable/ranking')}</h2>
          <button type="button" aria-label={text(sign_names.close)} onClick={hide_ranking}>
            <Icon id="#iconicon_close" size={22} />
          </button>
        </header>
        <div className="ranking-row own">
          <Player place={rank_num} entry={own} />
        </div>
        {loading_status === RankingLoadingStatus.DONE && (
          <ol>
            {user_list.map((entry, index) => (
              <li
                key={entry.identifier}
                className={class_names('ranking-row', entry.identifier === own.identifier && 'own')}
              >
                <Player place={index + 1} entry={entry} />
              </li>
            ))}
          </ol>
        )}
        {loading_status === RankingLoadingStatus.LOADING && (
          <div className="ranking-note">
            <ThemedSpinner size={48} theme_color={['0', 's2']} />
            {text('cloud_variable/ranking/loading')}
          </div>
        )}
        {loading_status === RankingLoadingStatus.ERROR && (
          <div className="ranking-note">
            <img src={thinking} height={120} alt="" />
            <span>{text('cloud_variable/ranking/loading-error-1')}</span>
            <span>{text('cloud_variable/ranking/loading-error-2')}</span>
          </div>
        )}
      </section>
    </div>
  );
}
