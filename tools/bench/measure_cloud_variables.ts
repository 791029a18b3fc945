import { setTimeout as wait } from 'node:timers/promises';
import type { Browser } from 'playwright-core';
import { program_project } from '#runtime/testing/program_project.ts';
import { block, forever, repeat, warp } from '#vorn/testing';
import { TEST_VARIABLES, test_player } from '../../services/cloud_variables/test_player.ts';
import type { TestServices } from '../../services/testing.ts';
import { median, tell } from './report.ts';
import { time_frames } from './time_frames.ts';

const SECONDS = 3;
const PLAYERS = 100;
const INCREMENTS = 100;

/** Plays a saved work that changes a public variable so many times in every frame. */
async function play(browser: Browser, services: TestServices, changes: number) {
  const increase = block('change_cloud_variable', { valname: 'total', method: 'increase', n: 1 });
  const script = [block('start_on_click'), forever(warp(repeat(changes, increase)))];
  const total = { id: 'total', cvid: 'total', name: 'total', type: 'public', position: { x: 0, y: 0 }, scale: 1 };
  const project = { ...JSON.parse(program_project({ Scene: { Square: [script] } })), cloud_variables: { total } };
  const author = services.add_user();
  const id = await author.save_work({ work_url: await author.upload(JSON.stringify(project)) });
  await author.request('POST', `/tavlon/cv/tv4/sync/${id}`, TEST_VARIABLES);

  const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, serviceWorkers: 'block' });
  await page.context().addCookies([author.cookie]);
  await page.addInitScript(time_frames);
  let messages = 0;
  page.on('websocket', (socket) =>
    socket.on('framesent', ({ payload }) => {
      if (payload.includes('"update_vars"')) messages += 1;
    }),
  );
  await page.goto(`${services.url}/#${id}`);
  await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
  await page.locator('.start-button button').first().click();
  while (messages < 10) await wait(10);
  const [before, frames_before] = [messages, await page.evaluate(() => window.frame_times.length)];
  await wait(SECONDS * 1000);
  const per_second = (messages - before) / SECONDS;
  const frame = median((await page.evaluate(() => window.frame_times)).slice(frames_before));
  await page.close();
  return { frame, per_second };
}

export async function measure_frames(browser: Browser, services: TestServices) {
  const [one, many] = [await play(browser, services, 1), await play(browser, services, 1001)];
  tell('cloud', '1,000 more changes in a frame', many.frame - one.frame);
  tell('cloud', 'their messages', many.per_second);
}

/** All players increase one variable at once, each waiting for an echo before its next message. */
export async function measure_players(services: TestServices) {
  const author = services.add_user();
  const id = await author.save_work({});
  await author.request('POST', `/tavlon/cv/tv4/sync/${id}`, TEST_VARIABLES);
  await author.publish_work(id);
  const players = await Promise.all(
    Array.from({ length: PLAYERS }, () => test_player(services.url, services.add_user(), id)),
  );
  const start = performance.now();
  await Promise.all(
    players.map(async (player) => {
      for (let n = 0; n < INCREMENTS; n++)
        await player.ask('update_vars', [{ cvid: 'total', action: 'inc', value: 1 }]);
      // Its answer comes after all that this player has sent.
      await player.values();
    }),
  );
  using reader = await test_player(services.url, author, id);
  const { total } = await reader.values();
  console.log(`${PLAYERS} players counted to ${total} in ${((performance.now() - start) / 1000).toFixed(1)} s`);
  tell('cloud', 'increments lost or doubled', Math.abs(PLAYERS * INCREMENTS - Number(total)));
  for (const player of players) player[Symbol.dispose]();
}
