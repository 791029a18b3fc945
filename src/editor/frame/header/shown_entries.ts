import type { IntlMenuEntry, IntlMenuItem } from '#ui_kit/menus/intl_menu.tsx';

type HeaderEntry = IntlMenuItem & {
  /** The switch of the feature; without one the entry is always there. */
  when?: boolean;
};

/** The entries that the editor offers. No line stands at an end or beside another one. */
export function shown_entries(entries: (HeaderEntry | 'divider')[]): IntlMenuEntry[] {
  const offered = entries.filter((entry) => {
    if (entry === 'divider') return true;
    const { when = true, sub_items } = entry;
    return when && sub_items?.length !== 0;
  });
  return offered.filter((entry, index) => {
    const next = offered[index + 1];
    return entry !== 'divider' || (index > 0 && next !== undefined && next !== 'divider');
  });
}
