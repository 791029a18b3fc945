import './fenn_panel.css';
import { get_client_config } from '#app/config/client_config.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { open_url } from '#app/utils/navigation.ts';
import { CodeBookButton } from '#blocks/toolbox/help_book/code_book_button.tsx';
import { code_book_link } from '#blocks/toolbox/help_book/code_book_link.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Only the Simplified Chinese help book has a page on these blocks. */
function open_help() {
  const { help_book } = get_client_config();
  const language = get_language() as keyof typeof help_book;
  open_url(help_book[language] + (language === 'zh' ? code_book_link('fenn') : ''));
}

/** Says what the blocks below it need. */
export function FennPanelComponent() {
  const text = useText();
  return (
    <div className="fenn-panel">
      <section>
        <h3>{text('fenn_panel/tips_head')}</h3>
        <p>
          {text('fenn_panel/tips1')}
          <button type="button" data-report-click="鹈鹕-图鉴引导" onClick={open_help}>
            {text('fenn_panel/link')}
          </button>
        </p>
        <p>{text('fenn_panel/tips2')}</p>
      </section>
      <CodeBookButton blockType="nolvo" />
    </div>
  );
}
