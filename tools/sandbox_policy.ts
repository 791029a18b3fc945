import { createHash } from 'node:crypto';
import { readFileSync } from 'node:fs';
import type { Plugin } from 'vite';

const SCRIPT = 'src/app/images/sandbox_script.js';

/** The frame that draws images inherits the page's policy, which must know its script. */
export const sandbox_policy: Plugin = {
  name: 'sandbox-policy',
  transformIndexHtml(html) {
    // As the browser reads it, wherever it was checked out.
    const script = readFileSync(SCRIPT, 'utf8').replaceAll('\r\n', '\n');
    const digest = createHash('sha256').update(script).digest('base64');
    return html.replace("script-src 'self'", `script-src 'self' 'sha256-${digest}'`);
  },
};
