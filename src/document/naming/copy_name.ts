import { get_intl } from '#app/i18n/intl.ts';

/** The name that a copy of a project begins with. */
export const copy_name = (name: string) => `${name}-${get_intl().formatMessage({ id: 'project/copy' })}`;
