import './expand_footer.css';
import { LegacyButton } from '#ui_kit/buttons/legacy_button.tsx';
import { Icon } from '#ui_kit/icons/icon.tsx';

type ExpandFooterProps = {
  /** What the list holds. */
  label: string;
  has_items: boolean;
  is_expanded: boolean;
  on_expand_btn_click: () => void;
};

/** Foot of a list that shows its first items until it is expanded. */
export const ExpandFooter = ({ label, has_items, is_expanded, on_expand_btn_click }: ExpandFooterProps) => (
  <>
    {has_items && !is_expanded && <div className="expand-footer-more th1-text-0">...</div>}
    <div className="expand-footer th1-border-impt-7">
      {has_items && (
        <LegacyButton
          type="dark"
          border_radius="0 0 4px 4px"
          width={40}
          height={12}
          aria-label={label}
          aria-expanded={is_expanded}
          on_click={on_expand_btn_click}
        >
          <Icon id={is_expanded ? '#iconshangla' : '#iconxiala'} size={14} class_name="th1-text-0 th1-text-s2" />
        </LegacyButton>
      )}
    </div>
  </>
);
