import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import type { Service } from '../service.ts';
import { is_uploaded } from '../uploads/uploads.ts';
import { plan_document } from './plan_document.ts';
import { PAGE_POLICY, plan_page } from './plan_page.ts';

/** The printable page of a teaching plan. Its code is the URL of an uploaded document, in base64url. */
export const teach_plan: Service = ({ app, db, url, folder }) => {
  app.get('/p_new/:code', async (c) => {
    const file_url = Buffer.from(c.req.param('code'), 'base64url').toString();
    if (!is_uploaded(db, url, file_url)) return c.notFound();
    const plan = await readFile(join(folder, new URL(file_url).pathname), 'utf8')
      .then((text) => plan_document.parse(JSON.parse(text)))
      .catch(() => undefined);
    return plan ? c.html(plan_page(plan), 200, { 'content-security-policy': PAGE_POLICY }) : c.notFound();
  });
};
