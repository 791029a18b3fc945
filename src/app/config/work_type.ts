/** Written into every saved project, and compared with the editor kind of a work from the server. */
export const WORK_TYPE = 'TAVLON';

/** The most packages of actors and scenes that are taken from one drop. */
export const PACKAGE_DROP_LIMIT = 10;

export const APPLICATION_VERSION = '4.11.15';
