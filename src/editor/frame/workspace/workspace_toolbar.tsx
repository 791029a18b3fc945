import './workspace_toolbar.css';
import { useEffect, useState } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { base_scale, max_scale, min_scale } from '#blocks/engine/workspace/scales.ts';
import { redo, undo } from '#blocks/engine/workspace/undo_redo.ts';
import { set_scale_change_hook } from '#blocks/engine/workspace/workspace_listeners.ts';
import { is_held_by_other } from '#document/entities/workspace_lock.ts';
import { Plyk } from '#plyk';
import { RunType } from '#runtime/control/run_state.ts';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { on_each_press } from '#ui_kit/double_click.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { next_scale } from './zoom_steps.ts';

const set_scale = (scale: number) => Plyk.mainWorkspace?.set_scale(scale);

/** Undo, zoom and order for the scripts shown. */
export function WorkspaceToolbar() {
  const { can_undo, can_redo } = useAppSelector((state) => state.redo_state);
  /** A co-editor holds the scripts, or the project runs with them. */
  const is_locked = useAppSelector(
    (state) =>
      state.run_state.run_state === RunType.global || is_held_by_other(state.theatre_state.current_entity, state),
  );
  const [scale, show_scale] = useState(base_scale);
  const text = useText();
  useEffect(() => {
    set_scale_change_hook(show_scale);
    return () => set_scale_change_hook(undefined);
  }, []);
  const tool = (name: string, report: string, icon: string, on_click: () => void, disable = false) => (
    <ZuiButton
      type="transparent-fb"
      size="custom"
      tooltip={text(`properties_panel/${name}`)}
      dataReport={`按钮-${report}`}
      disable={disable}
      {...on_each_press(on_click)}
    >
      <Icon id={icon} />
    </ZuiButton>
  );
  return (
    <div id="redo_undo_wrap" role="toolbar">
      {tool('recall', '撤销', '#iconicon_chehuinormal', undo, !can_undo || is_locked)}
      {tool('redo', '重做', '#iconicon_zhongzuonormal', redo, !can_redo || is_locked)}
      <hr />
      {tool('shrink', '缩小', '#iconicon_suoxiaonormal', () => set_scale(next_scale(scale, -1)), scale <= min_scale)}
      <ZuiButton
        type="transparent-fb"
        size="custom"
        className="percent"
        tooltip={text('properties_panel/normal_size')}
        dataReport="按钮-原图"
        onClick={() => set_scale(base_scale)}
      >
        {Math.round((scale / base_scale) * 100)}%
      </ZuiButton>
      {tool('expand', '放大', '#iconicon_fangdanormal', () => set_scale(next_scale(scale, 1)), scale >= max_scale)}
      <hr />
      {tool('clean_up_blocks', '整理模块', '#iconicon_zhenglinormal', () => Plyk.mainWorkspace?.clean_up(), is_locked)}
    </div>
  );
}
