import type { ConverterTable } from '#blocks/generators/converter_table.ts';

const no_text = () => '';

export const phone_converters: ConverterTable = {
  on_mobile_slide: no_text,
  on_mobile_slope: no_text,
  on_mobile_click_btn: no_text,
  on_mobile_shake: no_text,
  get_mobile_slope_value: no_text,
  get_mobile_rocker_value: no_text,
  mobile_vibrate: no_text,
};
