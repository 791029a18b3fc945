/** In place of the stage's facade, for tests that draw nothing: `vi.mock(facade, () => import(this file))`. */
const stage = new Proxy({}, { get: () => () => undefined });

export const get_stage_facade = () => stage;
