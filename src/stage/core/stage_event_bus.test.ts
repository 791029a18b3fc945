// @vitest-environment page
import { expect, test } from 'vitest';
import { ErrorMsg } from './result.ts';
import { StageEventBus } from './stage_event_bus.ts';

test('a disabled bus is silent until it has been enabled as often, but still ends drags', () => {
  const bus = new StageEventBus();
  const heard: string[] = [];
  bus.add_listener('scene:current_scene_changed', (id) => heard.push(id));
  bus.add_listener('break', () => heard.push('break'));
  bus.disable();
  bus.disable();
  bus.enable();
  bus.fire('scene:current_scene_changed', 'dropped');
  bus.emit_break_event();
  expect(bus.enable()).toBeUndefined();
  bus.fire('scene:current_scene_changed', 'heard');
  expect(bus.enable()).toBeInstanceOf(ErrorMsg);
  expect(bus.is_enabled()).toBe(true);
  expect(heard).toEqual(['break', 'heard']);
});
