import './toolbox_search_panel.css';
import { useEffect, useState, useSyncExternalStore } from 'react';
import { report_block_search, report_click } from '#app/reports/analytics.ts';
import { IntlInput } from '#ui_kit/inputs/intl_input.tsx';
import { ThinkingNote } from '#ui_kit/mascot/thinking_note.tsx';
import { useText } from '#ui_kit/use_text.ts';
import { toolbox_search } from './toolbox_search.ts';

/** Ms that a keystroke waits for the next one. */
const TYPING_PAUSE = 100;

/** Their names in messages and in reports. */
const SUGGESTIONS = { translate: '翻译', clone: '克隆', special_effect: '特效', qr_code: '二维码' };

/** The field at the top of the search's flyout, with some keywords to try. */
export function ToolboxSearchPanel() {
  const text = useText();
  const [keyword, set_keyword] = useState('');
  const note = useSyncExternalStore(toolbox_search.subscribe, toolbox_search.get_note);
  useEffect(() => {
    const timer = setTimeout(() => toolbox_search.search(keyword), keyword ? TYPING_PAUSE : 0);
    return () => clearTimeout(timer);
  }, [keyword]);

  const report_search = () => {
    if (!keyword) return;
    report_click('积木盒-搜索输入');
    report_block_search(keyword);
  };
  return (
    <search className="toolbox-search" onKeyDown={({ key }) => key === 'Escape' && toolbox_search.leave()}>
      <IntlInput
        value={keyword}
        width="100%"
        max_length={18}
        clear_btn
        placeholder="blockly/search_panel/input_placeholder"
        icons_prefix={[{ img: '#iconicon-search', size: 16 }]}
        get_input_el={(input) => {
          toolbox_search.input = input;
        }}
        on_change={(event) => set_keyword(event.currentTarget.value)}
        on_blur={report_search}
      />
      {!keyword && (
        <>
          <p>{text('blockly/search_panel/guess_you_want_to_search')}</p>
          <div className="toolbox-search-suggestions">
            {Object.entries(SUGGESTIONS).map(([name, report]) => {
              const word = text(`blockly/search_panel/kw/${name}`);
              return (
                <button
                  key={name}
                  type="button"
                  data-report-click={`积木盒-提示词-${report}`}
                  onClick={() => set_keyword(word)}
                >
                  {word}
                </button>
              );
            })}
          </div>
        </>
      )}
      {note && <ThinkingNote>{text(`blockly/search_panel/${note}`)}</ThinkingNote>}
    </search>
  );
}
