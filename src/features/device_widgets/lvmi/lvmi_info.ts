/** The smart-home widget's blocks. Their words are Chinese in every language, like the vendor's app. */
import type { WidgetBlockSpec, WidgetInfo, WidgetOption, WidgetParamSpec } from '../widget_info.ts';
import body_sensor from './images/body_sensor.svg?inline';
import cube from './images/cube.svg?inline';
import door_sensor from './images/door_sensor.svg?inline';
import home from './images/home.svg?inline';
import vibration_sensor from './images/vibration_sensor.svg?inline';
import wireless_switch from './images/wireless_switch.svg?inline';
import { getDevices, LvmiModel, LvmiResource, lvmi_lists } from './lvmi_devices.ts';

const own = (key: string, defaultText: string, fieldOptions: () => WidgetOption[]): WidgetParamSpec => ({
  key,
  fieldType: 'dropdown',
  defaultText,
  fieldOptions,
});

const device = (model: string, defaultText: string) =>
  own('did', defaultText, () => getDevices(model).map(({ deviceName, did }) => ({ label: deviceName, value: did })));

const choice = (key: string, label: string, values: Record<string, string>): WidgetParamSpec => ({
  key,
  label,
  fieldType: 'dropdown',
  fieldOptions: Object.entries(values).map(([label, value]) => ({ label, value })),
});

const detects = (values: Record<string, string>) => choice('status', '检测到', values);

/** Each has an event block and a condition. */
const sensors = [
  {
    key: 'button',
    icon: wireless_switch,
    params: [device(LvmiModel.ButtonT1, '无线开关'), choice('status', '被', { 单击: '1', 双击: '2', 长按: '16' })],
  },
  {
    key: 'dongJingTie',
    icon: vibration_sensor,
    params: [
      device(LvmiModel.DongJingTie, '动静贴'),
      detects({ 震动: LvmiResource.DongJingTieKnock, 移动: LvmiResource.DongJingTieMove }),
    ],
  },
  {
    key: 'doorWindowSensor',
    icon: door_sensor,
    params: [device(LvmiModel.DoorWindowSensorT1, '门窗传感器'), detects({ 打开: '1', 关闭: '0' })],
  },
  {
    key: 'bodySensor',
    icon: body_sensor,
    params: [
      device(LvmiModel.BodySensor, '人体传感器'),
      { ...detects({ 有人: '1', '1min内无人': '0' }), labelAfter: '经过' },
    ],
  },
  {
    key: 'cube',
    icon: cube,
    params: [
      device(LvmiModel.CubeT1Pro, '魔方控制器'),
      detects({ 翻转90度: '0', 翻转180度: '1', 轻推: '2', 平面旋转: '16', 摇一摇: '3', 敲击两下: '17' }),
    ],
  },
];

const gateway = device(LvmiModel.M1S, 'M1S网关');
const scene = own('id', '场景', () => lvmi_lists.scenes.map(({ name, sceneId }) => ({ label: name, value: sceneId })));
const linkage = own('id', '自动化', () =>
  lvmi_lists.linkages.map(({ name, linkageId }) => ({ label: name, value: linkageId })),
);

const groups: WidgetBlockSpec[][] = [
  sensors.map(({ key, icon, params }) => ({
    type: 'event',
    key: `${key}When`,
    label: '当',
    params,
    icon,
  })),
  [
    { key: 'sceneRun', label: '执行', params: [scene] },
    { key: 'linkageEnable', params: [choice('enable', '', { 打开: '1', 关闭: '0' }), linkage] },
  ],
  [
    { key: 'm1sLightSetStatus', params: [gateway, choice('value', '夜灯', { 亮起: '1', 熄灭: '0' })] },
    {
      key: 'm1sSetBrightness',
      params: [
        gateway,
        {
          key: 'value',
          label: '夜灯 亮度为',
          defaultValue: 50,
          fieldOptions: { min: [10, '暗'], max: [100, '亮'], controller: true },
        },
      ],
    },
    {
      key: 'm1sSetColor',
      params: [
        gateway,
        { key: 'value', label: '夜灯 颜色为', fieldType: 'colour', fieldOptions: { defaultValue: '#ff0000' } },
      ],
    },
  ],
  sensors.map(({ key, params }) => ({ key: `${key}Is`, valueType: 'Boolean', params })),
  [
    {
      key: 'tempHumiSensorGet',
      valueType: 'Number',
      params: [
        device(LvmiModel.TempHumiSensorT1, '温湿度传感器'),
        choice('resourceId', '检测到的', {
          温度: LvmiResource.TempHumiSensorTemp,
          湿度: LvmiResource.TempHumiSensorHumi,
        }),
      ],
    },
    {
      key: 'lightSensorGet',
      valueType: 'Number',
      params: [{ ...device(LvmiModel.LightSensor, '光照传感器'), labelAfter: '检测到的光照强度' }],
    },
  ],
];

export const lvmi_info: WidgetInfo = { type: 'WIDGET_LVMI', title: 'Aqara', icon: home, color: '#00AFC3', groups };
