import { version } from '#package.json';

/** Written into every saved project, and compared with the editor kind of a work from the server. */
export const WORK_TYPE = 'TAVLON';

export const APPLICATION_VERSION = version;
