import type { CloudVariableRecord, VariableRecord } from '#document/project_document.ts';
import { MonitorTheme } from '../widgets/monitor_looks.ts';

type MonitorRecord = Pick<VariableRecord | CloudVariableRecord, 'type'> & { theme?: string };

type Look = { theme: MonitorTheme; icon?: string };

/** A theme of a project may be any word, also one that every object knows. */
const table = <V>(looks: Record<string, V>) => new Map(Object.entries(looks));

const LOOKS = table<Look>({
  common: { theme: MonitorTheme.DEFAULT },
  pure: { theme: MonitorTheme.PLAIN_TEXT },
  score: { theme: MonitorTheme.ICON, icon: 'variable-score' },
  HP: { theme: MonitorTheme.ICON, icon: 'variable-life' },
  clock: { theme: MonitorTheme.ICON, icon: 'variable-time' },
  coin: { theme: MonitorTheme.ICON, icon: 'variable-coin' },
});

/** How the monitor of a variable looks. */
export function monitor_look({ theme = 'common', type }: MonitorRecord, is_cloud: boolean) {
  const look = LOOKS.get(theme) ?? { theme: MonitorTheme.DEFAULT };
  if (!is_cloud || look.theme !== MonitorTheme.DEFAULT) return look;
  const icon = type === 'private' ? 'cloud-variable-private' : 'cloud-variable-public';
  return { theme: MonitorTheme.DEFAULT_WITH_ICON, icon };
}

const LIST_COLORS = table({
  common: 0xfdaa31,
  blue: 0x3369e7,
  green: 0x4caf50,
  purple: 0xaf62e9,
  red: 0xff6b5f,
});

export const list_color = (theme = 'common') => LIST_COLORS.get(theme) ?? 0xfdaa31;

export const is_list = ({ type }: { type: string }) => type === 'list' || type === 'public_list';
