import { useAppSelector } from '#app/store/app_store.ts';
import default_avatar from '#ui_kit/mascot/default_avatar.svg';
import { useText } from '#ui_kit/use_text.ts';
import { choose } from './release_choices.ts';

export const CollContributionLabel = { Programme: 11, Art: 12, Sound: 13, Scheme: 14, All: 15 } as const;

/** The same in every language. */
const DISPLAY_NAMES = [
  [CollContributionLabel.Programme, '编程'],
  [CollContributionLabel.Art, '美术'],
  [CollContributionLabel.Sound, '音效'],
  [CollContributionLabel.Scheme, '策划'],
  [CollContributionLabel.All, '全能'],
] as const;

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
          <label key={id}>
            <img src={avatar_url || default_avatar} alt="" referrerPolicy="no-referrer" />
            <span>{nickname}</span>
            <select
              value={label ?? CollContributionLabel.Programme}
              onChange={({ currentTarget }) => credit(id, Number(currentTarget.value))}
            >
              {DISPLAY_NAMES.map(([value, name]) => (
                <option key={value} value={value}>
                  {name}
                </option>
              ))}
            </select>
          </label>
        ))}
      </div>
    </section>
  );
}
