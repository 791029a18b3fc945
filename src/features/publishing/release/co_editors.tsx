import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import default_avatar from '#ui_kit/mascot/default_avatar.svg';
import { show_context_menu } from '#ui_kit/menus/context_menu_state.ts';
import { useText } from '#ui_kit/use_text.ts';
import { choose } from './release_choices.ts';

export const CollContributionLabel = { Programme: 11, Art: 12, Sound: 13, Scheme: 14, All: 15 } as const;

/** The same in every language. */
const DISPLAY_NAMES = new Map<number, string>([
  [CollContributionLabel.Programme, '编程'],
  [CollContributionLabel.Art, '美术'],
  [CollContributionLabel.Sound, '音效'],
  [CollContributionLabel.Scheme, '策划'],
  [CollContributionLabel.All, '全能'],
]);

const MENU_ROW = 36;

/** Its menu opens upwards and outside the list, which scrolls and lies at the dialog's foot. */
function CreditButton({ label, on_choose }: { label: number; on_choose(label: number): void }) {
  function open_menu({ left, top }: DOMRect) {
    const menu_items = [...DISPLAY_NAMES].map(([value, name]) => ({
      text: name,
      disable_intl: true,
      checked: value === label,
      on_click: () => on_choose(value),
    }));
    app_store.dispatch(show_context_menu({ x: left - 30, y: top - MENU_ROW * menu_items.length - 15, menu_items }));
  }
  return (
    <button
      type="button"
      className="release-credit"
      aria-haspopup="menu"
      onClick={(event) => open_menu(event.currentTarget.getBoundingClientRect())}
    >
      {DISPLAY_NAMES.get(label)}
      <Icon id="#iconicon_down1" size={12} />
    </button>
  );
}

/** The co-editors of a work, each with the contribution that they are credited with. */
export function CoEditors() {
  const text = useText();
  const co_editors = useAppSelector((state) => state.project_state.publish_coll_list);
  const credit = (id: number, label: number) =>
    choose({ publish_coll_list: co_editors.map((one) => (one.id === id ? { ...one, label } : one)) });
  return (
    <section>
      <h3>{text('coll/release/user')}</h3>
      {co_editors.length === 0 && text('coll/not_coll_user')}
      <div className="release-co-editors">
        {co_editors.map(({ id, avatar_url, nickname, label }) => (
          <fieldset key={id} aria-label={nickname}>
            <img src={avatar_url || default_avatar} alt="" referrerPolicy="no-referrer" />
            <span>{nickname}</span>
            <CreditButton label={label ?? CollContributionLabel.Programme} on_choose={(chosen) => credit(id, chosen)} />
          </fieldset>
        ))}
      </div>
    </section>
  );
}
