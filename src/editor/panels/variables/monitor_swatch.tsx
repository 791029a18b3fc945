import './monitor_swatch.css';
import { list_color, monitor_look } from '#stage/facade/monitor_themes.ts';
import { icon_url } from '#stage/widgets/stage_icons.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import type { VariableKind } from './listed_variables.ts';

/** How the monitors on the stage can look, in the order in which they are offered. */
export const VARIABLE_THEMES = ['common', 'score', 'HP', 'clock', 'coin', 'pure'];
export const LIST_THEMES = ['common', 'blue', 'green', 'purple', 'red'];

/** A small image of a monitor. */
export function MonitorSwatch({ kind, theme }: { kind: VariableKind; theme: string }) {
  if (kind === 'list') {
    const background = `#${list_color(theme).toString(16).padStart(6, '0')}`;
    return (
      <span className="monitor-swatch" style={{ background }}>
        <Icon id="#iconicon_list" size={16} />
      </span>
    );
  }
  const { icon } = monitor_look({ theme, type: 'any' }, false);
  if (icon) return <img className="monitor-swatch" src={icon_url(icon)} alt="" draggable={false} />;
  return <span className={`monitor-swatch ${theme === 'pure' ? 'text-alone' : 'label'}`}>1</span>;
}
