/*
 * Shows the entry button and, once opened, the search field with the outcome of useGlobalSearch
 * below it. A click or Ctrl/Cmd+F leads to `open`; Escape, or leaving the field while it is empty,
 * leads to `close`. Changes to the keyword go through `type`, which holds the search back while an
 * input method is composing. Composition and the earlier focus are kept in refs, since handlers
 * need their current value and no render depends on them.
 */
import './global_search_panel.css';
import { useEffect, useRef, useState } from 'react';
import { flushSync } from 'react-dom';
import { report_click } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { editor_parts } from '#document/editor_parts.ts';
import { is_held_by_other } from '#document/entities/workspace_lock.ts';
import { Plyk } from '#plyk';
import { ZuiButton } from '#ui_kit/buttons/zui_button.tsx';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { sign_names, useText } from '#ui_kit/use_text.ts';
import { useGlobalSearch } from './use_global_search.tsx';

/** Not under a dialog or painter, nor in a run. A co-editor's lock turns the workspace's keys off too, but not this one. */
const can_take_keys = () =>
  Plyk.mainWorkspace?.is_hotkey_enabled() || is_held_by_other(app_store.get_state().theatre_state.current_entity);

/** Floats over the blocks: a button that opens into a search field, with the results below it. */
export function GlobalSearchPanel() {
  const text = useText();
  const has_snackbar = useAppSelector(({ snackbar_state }) => snackbar_state.snackbars.length > 0);
  const [is_open, set_open] = useState(false);
  const [keyword, set_keyword] = useState('');
  const { outcome, search, search_after_pause } = useGlobalSearch();
  const panel = useRef<HTMLElement>(null);
  const input = useRef<HTMLInputElement>(null);
  const focused_before = useRef<Element>(null);
  const is_composing = useRef(false);

  const open = (report: string) => {
    report_click(report);
    // In a narrow window an open category would cover the field.
    Plyk.utils.hide_chaff();
    // Focus within the panel is not recorded, so pressing the shortcut again in the open field
    // keeps the element to return to.
    if (!panel.current?.contains(document.activeElement)) focused_before.current = document.activeElement;
    // The field has to be in the page before the next line; with an ordinary update the ref would
    // still be null on the first opening.
    flushSync(() => set_open(true));
    input.current?.select();
  };
  const type = (typed: string) => {
    set_keyword(typed);
    // Half-composed text is shown but not searched. The end of the composition calls this again
    // with the final text.
    if (!is_composing.current) search_after_pause(typed);
  };
  const close = () => {
    // The keyword outlives the field, so it is emptied here; otherwise it would be back at the
    // next opening.
    type('');
    set_open(false);
  };
  /** The entry, if it opened the field, is another element by now. */
  const close_by_key = () => {
    // Rendered at once, so that the first button found below is the entry again and not the one
    // inside the field.
    flushSync(close);
    const before = focused_before.current;
    // The earlier element may have left the page, and body means that nothing had the focus. In
    // both cases the entry takes it.
    const target = before?.isConnected && before !== document.body ? before : panel.current?.querySelector('button');
    if (target instanceof HTMLElement) target.focus();
    // Opening by the entry may record nothing, and an old element left here would then get the
    // focus at the next Escape.
    focused_before.current = null;
  };
  const clear = () => {
    report_click('全局搜索-清空搜索框');
    type('');
    // The button just pressed disappears with the keyword, so the focus needs a new place.
    input.current?.focus();
  };

  // biome-ignore lint/correctness/useExhaustiveDependencies: `open` uses only what stays the same
  useEffect(() => {
    const open_by_key = (event: KeyboardEvent) => {
      // `code` covers layouts where that key types another letter, and lower case covers Shift and
      // Caps Lock.
      const is_find = (event.ctrlKey || event.metaKey) && (event.key.toLowerCase() === 'f' || event.code === 'KeyF');
      if (!is_find) return;
      // Comes before the check, so the browser's own find bar stays away even when the panel may
      // not open.
      event.preventDefault();
      if (can_take_keys()) open('全局搜索-快捷键展开次数');
    };
    window.addEventListener('keydown', open_by_key);
    return () => window.removeEventListener('keydown', open_by_key);
  }, []);

  const close_if_unused = () => {
    // Runs on blur and when the mouse leaves. A keyword keeps the field open, and so does a
    // composition, whose first letters may not be in the keyword yet.
    if (!keyword && !is_composing.current) close();
  };
  const searching = (
    <p className="global-search-note" role="status">
      <Icon id="#iconiconloading" size={28} auto_rotate />
      {text('blockly/block_global_search/loading_tip')}
    </p>
  );
  return (
    <search
      ref={panel}
      className={class_names('global-search', is_open && 'open', has_snackbar && 'below-snackbar')}
      onPointerLeave={({ pointerType }) => pointerType === 'mouse' && close_if_unused()}
      // The notice would cover what is found.
      onFocus={() => editor_parts.block_errors.hide_block_error()}
      // The results have the focus once one has been clicked.
      onKeyDown={(event) => {
        if (!is_open || event.key !== 'Escape') return;
        event.preventDefault();
        close_by_key();
      }}
    >
      {is_open ? (
        <div className="global-search-field">
          <button
            type="button"
            aria-label={text('blockly/search_panel/input_placeholder')}
            onClick={() => void search(keyword)}
          >
            <Icon id="#iconicon-search" size={16} />
          </button>
          <input
            ref={input}
            value={keyword}
            maxLength={200}
            spellCheck={false}
            placeholder={text('blockly/block_global_search/input_placeholder')}
            onChange={(event) => type(event.currentTarget.value)}
            onCompositionStart={() => {
              is_composing.current = true;
            }}
            onCompositionEnd={(event) => {
              // Has to be reset before `type` is called, which would otherwise skip the search for
              // the composed text.
              is_composing.current = false;
              type(event.currentTarget.value);
            }}
            onKeyDown={({ key }) => {
              // Enter searches right away instead of waiting for the pause after typing.
              if (key === 'Enter') void search(keyword);
            }}
            onBlur={close_if_unused}
          />
          {keyword && (
            <button type="button" aria-label={text(sign_names.clear)} onClick={clear}>
              <Icon id="#iconsousuoguanbi" size={16} />
            </button>
          )}
        </div>
      ) : (
        <ZuiButton
          type="transparent-fb"
          size="custom"
          className="global-search-entry"
          tooltip={text('blockly/block_global_search/entry_icon')}
          onClick={() => open('全局搜索-点击展开次数')}
        >
          <Icon id="#iconjimusousuonew" size={24} />
        </ZuiButton>
      )}
      {outcome === 'searching' ? searching : outcome}
    </search>
  );
}
