import './lab_dialog.css';
import '#ui_kit/icons/extension_cards_icons.ts';
import { useState } from 'react';
import { useDispatch } from 'react-redux';
import { get_client_config } from '#app/config/client_config.ts';
import { get_language } from '#app/i18n/i18n_core.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { show_toast } from '#app/store/toast_state.ts';
import { open_url } from '#app/utils/navigation.ts';
import { init_extension_module } from '#document/extensions/extension_loader.ts';
import { DialogFrame, Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { LabCategoryItem } from './lab_category_item.tsx';
import {
  add_lab_category,
  type Card,
  can_toggle,
  get_cards,
  has_hardware_tab,
  LabTab,
  report_card,
} from './lab_choice.ts';
import { LabSummary } from './lab_summary.tsx';

const tabs = [
  { tab: LabTab.EXTENSION, name: 'lab/extension_blocks', icon: '#iconicon_tuozhanjimu', report: '实验室-切换扩展积木' },
  { tab: LabTab.HARDWARE, name: 'lab/hardware_blocks', icon: '#iconicon_yingjianjimu', report: '实验室-切换硬件积木' },
];

function hint_for(tab: LabTab, cards: Card[]) {
  if (tab === LabTab.EXTENSION) return 'lab/blocks/please_select_lab_blocks';
  const has_board = cards.some(({ is_added, category }) => is_added && category);
  return has_board ? 'lab/blocks/delete_lab_blocks_hint' : 'lab/blocks/please_select_lab_hardware_blocks';
}

const are_same_cards = (a: Card[], b: Card[]) => JSON.stringify(a) === JSON.stringify(b);

const Link = ({ url, children }: { url: string; children: string }) => (
  <button type="button" className="lab-link" onClick={() => open_url(url)}>
    {children}
  </button>
);

/** Where optional categories and devices are added to the project. */
export function LabDialogComponent({ type: dialog_type }: { type: string }) {
  const dispatch = useDispatch();
  const text = useText();
  const [header_tab, set_header_tab] = useState<LabTab>(LabTab.EXTENSION);
  const [selected_keys, set_selected_keys] = useState<string[]>([]);
  const [preview_key, set_preview_key] = useState('');
  const cards = useAppSelector((state) => get_cards(header_tab, state), are_same_cards);
  const with_hardware = useAppSelector(has_hardware_tab);
  const enable_help_book = useAppSelector(({ common_state }) => common_state.ui_cfg?.help_book === true);

  // A co-editor may add what is selected here.
  const selected = selected_keys.flatMap((key) => cards.filter((card) => card.key === key && !card.is_added));
  const close = () => dispatch(close_dialog({ dialog_type }));

  async function choose_tab(tab: LabTab) {
    if (tab === header_tab) return;
    try {
      if (tab === LabTab.HARDWARE) await init_extension_module('hardware');
      set_header_tab(tab);
      set_selected_keys([]);
    } catch (error) {
      console.error(error);
      dispatch(show_toast({ content: 'bad_network_notice', type: 'error' }));
    }
  }

  function toggle(card: Card) {
    const was_selected = selected.includes(card);
    report_card(was_selected ? '取消' : '添加', card);
    set_selected_keys(was_selected ? selected_keys.filter((key) => key !== card.key) : [...selected_keys, card.key]);
  }

  function confirm() {
    close();
    add_lab_category(
      header_tab,
      cards.filter((card) => selected.includes(card)),
    );
  }

  // These lead to pages that exist in Chinese only.
  const has_hardware_tips = header_tab === LabTab.HARDWARE && get_language() === 'zh';
  const { feedback, hardware_editor } = get_client_config();
  return (
    <DialogFrame class_name="lab-dialog" is_window close_btn on_request_close={close}>
      <header>
        <h2>{text('lab/block_lab')}</h2>
        <div role="tablist">
          {tabs.slice(0, with_hardware ? 2 : 1).map(({ tab, name, icon, report }) => (
            <button
              key={tab}
              type="button"
              role="tab"
              aria-selected={tab === header_tab}
              data-report-click={report}
              onClick={() => void choose_tab(tab)}
            >
              <Icon id={icon} size={20} />
              {text(name)}
            </button>
          ))}
        </div>
      </header>
      <div key={header_tab} className="lab-cards" role="tabpanel" onMouseLeave={() => set_preview_key('')}>
        <ul>
          {cards.map((card) => (
            <LabCategoryItem
              key={card.key}
              card={card}
              is_selected={selected.includes(card)}
              is_disabled={!can_toggle(card, header_tab, cards, selected_keys)}
              enable_help_book={enable_help_book}
              on_toggle={() => toggle(card)}
              on_hover={() => {
                report_card('', card);
                set_preview_key(card.key);
              }}
            />
          ))}
        </ul>
        {has_hardware_tips && (
          <p className="lab-tip">
            还没上架想要的硬件？立即向老师<Link url={feedback}>反馈</Link>吧~
          </p>
        )}
      </div>
      <aside>
        <LabSummary
          hovered={cards.find(({ key }) => key === preview_key)}
          selected={selected}
          hint={hint_for(header_tab, cards)}
        />
      </aside>
      <footer>
        {has_hardware_tips && (
          <p className="lab-tip">
            想要将程序烧录到硬件，请前往<Link url={hardware_editor}>塔芙隆硬件</Link>编辑器
          </p>
        )}
        <LegacyButton type="primary" width={120} height={36} disable={selected.length === 0} on_click={confirm}>
          {text('lab/block_confirm') + (selected.length > 0 ? ` (${selected.length})` : '')}
        </LegacyButton>
      </footer>
    </DialogFrame>
  );
}
