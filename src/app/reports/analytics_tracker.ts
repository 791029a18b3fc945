import { v4 as new_id } from 'uuid';
import { page_storage } from '#app/utils/page_storage.ts';
import { type DeviceReport, read_device, read_network } from './device_report.ts';
import { fetch_time_offset, now, server_time } from './report_clock.ts';
import { shorten_keys } from './shorten_keys.ts';

type Fields = Record<string, unknown>;
type QueuedEvent = { timestamp: number; id: string; event_id: string; biz_data: Fields };
type TimedEvent = { start: number; stop?: number };

/** What the user has agreed to have reported. */
type Feature = 'event' | 'view' | 'user' | 'app' | 'device';
const ALL_FEATURES: Feature[] = ['event', 'view', 'user', 'app', 'device'];

type TrackerEvent = { key: string; segmentation?: Fields; duration?: number };

type TrackerSettings = {
  product_code: string;
  url: string;
  /** Where the device's id may be shared, and who tells its public IP address. */
  cookie_domain: string;
  ip_lookup?: string;
  interval?: number;
  max_event_batch?: number;
  min_event_batch?: number;
  fail_timeout?: number;
  queue_size?: number;
  time_server_url?: string;
  features?: Feature[];
};

const DEFAULTS = {
  interval: 500,
  max_event_batch: 10,
  min_event_batch: 1,
  fail_timeout: 60_000,
  queue_size: 1000,
  features: ALL_FEATURES,
};

/** Browsers refuse more than 64 kB that shall outlast the page, and a letter may take three bytes. */
const MOST_KEPT_ALIVE = 20_000;

const page_path = () => location.pathname + location.search;

function load_queue<T>(key: string): T[] {
  try {
    const queue = JSON.parse(page_storage.get(key) ?? '[]');
    return Array.isArray(queue) ? queue : [];
  } catch {
    return [];
  }
}

/**
 * Collects events and sends them in batches in the background. What could not be sent is kept, across page loads too,
 * and tried again after a pause. Nothing here ever fails or waits where a caller could notice.
 */
export class AnalyticsTracker {
  private settings?: TrackerSettings & typeof DEFAULTS;
  private features = new Set<Feature>();
  private events: QueuedEvent[] = [];
  private batches: unknown[] = [];
  private timed = new Map<string, TimedEvent>();
  private extra_fields: Fields = {};
  private device: DeviceReport = {};
  private timer?: ReturnType<typeof setTimeout>;
  private has_pulse = false;
  private retry_after = 0;
  private is_sending = false;
  private app_end = false;
  private first_path = '';

  init(settings: TrackerSettings) {
    if (this.settings) return;
    this.settings = { ...DEFAULTS, ...settings };
    const { product_code, url, time_server_url, features } = this.settings;
    this.events = load_queue(`${product_code}_event`);
    this.batches = load_queue(`${product_code}_queue`);
    this.has_pulse = true;
    this.first_path = page_path();
    for (const feature of features) this.add_feature(feature);
    fetch_time_offset(time_server_url ?? location.href).then(() => this.tick({ immediate: false }));
    if (!product_code || !url) {
      console.error(product_code ? 'Please set url' : 'Please set product code');
      return this.turn_off();
    }
    this.report_device();
    this.start_session();
  }

  destory() {
    clearTimeout(this.timer);
    this.settings = undefined;
    this.has_pulse = false;
    this.app_end = false;
    document.removeEventListener('visibilitychange', this.on_visibility);
    window.removeEventListener('pagehide', this.end_session);
  }

  turn_on() {
    if (this.has_pulse) return;
    this.has_pulse = true;
    this.tick();
  }

  turn_off() {
    this.has_pulse = false;
  }

  clean() {
    this.events = [];
    this.batches = [];
    this.store('event', this.events);
    this.store('queue', this.batches);
  }

  add_feature = (feature: Feature) => void this.features.add(feature);
  remove_feature = (feature: Feature) => void this.features.delete(feature);
  check_feature = (feature: Feature) => this.features.has(feature);

  /** Fields that go with every batch from now on. */
  ext(fields: Fields) {
    Object.assign(this.extra_fields, fields);
  }

  add_event(event: TrackerEvent | string) {
    if (this.check_feature('event')) this.queue(typeof event === 'string' ? { key: event } : event);
  }

  private queue({ key, segmentation, duration }: TrackerEvent) {
    if (!key) return console.error('Event must have key property');
    const biz_data = { ...segmentation, ...(duration && { _dur: Math.floor(duration / 1000) }) };
    this.events.push({ timestamp: Math.floor(server_time() / 1000), id: new_id(), event_id: key, biz_data });
    this.store('event', this.events);
  }

