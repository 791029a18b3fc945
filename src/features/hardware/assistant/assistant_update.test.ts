import { expect, test } from 'vitest';
import { fake_assistant } from '../testing/fake_assistant.ts';
import { use_quick_clock } from '../testing/quick_clock.ts';
import { checkForUpdates } from './assistant_update.ts';

use_quick_clock();

const UPDATE = { version: '2.0.0' };

test.each([
  [false, ['update-available'], UPDATE],
  [true, ['update-not-available'], undefined],
  [true, ['update-available', 'update-downloaded', 'disconnect', 'connect'], UPDATE],
  [true, ['update-available', 'disconnect', 'connect'], 'offline'],
  [true, [], 'timeout'],
])('installing: %s, the events %j end in %j', async (install, events, expected) => {
  const { sps, tell } = fake_assistant();
  for (const event of events) tell(event, UPDATE);
  expect(await checkForUpdates(sps, install).catch(({ message }) => message)).toEqual(expected);
});
