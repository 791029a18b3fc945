/*
 * Keeps one link to the service and turns what arrives there into state and events for the editor.
 * Connecting authorizes the user, opens a ServiceLink, joins, and fills the shared lvmi_lists,
 * which also tell the models of reporting devices apart. Each report is stored as the latest value
 * and time of its device and resource, where the operations can look it up, and may then start an
 * event block through on_event. The operations send their own requests back through request.
 */
import { v4 as new_id } from 'uuid';
import { get_client_config } from '#app/config/client_config.ts';
import type { DeviceWidget, WidgetEvent } from '../widget_info.ts';
import { authorize, forget_lvmi_token, read_lvmi_token, ServiceUnreachable } from './authorization.ts';
import { getDevices, type LvmiLists, LvmiModel, LvmiResource, lvmi_lists } from './lvmi_devices.ts';
import { lvmi_operations, NOBODY_AFTER, type SmartHome, status_key } from './lvmi_operations.ts';
import { LvmiServiceEvent, type ResourceReport, ServiceLink } from './service_link.ts';

/** The event block that a report starts: by its resource and, where models share that, by the device's model. */
const EVENTS: [type: string, resource: string, model?: string][] = [
  ['buttonWhen', LvmiResource.ButtonStatus, LvmiModel.ButtonT1],
  ['cubeWhen', LvmiResource.CubeStatus, LvmiModel.CubeT1Pro],
  ['dongJingTieWhen', LvmiResource.DongJingTieKnock],
  ['dongJingTieWhen', LvmiResource.DongJingTieMove],
  ['doorWindowSensorWhen', LvmiResource.DoorWindowSensorStatus, LvmiModel.DoorWindowSensorT1],
  ['bodySensorWhen', LvmiResource.BodySensorStatus, LvmiModel.BodySensor],
];

/** The editor's connection to the user's smart home, through the maker's service. */
export class LvmiWidget implements DeviceWidget, SmartHome {
  /**
   * Built before the maps below exist, so lvmi_operations may keep this object but must not read
   * them until an operation runs.
   */
  readonly operations = lvmi_operations(this);
  readonly statusMap = new Map<string, unknown>();
  readonly statusTimeMap = new Map<string, number>();
  private link: ServiceLink | undefined;
  /**
   * Set while a link is being opened and its lists are loading. Until it is cleared, is_linked
   * says no even if the socket is already open.
   */
  private connecting: Promise<void> | undefined;
  /** By device. */
  private readonly body_sensor_timers = new Map<string, ReturnType<typeof setTimeout>>();
  private readonly on_event: (event: WidgetEvent) => void;

  constructor(on_event: (event: WidgetEvent) => void) {
    this.on_event = on_event;
  }

  /** Resolves when the service has listed the user's devices. */
  async connect() {
    if (this.is_linked()) return;
    // For each call: whoever has closed the vendor's page and tries again needs it again.
    await authorize();
    // Another call may have connected while this one waited for authorization; starting again
    // would close its working link. Calls that arrive during the connecting share one attempt, and
    // a failed attempt is cleared so that the next can try again.
    if (this.is_linked()) return;
    this.connecting ??= this.initSocket().finally(() => (this.connecting = undefined));
    await this.connecting;
  }

  /**
   * The closed link stays in place, so later requests fail as unanswered. The lists are emptied
   * within the same object, since other modules hold it.
   */
  async disconnect() {
    this.link?.socket.close();
    for (const timer of this.body_sensor_timers.values()) clearTimeout(timer);
    forget_lvmi_token();
    Object.assign(lvmi_lists, { devices: [], scenes: [], linkages: [] } satisfies LvmiLists);
  }

  async request<Data>(event: LvmiServiceEvent, lvmi_param: unknown) {
    if (!this.link) throw new Error('The smart home is not connected.');
    return this.link.send<Data>(event, { session_id: new_id(), lvmi_param });
  }

  private is_linked() {
    return Boolean(this.link?.socket.connected && !this.connecting);
  }

  private async initSocket() {
    // A former socket left open would go on reconnecting and reporting.
    this.link?.socket.close();
    const token = await read_lvmi_token();
    const link = new ServiceLink(get_client_config().lvmi_service_host, token, (one) => this.handleResourceReport(one));
    // Set before joining, because join asks for scenes and linkages through request, which needs
    // it.
    this.link = link;
    try {
      await new Promise<void>((resolve, reject) => {
        link.socket.once('connect', resolve).once('connect_error', (cause) => {
          reject(new ServiceUnreachable('The smart-home service opens no socket.', { cause }));
        });
      });
      await this.join(link);
    } catch (error) {
      // Without this the socket would keep trying to connect after the caller has been told of the
      // failure.
      link.socket.close();
      throw error;
    }
    // Added only after the first join, so that it serves reconnections: the service must be joined
    // anew, and the lists are refreshed. Nobody awaits this, so a failure is only logged.
    link.socket.on('connect', () => this.join(link).catch(console.warn));
  }

  private async join(link: ServiceLink) {
    type Listed<Key extends keyof LvmiLists> = { result?: { data?: LvmiLists[Key] } };
    await link.send(LvmiServiceEvent.Join);
    const devices = await link.send<Listed<'devices'>>(LvmiServiceEvent.DeviceInfoList, { page_size: 150 });
    lvmi_lists.devices = devices?.result?.data ?? [];
    lvmi_lists.scenes = (await this.request<Listed<'scenes'>>(LvmiServiceEvent.SceneList, {}))?.result?.data ?? [];
    lvmi_lists.linkages =
      (await this.request<Listed<'linkages'>>(LvmiServiceEvent.LinkageList, {}))?.result?.data ?? [];
  }

  /**
   * A value of 1 for ButtonStatus from a listed ButtonT1 gives status "1"; a knock, whose row
   * names no model, gives its resource id. The value is stored even if no row fits.
   */
  private handleResourceReport({ subjectId: did, resourceId, value, time }: ResourceReport) {
    this.statusMap.set(status_key(did, resourceId), String(value));
    this.statusTimeMap.set(status_key(did, resourceId), Number(time));
    const is_of = (model: string) => getDevices(model).some((device) => device.did === did);
    const [type, , model] = EVENTS.find(([, resource, of]) => resource === resourceId && (!of || is_of(of))) ?? [];
    if (!type) return;
    this.on_event({ type, did, status: model ? String(value) : resourceId });
    if (model !== LvmiModel.BodySensor) return;
    // The sensor reports only that someone is there.
    clearTimeout(this.body_sensor_timers.get(did));
    const tell_nobody = () => this.on_event({ type, did, status: '0' });
    // Each new report restarts the wait of its own device only.
    this.body_sensor_timers.set(did, setTimeout(tell_nobody, NOBODY_AFTER));
  }
}
