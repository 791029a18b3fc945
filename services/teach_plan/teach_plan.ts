import type { Service, ServiceContext } from '../service.ts';
import { read_document } from '../uploads/uploads.ts';
import { plan_document } from './plan_document.ts';
import { PAGE_POLICY, plan_page } from './plan_page.ts';

function read_plan(context: ServiceContext, url: string) {
  try {
    return plan_document.parse(JSON.parse(read_document(context, url)));
  } catch {
    return undefined;
  }
}

/** The printable page of a teaching plan. Its code is the URL of an uploaded document, in base64url. */
export const teach_plan: Service = (context) => {
  context.app.get('/p_new/:code', (c) => {
    const plan = read_plan(context, Buffer.from(c.req.param('code'), 'base64url').toString());
    return plan ? c.html(plan_page(plan), 200, { 'content-security-policy': PAGE_POLICY }) : c.notFound();
  });
};
