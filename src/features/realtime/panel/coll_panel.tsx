/*
 * Holds the panel's three views: the members of a co-edited work, the tips for any other work, and
 * the form for an invite code. What the store says of the project chooses between the first two,
 * and a local flag puts the form in place of either. From the tips a work can be converted, which
 * needs a successful save first; from the form the typed code goes on to join_by_typed_code.
 */
import './coll_panel.css';
import { useState } from 'react';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { to_usual_width } from '#app/utils/texts.ts';
import { list_categories } from '#blocks/toolbox/categories.ts';
import { CollRole } from '#coll';
import { is_shared_live } from '#document/is_shared_live.ts';
import { save_to_cloud } from '#features/cloud/save/save_to_cloud.ts';
import { stop_if_running } from '#runtime/control/run_control.ts';
import { TypedInput } from '#ui_kit/inputs/typed_input.tsx';
import { LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { convert_to_coll_work, join_by_typed_code, rejoin } from '../coll_work.ts';
import { InviteFooter } from './invite_footer.tsx';
import { MemberList } from './member_list.tsx';

/**
 * Used twice: find_code cuts what is typed to this length, and the form accepts no shorter code.
 */
const CODE_LENGTH = 6;

/** The work is saved first, also when it seems to be: another window may have saved it since, and would be told nothing. */
async function transform_to_coll_work() {
  // Read at the click rather than passed in, so the check sees the toolbox as it is now. A
  // category stands in the way only if it is marked as not shareable and the toolbox switch that
  // shows it is on.
  const { toolbox_state } = app_store.get_state();
  if (list_categories().some(([, { not_shareable, shown_by }]) => not_shareable && shown_by && toolbox_state[shown_by]))
    return void app_store.dispatch(show_toast({ content: 'coll/prevent_transform_to_coll_work' }));
  stop_if_running();
  // If the save does not succeed the work stays as it was, and nothing is converted.
  if (await save_to_cloud()) void convert_to_coll_work();
}

/** The members of a co-edited work; for any other, how to share it or to join somebody's. */
export function CollPanel({ close }: { close(): void }) {
  const { is_coll_work, work_id = '', role, max_number_of_people } = useAppSelector((state) => state.project_state);
  const is_live = useAppSelector(is_shared_live);
  const is_saving = useAppSelector((state) => state.save_state.is_saving);
  const [is_typing_code, set_typing_code] = useState(false);
  const text = useText();
  // Spread into a button in both views, so that the two open the same form and report under the
  // same name.
  const ask_for_code = { data_report: '输入邀请码', on_click: () => set_typing_code(true) };

  // Only the author sees the limit and the means to invite, while the offline line and the way to
  // join another work are there for every member. The key on InviteFooter makes it start anew for
  // another work, so a code fetched for the former one is not kept.
  const members = (
    <>
      {role === CollRole.Author && (
        <header>
          <h2>{text('coll/invite_user')}</h2>
          <small>{text('coll/add_user_limit', { max_number_of_people })}</small>
        </header>
      )}
      {!is_live && (
        <div className="coll-line">
          <small role="status">{text('coll/socket_offline')}</small>
          <LegacyButton classnames="coll-link" height={28} on_click={rejoin}>
            {text('coll/socket_reconnect')}
          </LegacyButton>
        </div>
      )}
      <MemberList work_id={work_id} />
      {role === CollRole.Author && <InviteFooter key={work_id} work_id={work_id} />}
      <footer className="coll-line">
        <small>{text('coll/join_other_coll_work')}</small>
        <LegacyButton classnames="coll-link" height={28} {...ask_for_code}>
          {text('coll/btn/input_invite_code')}
        </LegacyButton>
      </footer>
    </>
  );
  // Converting is disabled while a save is under way, since it begins with a save of its own.
  const tips = (
    <>
      <h2>{text('coll/project/collaboration')}</h2>
      <p>{text('coll/tips/content')}</p>
      <div className="coll-buttons">
        <LegacyButton type="primary-outline" width="100%" height={36} {...ask_for_code}>
          {text('coll/btn/input_invite_code')}
        </LegacyButton>
        <LegacyButton type="primary" width="100%" height={36} disable={is_saving} on_click={transform_to_coll_work}>
          {text('coll/tips/btn')}
        </LegacyButton>
      </div>
    </>
  );
  // The form is tested for first, so it covers both kinds of work, and cancelling returns to the
  // view that was there before.
  return (
    <section className="coll-panel" aria-label={text('coll/project/collaboration')}>
      {is_typing_code ? (
        <CodeForm cancel={() => set_typing_code(false)} close={close} />
      ) : is_coll_work ? (
        members
      ) : (
        tips
      )}
    </section>
  );
}

/** Of a whole invitation that is pasted, the code in its link. */
const find_code = (text: string) =>
  (/invite_code=(\w+)/.exec(text)?.[1] ?? to_usual_width(text))
    .toUpperCase()
    .replace(/[^A-Z0-9]/g, '')
    .slice(0, CODE_LENGTH);

/**
 * Keeps the code already cleaned, so the field shows exactly what will be sent.
 */
function CodeForm({ cancel, close }: { cancel(): void; close(): void }) {
  const [code, set_code] = useState('');
  const [is_wrong, set_wrong] = useState(false);
  const text = useText();
  function join_coll() {
    // Other characters and any surplus are gone by now, so a wrong code here is one that is too
    // short. The panel stays open for it to be completed.
    if (code.length !== CODE_LENGTH) return set_wrong(true);
    // The panel goes away before joining starts; the form neither waits for the outcome nor shows
    // it.
    close();
    join_by_typed_code(code);
  }
  return (
    <>
      <h2>{text('coll/project/collaboration')}</h2>
      <p>{text('coll/tips/input_invite_code')}</p>
      <TypedInput
        className="coll-code-input"
        ref={(input) => input?.focus()}
        aria-label={text('coll/invite_code')}
        aria-invalid={is_wrong}
        spellCheck={false}
        value={code}
        onChange={({ target }) => {
          // From a pasted text with invite_code=k7m2p9 followed by a space and more words, the
          // match ends at the space and the field shows K7M2P9.
          set_code(find_code(target.value));
          // Any edit takes the alert away until the next attempt to join.
          set_wrong(false);
        }}
        onKeyDown={({ key }) => key === 'Enter' && join_coll()}
      />
      {is_wrong && <small role="alert">{text('coll/input_code/format_error')}</small>}
      <div className="coll-buttons">
        <LegacyButton type="primary-outline" width="100%" height={36} on_click={cancel}>
          {text('coll/cancel')}
        </LegacyButton>
        <LegacyButton type="primary" width="100%" height={36} data_report="输入邀请码-加入" on_click={join_coll}>
          {text('coll/join')}
        </LegacyButton>
      </div>
    </>
  );
}
