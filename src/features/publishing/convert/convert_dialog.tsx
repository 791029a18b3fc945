import './convert_dialog.css';
import { useEffect, useState } from 'react';
import { end_bag_timer_zentrova, report_click, start_bag_timer } from '#app/reports/analytics.ts';
import { app_store, useAppSelector } from '#app/store/app_store.ts';
import { close_dialog } from '#app/store/dialog_state.ts';
import { download_file } from '#app/utils/files.ts';
import { class_names } from '#ui_kit/class_names.ts';
import { show_error_toast } from '#ui_kit/notices/show_error_toast.ts';
import { WaitingDots } from '#ui_kit/progress/waiting_dots.tsx';
import { DialogFrame, LegacyButton } from '#ui_kit/ui_kit_index.ts';
import { useText } from '#ui_kit/use_text.ts';
import { CropView } from '../cover/crop_view.tsx';
import { type ConversionState, ConvertStatus, MAX_KNOWN_QUEUE, UPLOADED, waiting_seconds } from './conversion.ts';
import { ConvertForm } from './convert_form.tsx';
import {
  convert_text,
  type RunningConversion,
  start_conversion,
  stop_conversion,
  useRunningConversion,
} from './running_conversion.ts';

const close = () => app_store.dispatch(close_dialog({ dialog_type: 'convert_to_exe' }));

function give_up() {
  report_click('档转坊-关闭');
  stop_conversion();
  close();
}

async function download({ download_url = '', order }: RunningConversion) {
  const response = await fetch(download_url).catch(() => undefined);
  const file = response?.ok && (await response.blob().catch(() => undefined));
  if (file) download_file(`${order.name}.exe`, file);
  else show_error_toast('bad_network_notice');
}

function progress_message({ progress, queue }: ConversionState): [name: string, values?: Record<string, number>] {
  if (progress <= UPLOADED) return ['uploading_tips'];
  if (queue === 0) return ['converting_tips', { sec: Math.floor(((100 - progress) / 50) * 90) }];
  if (queue > MAX_KNOWN_QUEUE) return ['wait_max_tips'];
  return ['wait_tips', { number: queue, min: Math.floor(waiting_seconds(queue) / 60) }];
}

function ConversionView({ running }: { running: RunningConversion }) {
  const { status, progress, queue, work_size, order } = running;
  const text = useText();
  const say = (name: string, values?: Record<string, number>) => text(convert_text(name), values);
  // Another project may have been opened while the dialog was shrunk.
  const can_retry = useAppSelector((state) => state.project_state.work_id === order.work_id);
  const button = (name: string, report: string, on_click: () => void, type = 'primary') => (
    <LegacyButton type={type} width={140} height={36} data_report={report} on_click={on_click}>
      {say(name)}
    </LegacyButton>
  );
  return (
    <div className={class_names('conversion', status === ConvertStatus.CONVERTING && 'converting')}>
      <CropView {...order.icon} size={96} />
      <h3>{order.name}</h3>
      {status === ConvertStatus.CONVERTING && (
        <>
          <label>
            <progress max={100} value={progress} />
            {progress}%
          </label>
          <p>
            {say(...progress_message(running))}
            {(progress <= UPLOADED || queue === 0) && <WaitingDots />}
          </p>
          <footer>{button('minimum_convert_minimum', '档转坊-最小化', close, 'primary-outline')}</footer>
        </>
      )}
      {status === ConvertStatus.SUCCESS && (
        <>
          <p role="status">{say('convert_success')}</p>
          <footer>{button('download', '档转坊-下载', () => download(running))}</footer>
        </>
      )}
      {status === ConvertStatus.FAIL && (
        <>
          <p role="alert">{work_size ? say('work_too_large', { size: work_size }) : say('convert_fail')}</p>
          <footer>
            {button('cancel', '转换为exe格式-取消', give_up, 'primary-outline')}
            {can_retry && button('retry', '转换为exe格式-重试', () => start_conversion(order))}
          </footer>
        </>
      )}
    </div>
  );
}

/** Has the packaging service make a Windows executable of the open work. */
export function ConvertToExeComponent() {
  const text = useText();
  const running = useRunningConversion();
  const [is_restored] = useState(running !== undefined);
  useEffect(() => {
    start_bag_timer();
    return () => void end_bag_timer_zentrova();
  }, []);
  return (
    <DialogFrame
      class_name={class_names('convert-dialog', is_restored && 'restored')}
      title={text(convert_text('convert_to_exe'))}
      close_btn
      on_cancel={give_up}
      on_request_close={close}
    >
      {running ? <ConversionView running={running} /> : <ConvertForm />}
    </DialogFrame>
  );
}
