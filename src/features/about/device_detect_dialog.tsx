import './device_detect_dialog.css';
import { useEffect, useState } from 'react';
import { useDispatch } from 'react-redux';
import { get_client_config } from '#app/config/client_config.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { ThinkingNote } from '#ui_kit/mascot/thinking_note.tsx';
import { DialogActions, DialogFrame, Icon } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { check_environment } from './check_environment.ts';
import type { Judgement } from './environment_judges.ts';
import { OutsideLink } from './outside_link.tsx';

/** Tells whether this machine can run the editor well. */
export function DeviceDetectDialogComponent({ type }: { type: string }) {
  const dispatch = useDispatch();
  const translate = useText();
  const text = (name?: string) => translate(name && `device_detect_dialog/${name}`);
  const [results, set_results] = useState<Record<string, Judgement>>();
  useEffect(() => {
    if (!results) check_environment().then(set_results, console.error);
  }, [results]);
  const { community, about_links } = get_client_config();
  const pages = { download: `${community}/download`, webgl: about_links.webgl };
  return (
    <DialogFrame
      class_name="device-detect-dialog"
      title={text('title')}
      close_btn
      on_request_close={() => dispatch(close_dialog({ dialog_type: type }))}
    >
      {results ? (
        <>
          <ul>
            {Object.entries(results).map(([check, { grade, prefix, value = '', advice, link }]) => (
              <li key={check}>
                <Icon id={`#icon_result_${grade}`} size={30} />
                <strong>
                  <Icon id={`#icon_${check}`} size={25} />
                  {text(check)}
                </strong>
                <p>
                  {text(prefix)} {value}
                  {text(advice)}{' '}
                  {link && <OutsideLink text={`device_detect_dialog/${link.text}`} url={pages[link.page]} />}
                </p>
              </li>
            ))}
          </ul>
          <DialogActions
            action={{ label: text('retry'), data_report: '设置-重新检测', on_click: () => set_results(undefined) }}
          />
        </>
      ) : (
        <ThinkingNote>
          <strong>{text('detect_start')}</strong>
          {text('detect_time')}
        </ThinkingNote>
      )}
    </DialogFrame>
  );
}
