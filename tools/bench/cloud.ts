// How a cloud save of a 30 MB project compares with the bare upload of its bytes, and how long it stalls the page;
// and what cloud variables cost a frame and the service.
import { chromium, type Page } from 'playwright-core';
import { start_test_services } from '../../services/testing.ts';
import { build_all } from '../build.ts';
import { find_chromium } from '../chromium.ts';
import { measure_frames, measure_players } from './measure_cloud_variables.ts';
import { median, tell } from './report.ts';

const ROUNDS = 3;
const TOKENS = '/cdn/qi-niu/tokens/uploading';

/** The project's images, six at a time, with nothing else to do. */
const bare_upload = (page: Page, project: string) =>
  page.evaluate(
    async ([token_path, text]) => {
      const { theatre } = JSON.parse(text);
      const images = Object.values<{ url: string }>(theatre.styles).map(({ url }) => url.split(',')[1]);
      const start = performance.now();
      while (images.length) {
        const batch = images.splice(0, 40);
        const { tokens } = await (await fetch(`${token_path}?${'filePaths=a&'.repeat(batch.length)}`)).json();
        const lanes = Array.from({ length: 6 }, async () => {
          for (let body = batch.pop(); body; body = batch.pop()) {
            const headers = {
              authorization: `UpToken ${tokens.pop().token}`,
              'content-type': 'application/octet-stream',
            };
            await fetch('/upload/putb64/-1/key/a', { method: 'POST', headers, body });
          }
        });
        await Promise.all(lanes);
      }
      return performance.now() - start;
    },
    [TOKENS, project] as const,
  );

async function save(page: Page) {
  const tasks = await page.evaluateHandle(() => {
    const durations: number[] = [];
    new PerformanceObserver((list) => durations.push(...list.getEntries().map(({ duration }) => duration))).observe({
      type: 'longtask',
    });
    return durations;
  });
  const [asked, stored] = [page.waitForRequest('**/checkname*'), page.waitForResponse('**/tavlon/r2/work')];
  await page.locator('#tv4-save-btn').click();
  await asked;
  const start = performance.now();
  await stored;
  const time = performance.now() - start;
  await page.locator('#tv4-save-btn[aria-busy=false]').waitFor();
  return { time, stall: Math.max(0, ...(await tasks.jsonValue())) };
}

await build_all();
await using services = await start_test_services();
const browser = await chromium.launch({ executablePath: find_chromium() });
try {
  const maker = await browser.newPage();
  await maker.goto(`${services.url}/dev/files/`);
  await maker.waitForFunction(() => window.files_bench !== undefined);
  const body = await maker.evaluate(() => window.files_bench.large_file());
  await maker.close();

  const [bare, saves, stalls]: [number[], number[], number[]] = [[], [], []];
  for (let round = 0; round < ROUNDS; round++) {
    const page = await browser.newPage({ viewport: { width: 1440, height: 900 }, serviceWorkers: 'block' });
    await page.context().addCookies([services.add_user().cookie]);
    await page.route('**/large.tpx4', (route) => route.fulfill({ body }));
    // Else the images would be uploaded in the background, before the save.
    services.set_fault(TOKENS, { status: 503 });
    await page.goto(`${services.url}/?tpx_url=large.tpx4`);
    await page.locator('#tavlon-loader-wrap').waitFor({ state: 'detached' });
    await page.waitForLoadState('networkidle');
    services.set_fault(TOKENS, undefined);
    await page.unrouteAll();
    const { time, stall } = await save(page);
    saves.push(time);
    stalls.push(stall);
    bare.push(await bare_upload(page, body));
    await page.close();
  }
  console.log(`${(body.length / 1e6).toFixed(0)} MB were saved in ${median(saves).toFixed(0)} ms`);
  tell('cloud', 'the save, in bare uploads', median(saves) / median(bare));
  tell('cloud', 'longest stall (0: none reached 50 ms)', median(stalls));
  await measure_frames(browser, services);
  await measure_players(services);
} finally {
  await browser.close();
}
