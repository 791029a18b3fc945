import { featured_events } from './featured_events.ts';
import { online_check } from './online_check.ts';
import { outside_sites } from './outside_sites.ts';
import { reports } from './reports.ts';
import { samples } from './samples.ts';
import type { Service } from './service.ts';
import { updates } from './updates.ts';

// biome-ignore format: one line for each service
export const service_list: Service[] = [
  featured_events,
  online_check,
  outside_sites,
  reports,
  samples,
  updates,
];
