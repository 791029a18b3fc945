import './code_book_button.css';
import { get_client_config } from '#app/config/client_config.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { open_url } from '#app/utils/navigation.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { code_book_link } from './code_book_link.ts';

type CodeBookButtonProps = {
  /** Beside what it stands: it looks accordingly. */
  blockType?: 'has_sep' | 'nolvo' | 'ai_lab';
};

/** Opens the page of the help book on the toolbox category shown. */
export function CodeBookButton({ blockType }: CodeBookButtonProps) {
  const category = useAppSelector((state) => state.current_toolbox_state.current_toolbox_name);
  const open_page = () => {
    const { help_book } = get_client_config();
    open_url(help_book[get_language() as keyof typeof help_book] + code_book_link(category));
  };
  return (
    <div className={class_names('code-book', blockType)}>
      <LegacyButton type="dark4" width={32} height={32} tooltip="header/help_book" on_click={open_page}>
        <Icon id="#iconicon_bangzhu" size={18} />
      </LegacyButton>
    </div>
  );
}
