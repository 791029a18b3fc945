import { useRef } from 'react';
import { useAppSelector } from '#app/store/app_store.ts';
import { stop_running } from '#editor/frame/stop_running.ts';
import { publish } from '#features/publishing/publish.ts';
import { LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';

/** Shows the work to the community; once it is there, its new version. */
export function PublishButton() {
  const is_published = useAppSelector((state) => state.project_state.published_status !== 0);
  const is_publishing = useRef(false);
  const text = useText();
  const publish_once = async () => {
    stop_running();
    if (is_publishing.current) return;
    is_publishing.current = true;
    try {
      await publish(false);
    } finally {
      is_publishing.current = false;
    }
  };
  return (
    <LegacyButton
      classnames="header-publish"
      height={32}
      data_report="发布-入口"
      on_click={(event) => {
        event.stopPropagation();
        void publish_once();
      }}
    >
      {text(is_published ? 'header/publish_update' : 'header/publish')}
    </LegacyButton>
  );
}
