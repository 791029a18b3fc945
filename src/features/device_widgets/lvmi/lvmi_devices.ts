/** The vendor's names for devices and their values, and what the user has of them. */

export const LvmiModel = {
  M1S: 'lumi.gateway.acn01',
  ButtonT1: 'lumi.remote.b1acn02',
  DongJingTie: 'lumi.vibration.agl01',
  DoorWindowSensorT1: 'lumi.magnet.agl02',
  BodySensor: 'lumi.motion.agl02',
  CubeT1Pro: 'lumi.remote.cagl02',
  TempHumiSensorT1: 'lumi.sensor_ht.agl02',
  LightSensor: 'lumi.sen_ill.agl01',
} as const;

/** Some models share an id. */
export const LvmiResource = {
  M1SLightStatus: '14.7.111',
  M1SBrightness: '14.7.1006',
  M1SColor: '14.7.85',
  ButtonStatus: '13.1.85',
  CubeStatus: '13.1.85',
  DongJingTieKnock: '13.3.85',
  DongJingTieMove: '13.7.85',
  DoorWindowSensorStatus: '3.1.85',
  BodySensorStatus: '3.1.85',
  TempHumiSensorTemp: '0.1.85',
  TempHumiSensorHumi: '0.2.85',
  LightSensorStatus: '0.3.85',
  SpotlightStatus: '4.1.85',
  SpotlightBrightness: '14.1.85',
  SpotlightColorTemperature: '14.2.85',
  CeilingLightStatus: '4.1.85',
  CeilingLightBrightness: '1.7.85',
  CeilingLightColorTemperature: '1.9.85',
  LedLightStatus: '4.1.85',
  LedLightBrightness: '1.7.85',
  LedLightColorTemperature: '1.9.85',
  WallSocketStatus: '4.1.85',
} as const;

export type LvmiLists = {
  devices: { did: string; deviceName: string; model: string }[];
  scenes: { sceneId: string; name: string }[];
  linkages: { linkageId: string; name: string }[];
};

/** Filled by the connected widget, and read by the blocks' menus. */
export const lvmi_lists: LvmiLists = { devices: [], scenes: [], linkages: [] };

export const getDevices = (model: string) => lvmi_lists.devices.filter((device) => device.model === model);
