import { builtinEnvironments, type Environment } from 'vitest/runtime';

declare global {
  /** Only in tests with a page. */
  var open_new_page: (() => Promise<void>) | undefined;
}

const { setup } = builtinEnvironments['happy-dom'];

/** `// @vitest-environment page`: happy-dom, of which each file of a worker gets a new page. */
const page_environment: Environment = {
  name: 'page',
  viteEnvironment: 'client',
  async setup(global, options) {
    let page = await setup(global, options);
    global.open_new_page = async () => {
      await page.teardown(global);
      page = await setup(global, options);
    };
    return { teardown: () => page.teardown(global) };
  },
};
export default page_environment;
