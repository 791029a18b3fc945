/*
 * Lets the author copy an invitation link or a bare code, and replace the code by a new one. The
 * code is fetched on mounting and whenever the list of members changes, and is kept in state for
 * the next click. Copying and renewing both end in copy, which uses the code at hand or asks the
 * server, shows the fields and then writes to the clipboard.
 */
import { useCallback, useEffect, useState } from 'react';
import { get_client_config } from '#app/config/client_config.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { is_loopback_url } from '#app/utils/urls.ts';
import { copy_text } from '#ui_kit/notices/copy_text.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { delete_invite_code, get_invite_code } from '../coll_http_api.ts';

/** A field leaves line ends out, and would join the words around them. */
const in_one_line = (text: string) => text.replaceAll('\n', ' ');

/** The author's means of inviting: a link and a code, to copy and to renew. */
export function InviteFooter({ work_id }: { work_id: string }) {
  // True while the work is being saved as well, so renewing and the first copy button are disabled
  // then too.
  const is_full = useAppSelector(
    ({ project_state, save_state }) =>
      project_state.coll_users.length >= project_state.max_number_of_people || save_state.is_saving,
  );
  // Read only to run the fetching effect again when the list changes.
  const members = useAppSelector((state) => state.project_state.coll_users);
  // Empty as long as no code is known, which makes copy ask the server for one.
  const [code, set_code] = useState('');
  // Set once a copy has obtained a code, even if the clipboard then refuses, so the text can still
  // be selected by hand.
  const [has_fields, show_fields] = useState(false);
  const text = useText();
  // The spaces after the code matter: find_code in the panel reads the code from a pasted
  // invitation up to the first character that is not part of a word.
  const invitation = (invite_code: string) =>
    `${get_client_config().tavlon4}?invite_code=${invite_code}   ${text('coll/invite_url_text', { invite_code })}`;

  /** Safari lets only the click itself copy, not what follows an answer of the server: the code is there before. */
  const fetch_code = useCallback(() => void get_invite_code(work_id).then(set_code, () => {}), [work_id]);
  // biome-ignore lint/correctness/useExhaustiveDependencies: whoever was removed comes back with a new code only
  useEffect(fetch_code, [fetch_code, members]);

  // The default is the code of the current render. A caller that has just made it invalid must
  // pass an empty one, as refresh_link does, because its own set_code shows only in the next
  // render.
  async function copy(format: (code: string) => string, content: string, known = code) {
    const current =
      known || (await get_invite_code(work_id).catch(() => show_error_toast('coll/invite_url_copy/fail')));
    if (!current) return;
    // Stored before the clipboard is tried, so a refused copy leaves the code ready for the next
    // click.
    set_code(current);
    show_fields(true);
    // After an answer of the server Safari refuses. The next click copies.
    if (!(await copy_text(format(current), content))) show_error_toast('coll/invite_url_copy/fail');
  }
  const copy_link = () => copy(invitation, 'coll/invite_url_copy/success');
  function refresh_link() {
    // Empties the field at once, so the old code is not on show while the server deletes it.
    set_code('');
    // The second handler answers only for the deletion; copy reports its own failures.
    return delete_invite_code(work_id).then(
      () => copy(invitation, 'coll/refresh_url_success', ''),
      () => {
        // The field was emptied beforehand, so the code that the server still has is fetched
        // again.
        fetch_code();
        show_error_toast('coll/refresh_url_fail');
      },
    );
  }
  // A plain function, not a component: a component defined in here would be a new type at each
  // render, and its input would be mounted again and lose focus and selection.
  const field = (value: string, name: string, label: string, data_report: string, on_click: () => void) => (
    <div className="coll-line">
      <input readOnly value={value} aria-label={text(name)} onFocus={({ target }) => target.select()} />
      <LegacyButton type="primary" width={116} height={32} {...{ data_report, on_click }}>
        {text(label)}
      </LegacyButton>
    </div>
  );
  // While no code is known the link field stays empty, rather than showing an invitation without a
  // code. For the code alone, String serves as the format that leaves it unchanged.
  return (
    <div className="coll-invite">
      <div className="coll-line">
        <h3>
          {text('coll/invite_url_share')} <small>{text('coll/invite_code_validity_limit')}</small>
        </h3>
        <LegacyButton width={28} height={28} tooltip="coll/refresh_url_tips" disable={is_full} on_click={refresh_link}>
          <Icon id="#iconicn-shuaxin" size={16} />
        </LegacyButton>
      </div>
      {has_fields ? (
        <>
          {field(
            code && in_one_line(invitation(code)),
            'coll/invite_url_share',
            'coll/copy_invite_url',
            '开放协作-复制链接',
            copy_link,
          )}
          {is_loopback_url(get_client_config().tavlon4) && <small>{text('coll/local_invite_url')}</small>}
          {field(code, 'coll/invite_code', 'coll/copy_invite_code', '开放协作-复制邀请码', () =>
            copy(String, 'coll/invite_code_copy/success'),
          )}
        </>
      ) : (
        <div className="coll-line">
          <small>
            {text('coll/auth_invite_user')}
            <br />
            {text('coll/editable')}
          </small>
          <LegacyButton
            type="primary"
            width={116}
            height={32}
            disable={is_full}
            data_report="协作-复制链接"
            on_click={copy_link}
          >
            {text('coll/invite_url_copy')}
          </LegacyButton>
        </div>
      )}
    </div>
  );
}
