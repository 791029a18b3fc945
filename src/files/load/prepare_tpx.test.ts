// @vitest-environment happy-dom
import { expect, test } from 'vitest';
import { create_editor_intl } from '#app/i18n/create_editor_intl.ts';
import { set_intl } from '#app/i18n/intl.ts';
import { en_US } from '#locales/en_US.ts';
import { prepare_tpx } from './prepare_tpx.ts';

set_intl(create_editor_intl({ intl_lang_name: 'en', tavlon_language: en_US.tavlon, blockly_language: {} }));

test.each([
  [{ hardware_devices: { uno: { name: 'Arduino Uno' } } }, ['filtered_block']],
  [{ hardware_devices: {} }, []],
  [undefined, []],
])('a project with the old hardware record %j opens with the notices %j', (hardware, notices) => {
  expect(prepare_tpx({ version: 25, theatre: {}, hardware }).notices).toEqual(notices);
});

test('monitors without a stored place come one below the other', () => {
  const variable = { name: 'points', type: 'any', value: 0 };
  const kept = { x: 5, y: 6 };
  const { tpx } = prepare_tpx({
    version: 25,
    theatre: {},
    variables: { a: variable, b: { ...variable, position: kept }, c: variable } as never,
  });
  const places = Object.values(tpx.variables).map(({ position }) => position);
  expect(places).toEqual([{ x: -300, y: 440 }, kept, { x: -300, y: 320 }]);
});

test('what a file lists again and again is there once', () => {
  const again = (id: string) => [id, id, id];
  const { tpx } = prepare_tpx({
    version: 25,
    theatre: {
      scenes: { scene: { group_order: again('group') } },
      groups: { group: { actors: again('cat') } },
      actors: { cat: { styles: again('grey') } },
    } as never,
  });
  const { scenes, groups, actors } = tpx.theatre;
  expect([scenes.scene?.group_order, groups.group?.actors, actors.cat?.styles]).toEqual([['group'], ['cat'], ['grey']]);
});
