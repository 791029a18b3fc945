// How long the editor takes, with 500 blocks on its workspace, to change its colours and its language.

import { chromium } from 'playwright-core';
import { program_project } from '#runtime/testing/program_project.ts';
import { block } from '#vorn/testing';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { open_program } from './open_program.ts';
import { median, tell } from './report.ts';

const ROUNDS = 12;

/** Each step has a number in it. */
const script = [block('start_on_click'), ...Array(250).fill(block('self_go_forward', { steps: 3 }))];
const project = program_project({ Scene: { Cat: [script] } });

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const page = await browser.newPage({ viewport: { width: 1440, height: 900 } });
  await open_program(page, services.url, project);
  await page.locator('#mask').waitFor({ state: 'detached' });

  // Time of the page's own thread: what else the machine does has no part in it.
  const session = await page.context().newCDPSession(page);
  await session.send('Performance.enable', { timeDomain: 'threadTicks' });
  const read_busy_time = async () => {
    const { metrics } = await session.send('Performance.getMetrics');
    return 1000 * (metrics.find(({ name }) => name === 'TaskDuration')?.value ?? Number.NaN);
  };

  /** Chooses an entry of the settings; the time is over when a block says `shown`, and that is drawn. */
  const choose = async (menu: number, entry: string, shown: string) => {
    const settings = page.locator('.header-menu:has(#header-setting-btn)');
    await settings.getByRole('button').click();
    await settings.locator('[role=menuitem]:visible').nth(menu).hover();
    const chosen = await settings.getByText(entry, { exact: true }).elementHandle();
    const start = await read_busy_time();
    await page.evaluate(
      async ([element, text]) => {
        (element as HTMLElement).click();
        do await new Promise((drawn) => requestAnimationFrame(() => setTimeout(drawn)));
        while (!document.querySelector('.blocklyBlockCanvas')?.textContent?.includes(text as string));
      },
      [chosen, shown] as const,
    );
    const time = (await read_busy_time()) - start;
    await page.keyboard.press('Escape');
    await page.mouse.move(900, 700);
    return time;
  };

  const [themes, languages]: [number[], number[]] = [[], []];
  for (let round = 0; round < ROUNDS; round++) {
    themes.push(await choose(1, round % 2 ? '元气橙' : '经典黄', '移动'));
    languages.push(await choose(0, 'English', 'move'), await choose(0, '简体中文', '移动'));
  }
  tell('appearance', 'another theme', median(themes));
  tell('appearance', 'another language', median(languages));
} finally {
  await browser.close();
}
