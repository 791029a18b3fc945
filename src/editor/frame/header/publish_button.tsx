import { useAppSelector } from '#app/store/app_store.ts';
import { one_at_a_time } from '#document/one_at_a_time.ts';
import { stop_running } from '#editor/frame/stop_running.ts';
import { publish } from '#features/publishing/publish.ts';
import { LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

const publish_once = one_at_a_time(() => publish(false));

/** Shows the work to the community; once it is there, its new version. */
export function PublishButton() {
  const is_published = useAppSelector((state) => state.project_state.published_status !== 0);
  const text = useText();
  return (
    <LegacyButton
      classnames="header-publish"
      height={32}
      data_report="发布-入口"
      on_click={(event) => {
        event.stopPropagation();
        stop_running();
        void publish_once();
      }}
    >
      {text(is_published ? 'header/publish_update' : 'header/publish')}
    </LegacyButton>
  );
}
