import type { BlockTable } from '#blocks/definitions/building/block_table.ts';
import type { ToolboxSwitch } from '#document/project_document.ts';
import { arduino_blocks } from './arduino/arduino_blocks.ts';
import { ArduinoDevice } from './arduino/arduino_device.ts';
import type { SerialPortSocket } from './assistant/assistant_socket.ts';
import type { HardwareDevice } from './devices/hardware_device.ts';
import type { DeviceTypeId } from './hardware_state.ts';
import arduino_nano from './images/arduino_nano.svg';
import arduino_uno from './images/arduino_uno.svg';
import microbit from './images/microbit.svg';
import weeemake from './images/weeemake.svg';
import { microbit_blocks } from './microbit/microbit_blocks.ts';
import { MicrobitSerialPort } from './microbit/microbit_serial_port.ts';
import { ElfMini } from './weeemake/elf_mini.ts';
import { weeemake_blocks } from './weeemake/weeemake_blocks.ts';

export type HardwareDeviceInfo = {
  show_name: string;
  img: string;
  /** Its category, and the flyout of that. */
  category: string;
  custom: string;
  set_blocks: ToolboxSwitch;
  blocks: BlockTable;
  report_name: string;
  report_label: string;
  create(sps: SerialPortSocket): HardwareDevice;
};

const arduino = {
  category: 'arduino',
  custom: 'ARDUINO',
  set_blocks: 'block_hardware_arduino',
  blocks: arduino_blocks,
} as const;

/** A project stores only the toolbox switch, which stands for the first board that has it. */
export const hardware_device_table: Record<DeviceTypeId, HardwareDeviceInfo> = {
  hardware_arduino_uno: {
    ...arduino,
    show_name: 'Arduino Uno',
    img: arduino_uno,
    report_name: '硬件-Arduino Uno',
    report_label: 'uino',
    create: (sps) => new ArduinoDevice(sps, 'uno'),
  },
  hardware_arduino_nano: {
    ...arduino,
    show_name: 'Arduino Nano',
    img: arduino_nano,
    report_name: '硬件-Arduino Nano',
    report_label: 'nano',
    create: (sps) => new ArduinoDevice(sps, 'nano'),
  },
  hardware_weeemake: {
    category: 'weeemake',
    custom: 'WEEEMAKE',
    set_blocks: 'block_hardware_weeemake',
    blocks: weeemake_blocks,
    show_name: 'Weeemake ELF mini',
    img: weeemake,
    report_name: '硬件-Weeemake',
    report_label: 'weeemake',
    create: (sps) => new ElfMini(sps),
  },
  hardware_microbit: {
    category: 'microbit',
    custom: 'MICROBIT',
    set_blocks: 'block_hardware_microbit',
    blocks: microbit_blocks,
    show_name: 'Micro:bit',
    img: microbit,
    report_name: '硬件-Micro:bit',
    report_label: 'microbit',
    create: (sps) => new MicrobitSerialPort(sps),
  },
};

export const device_type_ids = Object.keys(hardware_device_table) as DeviceTypeId[];
