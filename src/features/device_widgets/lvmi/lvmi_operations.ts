/** What the smart-home blocks do. A request that fails lets the script go on. */
import { colord } from 'colord';
import { clamp } from '#app/utils/numbers.ts';
import { type DeviceWidget, is_choice } from '../widget_info.ts';
import { LvmiResource } from './lvmi_devices.ts';
import { LvmiServiceEvent } from './service_link.ts';

export type SmartHome = {
  /** By `status_key`: the last value that was reported or read, and the time of the last report. */
  statusMap: Map<string, unknown>;
  statusTimeMap: Map<string, number>;
  request<Data>(event: LvmiServiceEvent, lvmi_param: unknown): Promise<Data | undefined>;
};

type Args = Record<string, unknown>;

export const status_key = (did: string, resource: unknown) => `${did}/${resource}`;

/** How long after the body sensor's last report nobody is there, in ms. */
export const NOBODY_AFTER = 60_000;
const NOT_READ = -1;

const as_given = (value: unknown) => value;
const brightness = (value: unknown) => clamp(Number(value) || 0, 10, 100);
const kelvin = (value: unknown) => clamp(Number(value) || 0, 2700, 6500);
/** The top byte is the brightness. */
function light_color(value: unknown) {
  const { r, g, b } = colord(String(value)).toRgb();
  return (100 << 24) + (r << 16) + (g << 8) + b;
}

/** Operations that write one resource. The widget has blocks for the gateway's only. */
const WRITES: Record<string, [resource: string, convert: (value: unknown) => unknown]> = {
  m1sLightSetStatus: [LvmiResource.M1SLightStatus, as_given],
  m1sSetBrightness: [LvmiResource.M1SBrightness, brightness],
  m1sSetColor: [LvmiResource.M1SColor, light_color],
  spotlightSetStatus: [LvmiResource.SpotlightStatus, as_given],
  spotlightSetBrightness: [LvmiResource.SpotlightBrightness, brightness],
  spotlightSetColorTemperature: [LvmiResource.SpotlightColorTemperature, kelvin],
  ceilingLightSetStatus: [LvmiResource.CeilingLightStatus, as_given],
  ceilingLightSetBrightness: [LvmiResource.CeilingLightBrightness, brightness],
  ceilingLightSetColorTemperature: [LvmiResource.CeilingLightColorTemperature, kelvin],
  ledLightSetStatus: [LvmiResource.LedLightStatus, as_given],
  ledLightSetBrightness: [LvmiResource.LedLightBrightness, brightness],
  ledLightSetColorTemperature: [LvmiResource.LedLightColorTemperature, kelvin],
  wallSocketSetStatus: [LvmiResource.WallSocketStatus, as_given],
};

/** The operation of a block whose menu `field` must have a choice; without one it gives `neutral`. */
const chosen = (field: string, neutral: unknown, run: (id: string, args: Args) => unknown) => (args: Args) => {
  const id = args[field];
  return is_choice(id) ? run(id, args) : neutral;
};

export function lvmi_operations(home: SmartHome): DeviceWidget['operations'] {
  const command = async (event: LvmiServiceEvent, parameters: unknown) =>
    void (await home.request(event, parameters).catch(console.warn));

  /** Asks the device only while nothing is known; its reports keep the value current. */
  async function current(did: string, resource: unknown) {
    const key = status_key(did, resource);
    if (home.statusMap.has(key)) return home.statusMap.get(key);
    try {
      const parameters = [{ subject_id: did, resource_ids: [resource] }];
      const data = await home.request<{ result?: { value?: unknown }[] }>(LvmiServiceEvent.Read, parameters);
      home.statusMap.set(key, data?.result?.[0]?.value ?? NOT_READ);
      return home.statusMap.get(key);
    } catch (error) {
      console.warn(error);
      return NOT_READ;
    }
  }

  /** A press or a knock answers one check. */
  function take(did: string, resource: unknown) {
    const value = home.statusMap.get(status_key(did, resource));
    home.statusMap.delete(status_key(did, resource));
    return value;
  }

  function body_sensor_is(did: string, { status }: Args) {
    const key = status_key(did, LvmiResource.BodySensorStatus);
    const time = home.statusTimeMap.get(key);
    if (!time) return false;
    const age = Date.now() - time;
    return status === '1' ? age < NOBODY_AFTER && home.statusMap.get(key) === '1' : age > NOBODY_AFTER;
  }

  const writes = Object.entries(WRITES).map(([key, [resource_id, convert]]) => [
    key,
    chosen('did', undefined, (subject_id, { value }) =>
      command(LvmiServiceEvent.Write, [{ subject_id, resources: [{ resource_id, value: convert(value) }] }]),
    ),
  ]);

  return {
    ...Object.fromEntries(writes),
    sceneRun: chosen('id', undefined, (scene_id) => command(LvmiServiceEvent.SceneRun, { scene_id })),
    linkageEnable: chosen('id', undefined, (linkage_id, { enable }) =>
      command(LvmiServiceEvent.LinkageEnable, { linkage_id, enable: Number(enable) }),
    ),
    buttonIs: chosen('did', false, (did, { status }) => take(did, LvmiResource.ButtonStatus) === status),
    cubeIs: chosen('did', false, (did, { status }) => take(did, LvmiResource.CubeStatus) === status),
    dongJingTieIs: chosen('did', false, (did, { status }) => Boolean(take(did, status))),
    doorWindowSensorIs: chosen(
      'did',
      false,
      async (did, { status }) => (await current(did, LvmiResource.DoorWindowSensorStatus)) === status,
    ),
    bodySensorIs: chosen('did', false, body_sensor_is),
    tempHumiSensorGet: chosen('did', 0, async (did, { resourceId }) =>
      (Number(await current(did, resourceId)) / 100).toFixed(2),
    ),
    lightSensorGet: chosen('did', 0, (did) => current(did, LvmiResource.LightSensorStatus)),
    m1sGetBrightness: chosen('did', 0, (did) => current(did, LvmiResource.M1SBrightness)),
  };
}