  /** Starts measuring a time, or goes on after a pause. */
  start_event(key: string) {
    const event = this.timed.get(key);
    if (!event) this.timed.set(key, { start: now() });
    else if (event.stop) this.timed.set(key, { start: event.start + now() - event.stop });
  }

  pause_event(key: string) {
    const event = this.timed.get(key);
    if (event) event.stop ??= now();
  }

  stop_event(key: string) {
    this.timed.delete(key);
  }

  end_event({ key, segmentation }: TrackerEvent) {
    const event = this.timed.get(key);
    if (!event) return console.warn(`No time is measured for "${key}"`);
    this.timed.delete(key);
    this.queue({ key, segmentation, duration: (event.stop ?? now()) - event.start });
  }

  start_session() {
    this.queue({ key: 'EVENT_PAGE', segmentation: { path: page_path(), domain: location.host } });
    if (this.check_feature('app')) this.start_event('EVENT_EXIT');
    if (this.check_feature('view')) this.start_event('EVENT_SESSION');
    document.addEventListener('visibilitychange', this.on_visibility);
    window.addEventListener('pagehide', this.end_session);
  }

  private on_visibility = () => {
    for (const key of ['EVENT_EXIT', 'EVENT_SESSION'])
      if (this.timed.has(key)) document.hidden ? this.pause_event(key) : this.start_event(key);
  };

  end_session = () => {
    if (this.app_end) return;
    this.app_end = true;
    if (this.timed.has('EVENT_EXIT')) this.end_event({ key: 'EVENT_EXIT' });
    if (this.timed.has('EVENT_SESSION') && page_path() === this.first_path)
      this.end_event({ key: 'EVENT_SESSION', segmentation: { path: this.first_path } });
    this.tick({ end: true });
  };

  report_device() {
    if (!this.settings || !this.check_feature('device')) return;
    const { cookie_domain, ip_lookup } = this.settings;
    this.device = read_device(cookie_domain);
    if (ip_lookup) read_network(ip_lookup).then((network) => Object.assign(this.device, network));
  }

  to_request_queue(body: QueuedEvent[]) {
    if (!this.settings) return;
    if (this.batches.length > this.settings.queue_size) this.batches.shift();
    const meta = { device_type: 1, product_code: this.settings.product_code, is_dev: false };
    this.batches.push(shorten_keys({ meta, ext: { ...this.device, ...this.extra_fields }, body }));
  }

  /** One beat: makes a batch of waiting events and sends the oldest one; at the page's end it sends them all. */
  tick({ immediate = true, end = false } = {}) {
    if (!this.settings || !this.has_pulse) return;
    const { interval, min_event_batch, max_event_batch } = this.settings;
    clearTimeout(this.timer);
    this.timer = setTimeout(() => this.tick(), interval);
    if (!immediate) return;
    const waiting = this.events.length;
    const is_due = end ? waiting > 0 : waiting >= min_event_batch;
    if (is_due) this.to_request_queue(this.events.splice(0, end ? waiting : max_event_batch));
    // On a line that stalls, reports would take all connections that a browser has for one server.
    const may_send = !this.is_sending && now() > this.retry_after;
    const sent =
      this.batches.length > 0 && (end || may_send) ? this.batches.splice(0, end ? this.batches.length : 1) : [];
    if (is_due) this.store('event', this.events);
    if (is_due || sent.length) this.store('queue', this.batches);
    for (const batch of sent) void this.send(batch, end);
  }

  private async send(batch: unknown, end: boolean) {
    const settings = this.settings;
    if (!settings) return;
    const body = JSON.stringify({ alg: '', type: 0, data: batch });
    const is_beacon = end && 'sendBeacon' in navigator && !navigator.userAgent.includes('MicroMessenger');
    const is_sent = is_beacon ? navigator.sendBeacon(settings.url, body) : await this.post(body, settings);
    if (is_sent) return;
    this.batches.unshift(batch);
    this.retry_after = now() + settings.fail_timeout;
    this.store('queue', this.batches);
  }

  private async post(body: string, { url, fail_timeout }: TrackerSettings & typeof DEFAULTS) {
    this.is_sending = true;
    try {
      const signal = AbortSignal.timeout(fail_timeout);
      const keepalive = body.length <= MOST_KEPT_ALIVE;
      return (await fetch(url, { method: 'POST', body, keepalive, signal })).ok;
    } catch {
      return false;
    } finally {
      this.is_sending = false;
    }
  }

  /** Each by itself: without a network the batches grow to hundreds of kilobytes, and every click is an event. */
  private store(name: 'event' | 'queue', content: unknown[]) {
    if (this.settings) page_storage.set(`${this.settings.product_code}_${name}`, JSON.stringify(content));
  }
}
