import { createHash } from 'node:crypto';
import { build, type Plugin } from 'vite';

const SCRIPT = 'src/app/images/sandbox_script.ts';

/** The script of the frame that reads and draws images, with all that it imports: the frame can load nothing. */
async function bundle() {
  const result = await build({
    configFile: false,
    publicDir: false,
    logLevel: 'warn',
    build: { write: false, target: 'es2022', rolldownOptions: { input: SCRIPT, output: { format: 'iife' } } },
  });
  const [file] = 'output' in result ? result.output : [];
  if (file?.type !== 'chunk') throw new Error(`${SCRIPT} has not been built.`);
  return file.code;
}

export const sandbox_script: Plugin = {
  name: 'sandbox-script',
  load: {
    filter: { id: /\/sandbox_script\.ts\?bundled$/ },
    handler: async () => `export default ${JSON.stringify(await bundle())}`,
  },
  /** The frame inherits the page's policy, which must know its script. */
  async transformIndexHtml(html) {
    const digest = createHash('sha256')
      .update(await bundle())
      .digest('base64');
    return html.replace("script-src 'self'", `script-src 'self' 'sha256-${digest}'`);
  },
};
