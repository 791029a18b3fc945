/*
 * Leads a user through co-editing: first a dialog with the rules, then one card at a time beside
 * the element it speaks of. The role in the store picks the list of steps, and CollGuideContainer
 * keeps only an index into it. Each card measures its target in the page and has place_card turn
 * that rectangle into positions. The last click, or cancelling the dialog, goes to end_guide,
 * which records the visit and clears the flag in the store.
 */
import './coll_guide.css';
import { type ComponentType, useLayoutEffect, useState } from 'react';
import { APPLICATION_VERSION } from '#app/config/application.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { set_coll_guide_state } from '#app/store/coll_guide_state.ts';
import { CollRole } from '#coll';
import { DialogFrame, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { mark_coll_visited } from './coll_first_visit.ts';
import { FriendsImage, InviteImage, PromiseImage, RoadblockImage, TogetherImage, WorksImage } from './guide_images.tsx';

/** `target` selects what the step points at. */
type Step = { text: string; Image: ComponentType; target?: string; button?: string };

/**
 * The ids in these two steps are those that CollButton and CollOnlineUsers put on their outer
 * elements; if one is renamed there, its card loses its spot and arrow.
 */
const CollBtn: Step = { text: 'coll/guide/rule_two', Image: InviteImage, target: '#coll_button' };
const Avatar: Step = { text: 'coll/guide/avatars', Image: FriendsImage, target: '#coll_online_users' };
/**
 * The first match in the page is taken, and with no match the card is shown without a spot.
 */
const Entity: Step = { text: 'coll/guide/entities', Image: RoadblockImage, target: '.entity-selected' };
const Work: Step = { text: 'coll/guide/works', Image: WorksImage, target: '#tavlon_header .user-image' };
/**
 * Without a target there is nothing to measure, so this card has no arrow, and its button has its
 * own label instead of the usual one.
 */
const Convention: Step = {
  text: 'coll/guide/convention',
  Image: PromiseImage,
  button: 'coll/guide/confirm_convention',
};

const steps_of = {
  [CollRole.Author]: [CollBtn, Avatar, Entity, Convention],
  [CollRole.Collaborator]: [Avatar, Entity, Work, Convention],
};

/**
 * Also set as the drawn card's width, so that the sums in place_card agree with what is on the
 * screen.
 */
const CARD_WIDTH = 320;
/**
 * Both the distance between target and card and the limit below which a target's top counts as in
 * the header.
 */
const GAP = 16;
/** The tallest card, so that one beside a low target stays in the window. */
const CARD_HEIGHT = 330;

function end_guide() {
  mark_coll_visited();
  app_store.dispatch(set_coll_guide_state({ show_coll_guide: false }));
}

/** Below a target in the header, else to its right. The arrow's place is counted from the card's corner. */
function place_card(spot: DOMRect) {
  // The arrow aims at the target's centre, also when the card itself has to shift.
  const [x, y] = [spot.x + spot.width / 2, spot.y + spot.height / 2];
  if (spot.top < GAP) {
    // In a window 1280 wide, a target centred at 1200 would put the card at 1040 and over the
    // edge; the limit 1280 - 320 - 8 gives 952, and the arrow moves to 1200 - 952 = 248.
    const left = Math.min(x - CARD_WIDTH / 2, innerWidth - CARD_WIDTH - GAP / 2);
    return { card: { left, top: spot.bottom + GAP }, arrow: { left: x - left, top: 0 } };
  }
  // In a window 800 high, a target centred at 600 wants the top at 536, but the limit is 800 - 330
  // = 470, so the arrow sits 130 down the card.
  const top = Math.min(y - 64, innerHeight - CARD_HEIGHT);
  return { card: { left: spot.right + GAP, top }, arrow: { left: 0, top: y - top } };
}

/** A dialog with the rules, then steps that point at the editor itself. */
export function CollGuideContainer() {
  const steps = useAppSelector((state) => steps_of[state.project_state.role]);
  // At -1 there is no step to find, which is what makes the container draw the opening dialog.
  const [index, set_index] = useState(-1);
  const next = () => (index + 1 < steps.length ? set_index(index + 1) : end_guide());
  const step = steps[index];
  // The key gives each step a fresh component, so that a card never starts with the rectangle of
  // the step before.
  return step ? <GuideStep key={index} step={step} next={next} /> : <CollGuideComponent next={next} />;
}

function CollGuideComponent({ next }: { next(): void }) {
  const max_number_of_people = useAppSelector((state) => state.project_state.max_number_of_people);
  const text = useText();
  return (
    <DialogFrame class_name="coll_guide_container" close_btn on_cancel={end_guide} on_request_close={() => {}}>
      <TogetherImage />
      <h2>
        {text('coll/guide/publice_test_title')} <small>{APPLICATION_VERSION}</small>
      </h2>
      <ul>
        <li>
          {text('coll/guide/publice_test_content/title_start')}
          <strong>{text('coll/multi_collaboration')}</strong>
          {text('coll/guide/publice_test_content/title_end', { max_number_of_people })}
        </li>
        <li>{text('coll/guide/rule_one')}</li>
        <li>{text('coll/guide/rule_two')}</li>
      </ul>
      <LegacyButton type="primary" width={160} height={36} on_click={next}>
        {text('coll/guide/publice_test_btn')}
      </LegacyButton>
    </DialogFrame>
  );
}

function GuideStep({ step, next }: { step: Step; next(): void }) {
  const [spot, set_spot] = useState<DOMRect>();
  const text = useText();
  // A layout effect measures before the browser paints, so the card is not seen first in an
  // unplaced position.
  useLayoutEffect(() => {
    const measure = () =>
      set_spot(step.target ? document.querySelector(step.target)?.getBoundingClientRect() : undefined);
    measure();
    addEventListener('resize', measure);
    return () => removeEventListener('resize', measure);
  }, [step]);
  // With no spot the spread adds nothing to the style, and the class without-spot leaves the
  // placing to the stylesheet.
  const place = spot && place_card(spot);
  return (
    <div className={spot ? 'coll-guide' : 'coll-guide without-spot'}>
      {spot && (
        <div
          className="coll-guide-spot"
          style={{ left: spot.x, top: spot.y, width: spot.width, height: spot.height }}
        />
      )}
      <div
        className="coll-guide-card"
        role="dialog"
        aria-label={text('coll/collaboration')}
        style={{ ...place?.card, width: CARD_WIDTH }}
      >
        {place && <span className="coll-guide-arrow" style={place.arrow} />}
        <step.Image />
        <p>{text(step.text)}</p>
        <LegacyButton type="primary" height={36} padding="0 24px" on_click={next}>
          {text(step.button ?? 'coll/ok')}
        </LegacyButton>
      </div>
    </div>
  );
}
