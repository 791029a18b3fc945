/*
 * Draws the top of the dialog: title, coins, tabs and search. The tabs and the search field both
 * steer the list controller, and the controller in turn tells the field when a search is over. The
 * coins and the mall's tab appear only if the UI configuration has the mall.
 */
import { useEffect, useRef, useState } from 'react';
import { is_desktop_offline_mode } from '#app/desktop/desktop_bridge.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { SearchInput } from '#ui_kit/inputs/input_presets.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { LibraryTab } from '../material_dialog_state.ts';
import { useDialogState, useSession } from './session_context.ts';

/**
 * In milliseconds from the last change: three letters typed 300 apart start one search, 700 after
 * the third.
 */
const SEARCH_DELAY = 700;
const KEYWORD_MAX_LENGTH = 20;

export function MaterialDialogHeader() {
  const text = useText();
  // Without a ui_cfg this is undefined, which hides the mall's parts just as false does.
  const has_mall = useAppSelector((state) => state.common_state.ui_cfg?.material_mall);
  return (
    <header className="material-header">
      <div className="material-header-title">
        <h2>{text('material_dialog/header/material_repo')}</h2>
        {has_mall && <Coins />}
      </div>
      <div className="material-tabs" role="tablist">
        {!is_desktop_offline_mode() && (
          <Tab tab={LibraryTab.LIBRARY} icon="#iconicn_sucai_act" label="material_dialog/my_material" />
        )}
        {has_mall && <Tab tab={LibraryTab.MALL} icon="#iconicn_sucaishangchang" label="material_dialog/header/mall" />}
      </div>
      <SearchField />
    </header>
  );
}

function Coins() {
  const text = useText();
  const gold = useDialogState((state) => state.gold);
  return (
    <div className="material-coins">
      <Icon id="#iconicn_coin" size={16} class_name="material-coin" />
      {text('material_dialog/header/gold')}
      <b>{gold}</b>
      <div className="material-coins-notice" role="tooltip">
        <b>{text('material_dialog/header/gold_title')}</b>
        <span>{text('material_dialog/header/gold_body_1')}</span>
        <span>{text('material_dialog/header/gold_body_2')}</span>
      </div>
    </div>
  );
}

function Tab({ tab, icon, label }: { tab: LibraryTab; icon: string; label: string }) {
  const text = useText();
  const { list } = useSession();
  // The mark follows the state and not the click, so it moves only once the controller has changed
  // the tab.
  const is_current = useDialogState((state) => state.current_tab === tab);
  return (
    <button type="button" role="tab" aria-selected={is_current} onClick={() => list.change_dialog_tab(tab)}>
      <Icon id={icon} size={18} />
      {text(label)}
    </button>
  );
}

function SearchField() {
  const text = useText();
  const { list } = useSession();
  const [typed, set_typed] = useState('');
  // A ref, because a new timer needs no redraw and the listener below, set up once for a list,
  // must still find the latest one.
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);

  // Going to another list ends the search, also one that is still waiting.
  useEffect(() => {
    // Emptying the field alone would not do: a keyword typed 300 ms before the change would still
    // be searched 400 ms after it, in the new list.
    const stop_listening = list.on_search_end(() => {
      clearTimeout(timer.current);
      set_typed('');
    });
    return () => {
      // The timer would outlive the field and start a search after the dialog has gone.
      stop_listening();
      clearTimeout(timer.current);
    };
  }, [list]);

  return (
    <SearchInput
      value={typed}
      maxLength={KEYWORD_MAX_LENGTH}
      placeholder={text('material_dialog/header/search_placeholder')}
      clearLabel={text(sign_names.clear)}
      onChange={({ currentTarget: { value } }) => {
        // The field shows the letter at once; only the search waits. Deleting the last letter
        // takes the same way and sends an empty keyword.
        set_typed(value);
        clearTimeout(timer.current);
        timer.current = setTimeout(() => list.start_search(value), SEARCH_DELAY);
      }}
    />
  );
}
