import { get_client_config } from '#app/config/client_config.ts';
import { open_url } from '#app/utils/navigation.ts';
import cheering from '#ui_kit/mascot/velmora_cheer.svg';
import { QrCode } from '#ui_kit/qr_code.tsx';
import { Icon, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { copy_link } from '../share/copy_link.ts';

/** The ways to a work that has just been published. */
export function ReleaseSuccess({ work_id }: { work_id: string }) {
  const text = useText();
  const { player, community, uses_local_services } = get_client_config();
  const has_player = !uses_local_services;
  const link = `${player}/new/${work_id}`;
  return (
    <div className="release-success">
      <div className={has_player ? 'release-qr' : undefined}>
        {has_player && <QrCode text={link} size={175} version={5} level="M" />}
        <img src={cheering} height={120} alt="" />
      </div>
      <p role="status">{text(`publish_dialog/${has_player ? 'app_publish_success' : 'published_here'}`)}</p>
      <footer>
        {has_player && (
          <LegacyButton type="primary-outline" height={36} padding="0 20px" on_click={() => copy_link(link)}>
            <Icon id="#iconicon_fuzhi" size={16} margin="0 6px 0 0" />
            {text('publish_dialog/copy_link')}
          </LegacyButton>
        )}
        <LegacyButton
          type="primary"
          height={36}
          padding="0 20px"
          on_click={() => open_url(`${community}/work/${work_id}`)}
        >
          <Icon id="#iconicn_project_link" size={16} margin="0 6px 0 0" />
          {text('publish_dialog/app_open_community_player')}
        </LegacyButton>
      </footer>
    </div>
  );
}
