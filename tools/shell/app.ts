/** Electron's `app`: starts Chromium, keeps to one instance, and quits. */
import { execFileSync } from 'node:child_process';
import { EventEmitter } from 'node:events';
import {
  existsSync,
  mkdirSync,
  mkdtempSync,
  readdirSync,
  readFileSync,
  rmSync,
  unlinkSync,
  watch,
  writeFileSync,
} from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import { find_headless_chromium } from '../chromium.ts';
import { on_request } from './network.ts';
import { chrome, emit_refusable, windows } from './shared.ts';

const executablePath = find_headless_chromium() ?? '';
const version = execFileSync(executablePath, ['--version'], { encoding: 'utf8' }).match(/[\d.]+/)?.[0];

const data_path = process.env.SHELL_DATA ?? mkdtempSync(join(tmpdir(), 'shell-'));

const switches: string[] = [];

class App extends EventEmitter {
  commandLine = { appendSwitch: (name: string) => void switches.push(`--${name}`) };
  name = 'shell';
  userAgentFallback = `Mozilla/5.0 (X11; Linux x86_64) AppleWebKit/537.36 (KHTML, like Gecko) Chrome/${version} Safari/537.36`;
  private ready?: Promise<void>;
  whenReady = () => (this.ready ??= this.launch());
  private async launch() {
    mkdirSync(join(data_path, 'profile/Default'), { recursive: true });
    const preferences = join(data_path, 'profile/Default/Preferences');
    if (!existsSync(preferences))
      writeFileSync(
        preferences,
        '{"profile":{"cookie_controls_mode":0,"block_third_party_cookies":false},"translate":{"enabled":false}}',
      );
    chrome.context = await chromium.launchPersistentContext(join(data_path, 'profile'), {
      executablePath,
      viewport: null,
      permissions: [
        'camera',
        'microphone',
        'clipboard-read',
        'clipboard-write',
        'notifications',
        'local-network-access',
      ],
      ignoreDefaultArgs: ['--enable-automation'],
      args: [
        `--user-agent=${this.userAgentFallback}`,
        ...switches,
        ...[
          // Only a full Chromium heeds this, and would draw a toolbar otherwise. Playwright may miss the page's load and hang.
          '--app=data:text/html,',
          '--test-type',
          '--disable-background-networking',
          '--disable-component-update',
          '--disable-sync',
        ],
        ...(process.env.SHELL_DEBUG_PORT ? [`--remote-debugging-port=${process.env.SHELL_DEBUG_PORT}`] : []),
      ],
    });
    const browser = chrome.context.browser();
    if (!browser) throw new Error('Chromium has ended.');
    chrome.cdp = await browser.newBrowserCDPSession();
    chrome.cdp.on(
      'Fetch.requestPaused',
      (e) => void on_request(e).catch((error) => console.error(e.request.url, error)),
    );
    await chrome.cdp.send('Fetch.enable', {
      patterns: [{ requestStage: 'Request' }, { requestStage: 'Response', urlPattern: 'http*://*' }],
    });
    this.emit('ready');
  }
  getVersion = () => '0.0.0';
  getLocale = () => 'en-US';
  getPath = () => data_path;
  setAsDefaultProtocolClient = () => true;
  requestSingleInstanceLock() {
    const lock = join(data_path, 'lock');
    try {
      writeFileSync(lock, String(process.pid), { flag: 'wx' });
    } catch {
      try {
        process.kill(Number(readFileSync(lock, 'utf8')), 0);
        writeFileSync(join(data_path, `second-${process.pid}`), JSON.stringify([process.argv, process.cwd()]));
        return false;
      } catch {
        writeFileSync(lock, String(process.pid));
      }
    }
    process.on('exit', () => rmSync(lock, { force: true }));
    watch(data_path, () => {
      for (const name of readdirSync(data_path).filter((n) => n.startsWith('second-'))) {
        const [argv, cwd] = JSON.parse(readFileSync(join(data_path, name), 'utf8') || '[]');
        if (!argv) continue;
        unlinkSync(join(data_path, name));
        this.emit('second-instance', {}, argv, cwd);
      }
    }).unref();
    return true;
  }
  async quit() {
    if (emit_refusable(this, 'before-quit')) return;
    for (const window of [...windows]) if (!(await window.close())) return;
    if (!emit_refusable(this, 'will-quit')) await this.exit();
  }
  private closing?: Promise<void>;
  async exit(code = 0) {
    // A second call waits for the first: Chromium writes its cookies while it closes.
    this.closing ??= chrome.context?.close().catch(() => {});
    await this.closing;
    process.exit(code);
  }
}
export const app = new App();
