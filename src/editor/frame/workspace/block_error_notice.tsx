import './block_error_notice.css';
import { get_client_config } from '#app/config/client_config.ts';
import { useAppSelector } from '#app/store/app_store.ts';
import { Icon } from '#ui_kit/icons/icon.tsx';
import { useText } from '#ui_kit/use_text.ts';

const WEBGL_HELP = '/tavlon/knowledge/ru-he-kai-qi-webgl.html';

/** Says at a block what went wrong there. Others find it by its class. */
export function BlockErrorNotice() {
  const { show_error, error_string, left, bottom, show_more_info } = useAppSelector((state) => state.error_state);
  const text = useText();
  if (!show_error) return null;
  return (
    <div className="block_error_notice_wrap" role="alert" data-run-control style={{ left, bottom }}>
      <Icon id="#iconicon_jinggao" />
      <span>
        {error_string}{' '}
        {show_more_info && (
          <a href={new URL(WEBGL_HELP, get_client_config().help_book.zh).href} target="_blank" rel="noreferrer">
            {text('block_error_notice/more_info')}
          </a>
        )}
      </span>
    </div>
  );
}
