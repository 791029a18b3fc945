import { accounts } from './accounts/accounts.ts';
import { face_detection } from './ai/face_detection.ts';
import { speech } from './ai/speech.ts';
import { backpack } from './backpack.ts';
import { cloud_variables } from './cloud_variables/cloud_variables.ts';
import { collaboration } from './collaboration/collaboration.ts';
import { courses } from './courses.ts';
import { featured_events } from './featured_events.ts';
import { hardware_assistant } from './hardware_assistant/hardware_assistant.ts';
import { link_service } from './link_service.ts';
import { default_library } from './materials/default_library.ts';
import { mall } from './materials/mall.ts';
import { material_groups } from './materials/material_groups.ts';
import { online_check } from './online_check.ts';
import { outside_sites } from './outside_sites.ts';
import { publishing } from './publishing/publishing.ts';
import { reports } from './reports.ts';
import { samples } from './samples.ts';
import type { Service } from './service.ts';
import { smart_home } from './smart_home.ts';
import { speed_test } from './speed_test.ts';
import { teach_plan } from './teach_plan/teach_plan.ts';
import { updates } from './updates.ts';
import { uploads } from './uploads/uploads.ts';
import { work_lists } from './works/work_lists.ts';
import { works } from './works/works.ts';

// biome-ignore format: one line for each service
export const service_list: Service[] = [
  accounts,
  backpack,
  cloud_variables,
  collaboration,
  courses,
  default_library,
  face_detection,
  featured_events,
  hardware_assistant,
  link_service,
  mall,
  material_groups,
  online_check,
  outside_sites,
  publishing,
  reports,
  samples,
  smart_home,
  speech,
  speed_test,
  teach_plan,
  updates,
  uploads,
  work_lists,
  works,
];
