import { sleep } from '#app/utils/sleep.ts';
import { is_url } from '#app/utils/urls.ts';
import * as api from './packaging_api.ts';

export const ConvertStatus = { WAIT: 0, CONVERTING: 1, SUCCESS: 2, FAIL: 3 } as const;
export const MAX_KNOWN_QUEUE = 200;
/** The uploads fill the bar up to here, the queue up to 60, and the packaging the rest. */
export const UPLOADED = 10;

const POLL_INTERVAL = 5000;

/** Gives the request for the packager, or the size in megabytes of a work that is too large. */
export type UploadPack = () => Promise<api.PackRequest | { work_size: number }>;

export type ConversionState = {
  status: (typeof ConvertStatus)[keyof typeof ConvertStatus];
  /** As it is shown: it never goes down, and only the service's word takes it past 99. */
  progress: number;
  /** The tasks ahead of this one. */
  queue: number;
  download_url?: string;
  work_size?: number;
};

/** The service packs three works in a minute and a half. */
export const waiting_seconds = (queue: number) => 90 * Math.ceil((queue + 1) / 3);

const queue_of = ({ queue_len = 0 }: api.PackStatus) => (queue_len === -1 ? MAX_KNOWN_QUEUE + 1 : queue_len);

/** One attempt to have an executable made. It starts at once, and runs until it has a result or is stopped. */
export class Conversion {
  state: ConversionState = { status: ConvertStatus.CONVERTING, progress: 0, queue: 0 };
  private readonly on_change: (state: ConversionState) => void;
  private task_id: api.TaskId | undefined;
  private animation: ReturnType<typeof setInterval> | undefined;
  private is_stopped = false;

  constructor(upload: UploadPack, on_change: (state: ConversionState) => void) {
    this.on_change = on_change;
    this.animate(UPLOADED, 1000);
    this.run(upload).catch((error) => {
      console.warn('The conversion failed', error);
      this.end({});
    });
  }

  /** Also tells the service, which may not have finished the task. */
  stop() {
    this.is_stopped = true;
    clearInterval(this.animation);
    if (this.task_id !== undefined) api.stop_pack(this.task_id);
  }

  private async run(upload: UploadPack) {
    const request = await upload();
    if (this.is_stopped) return;
    if ('work_size' in request) return this.end(request);
    this.task_id = await api.request_pack(request);
    if (this.is_stopped) return this.stop();
    if (this.task_id === undefined) return this.end({});
    const first = await api.fetch_pack_status(this.task_id);
    if (!first) return this.end({});
    api.track_pack_queue('queue_len', queue_of(first) > MAX_KNOWN_QUEUE ? -1 : queue_of(first));
    api.track_pack_queue('queue_time', waiting_seconds(queue_of(first)));
    await this.follow(this.task_id, first);
  }

  private async follow(task_id: api.TaskId, first: api.PackStatus) {
    const places = queue_of(first) + 1;
    let answer: api.PackStatus | undefined = first;
    while (!this.is_stopped) {
      if (answer?.status === ConvertStatus.FAIL) return this.end({});
      if (answer?.status === ConvertStatus.SUCCESS) return this.end(answer);
      if (answer) this.show_place(answer, places);
      await sleep(POLL_INTERVAL);
      if (!this.is_stopped) answer = await api.fetch_pack_status(task_id);
    }
  }

  private show_place(answer: api.PackStatus, places: number) {
    const queue = queue_of(answer);
    const packed = queue === 0 ? Math.floor(0.4 * (answer.progress ?? 0)) : 0;
    const target = UPLOADED + Math.floor((50 * Math.max(places - queue, 0)) / places) + packed;
    this.change({ queue });
    this.animate(Math.min(target + 1, 99), 100);
  }

  private animate(goal: number, step_time: number) {
    clearInterval(this.animation);
    this.animation = setInterval(() => {
      if (this.state.progress < goal) this.change({ progress: this.state.progress + 1 });
      else clearInterval(this.animation);
    }, step_time);
  }

  private end({ download_url = '', work_size }: Pick<ConversionState, 'download_url' | 'work_size'>) {
    clearInterval(this.animation);
    if (is_url(download_url)) this.change({ status: ConvertStatus.SUCCESS, progress: 100, download_url });
    else this.change({ status: ConvertStatus.FAIL, work_size });
  }

  private change(fields: Partial<ConversionState>) {
    this.state = { ...this.state, ...fields };
    if (!this.is_stopped) this.on_change(this.state);
  }
}
