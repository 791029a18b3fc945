/** Nothing in the editor calls this. Its blocks drive an Arduino with `arduino_device.ts`. */
import { ask, type SerialPortSocket } from '../assistant/assistant_socket.ts';

/** The assistant runs what it downloads, so the archive comes over HTTPS and with its digest. */
type BuilderBundle = { url: string; sha256: string };

type InitOptions = { force?: boolean; progressCallback?(percent: number): void };

type CompileOptions = {
  board?: string;
  port?: string;
  debug?: boolean;
  debugCallback?(line: string): void;
  compileProgressCallback?(progress: string): void;
};

/** In ms: a slow line or a slow computer. */
const BUILD_LIMIT = 30 * 60_000;

/** Has the assistant compile sketches and upload them. */
export class ArduinoCompiler {
  private readonly sps: SerialPortSocket;

  constructor(sps: SerialPortSocket) {
    this.sps = sps;
  }

  async initCompiler({ url, sha256 }: BuilderBundle, { force = false, progressCallback }: InitOptions = {}) {
    if (!url.startsWith('https://') || !/^[\da-f]{64}$/i.test(sha256))
      throw new Error('The builder needs an HTTPS URL and a SHA-256.');
    await ask(this.sps, ['arduino-builder-init', { force, url, sha256 }], BUILD_LIMIT, (resolve, reject) => ({
      'arduino-builder-reply': (error) => (error ? reject(error) : resolve()),
      'arduino-builder-debug'(stage, data) {
        if (stage === 'downloading' && typeof data === 'object') progressCallback?.(Math.round(100 * data.percent));
      },
    }));
  }

  compileCode(code: string, options: CompileOptions = {}) {
    const { board = 'uno', port = '', debug = false, debugCallback, compileProgressCallback } = options;
    return ask(this.sps, ['arduino-builder-compile', code, { board, port, debug }], BUILD_LIMIT, (resolve, reject) => ({
      'arduino-builder-compile-reply': (error) => (error ? reject(error) : resolve()),
      'arduino-builder-debug'(stage, line) {
        if (typeof line !== 'string') return;
        debugCallback?.(line);
        const pieces = line.split('|||');
        const [, kind = '', progress = ''] = pieces;
        if (stage === 'compiling' && pieces.length === 3 && kind.includes('Progress'))
          compileProgressCallback?.(progress.trim().replace(/[[\]]/g, ''));
      },
    }));
  }
}
