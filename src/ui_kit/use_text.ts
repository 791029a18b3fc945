import { useCallback } from 'react';
import { useIntl } from 'react-intl';

type Values = Record<string, string | number>;

/** Looks message ids up in the current language. No id gives no text. */
export function useText() {
  const intl = useIntl();
  return useCallback(
    (id: string | undefined, values?: Values) => (id ? intl.formatMessage({ id }, values) : ''),
    [intl],
  );
}

/** Messages that name the kit's own signs for those who don't see them. */
export const sign_names = { close: 'hardware/compass_calibration/close', clear: 'material_dialog/clear' };
