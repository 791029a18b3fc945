import { cloud_variable_records } from '#document/cloud_variable_records.ts';
import { project_doc_ops } from '#document/edit/project_doc_ops.ts';
import { editor_parts, is_program_running } from '#document/editor_parts.ts';
import { export_list_to_txt_by_id } from '#document/naming/variable_name_rules.ts';
import {
  type CloudVariableRecord,
  type Point,
  VariableEditType,
  type VariableRecord,
} from '#document/project_document.ts';
import { project_doc_adapter } from '#document/store/project_doc_store.ts';
import type { StageCore } from '../core/stage_core.ts';
import type { DataWidgetContainer } from '../widgets/data_widget_container.ts';
import { ListMonitor, MIN_LIST_HEIGHT } from '../widgets/list/list_monitor.ts';
import { MonitorTheme } from '../widgets/monitor_looks.ts';
import { VariableMonitor } from '../widgets/variable_monitor.ts';
import { do_overlap, free_monitor_position, type PlacedMonitor, places_of_copies } from './monitor_place.ts';
import { is_list, list_color, monitor_look } from './monitor_themes.ts';

const variables = (): Record<string, VariableRecord> => project_doc_adapter.getDoc()?.variables ?? {};

const place_of = (record: VariableRecord): PlacedMonitor => ({
  ...record.position,
  height: is_list(record) ? MIN_LIST_HEIGHT + record.offset.y : undefined,
});

/** The monitors on the stage, in step with the project's variables and lists. */
export class DataWidgetManager {
  private readonly core: StageCore;
  private readonly container: DataWidgetContainer;

  constructor(core: StageCore, container: DataWidgetContainer) {
    this.core = core;
    this.container = container;
    const { events } = core;
    for (const dropped of ['variable:drag_end', 'list:drag_end'] as const) {
      events.add_listener(dropped, ({ target_id, data }) => {
        this.write(target_id, VariableEditType.POSITION, { position: data.position });
      });
    }
    events.add_listener('variable_scale_btn:drag_end', ({ target_id, data }) => {
      this.write(target_id, VariableEditType.SCALE, { scale: data.scale.x });
    });
    events.add_listener('list_scale_btn:drag_end', ({ target_id, data }) => {
      this.write(target_id, VariableEditType.OFFSET, { offset: data.offset });
    });
    events.add_listener('list_export_icon:selected', ({ target_id }) => {
      export_list_to_txt_by_id(target_id, [...(this.running_list(target_id) ?? [])]);
    });
  }

  private write(
    variable_id: string,
    edit_type: 'position' | 'scale' | 'offset',
    value: { position?: Point; scale?: number; offset?: Point },
  ) {
    const edit = { variable_id, edit_type, ...value };
    if (cloud_variable_records()[variable_id]) project_doc_ops.cloud_variable.set_cloud_variable(edit);
    else project_doc_ops.variable.set_variable(edit);
  }

  readonly load_variable = (record: VariableRecord | CloudVariableRecord, is_cloud = false) => {
    const monitor = is_list(record) ? this.load_list(record, is_cloud) : this.load_plain_variable(record, is_cloud);
    monitor.set_visible(record.visible);
    this.core.render();
    return monitor;
  };

  private load_plain_variable(record: VariableRecord | CloudVariableRecord, is_cloud: boolean) {
    return this.container.load_variable(record.id, {
      ...monitor_look(record, is_cloud),
      value: is_cloud || !('value' in record) ? '0' : String(record.value),
      variable_name: record.name,
      prefix: this.prefix_of(record),
      position: record.position ?? this.get_new_widget_position(),
      scale: record.scale || 1,
    });
  }

  private load_list(record: VariableRecord | CloudVariableRecord, is_cloud: boolean) {
    return this.container.load_list(record.id, {
      title: record.name,
      prefix: this.prefix_of(record),
      get_values: () => this.list_values(record.id),
      title_icon: is_cloud ? 'cloud-list' : undefined,
      position: record.position ?? this.get_new_widget_position(true),
      offset: record.offset ?? { x: 0, y: 0 },
      bg_color: list_color('theme' in record ? record.theme : undefined),
    });
  }

  /** What a running program has in the list, else what the project keeps. */
  private list_values(id: string): readonly unknown[] | undefined {
    if (is_program_running() || cloud_variable_records()[id]) return this.running_list(id);
    const value = variables()[id]?.value ?? [];
    return Array.isArray(value) ? value : [String(value)];
  }

  private running_list(id: string): readonly unknown[] | undefined {
    const owner = variables()[id]?.current_entity;
    return editor_parts.runtime.lists_get(id, undefined, owner);
  }

  /** The owner's name, which tells the own variables of actors and scenes from global ones. */
  private prefix_of(record: Partial<VariableRecord>) {
    if (!record.current_entity) return '';
    const theatre = project_doc_adapter.getDoc()?.theatre;
    const owner = theatre?.actors[record.current_entity] ?? theatre?.scenes[record.current_entity];
    return `${owner?.name ?? ''}·`;
  }

  readonly get_variable = (id: string) => {
    return this.container.get_monitor(id);
  };

  /** Changes the monitor, if there is one, and shows the change. */
  private change(id: string, edit: { variable?(monitor: VariableMonitor): void; list?(monitor: ListMonitor): void }) {
    const monitor = this.container.get_monitor(id);
    if (monitor instanceof VariableMonitor) edit.variable?.(monitor);
    if (monitor instanceof ListMonitor) edit.list?.(monitor);
    if (monitor) this.core.render();
  }

  readonly set_variable_theme = (id: string, theme: string) => {
    this.change(id, {
      variable: (monitor) => {
        const cloud = cloud_variable_records()[id];
        const look = monitor_look({ theme, type: cloud?.type ?? '' }, Boolean(cloud));
        if (look.theme === MonitorTheme.DEFAULT) monitor.set_prefix(this.prefix_of(variables()[id] ?? {}));
        monitor.set_theme(look.theme, look.icon);
      },
      list: (monitor) => monitor.set_bg_color(list_color(theme)),
    });
  };

  readonly set_variable_name = (id: string, name: string) => {
    const prefix = this.prefix_of(variables()[id] ?? {});
    this.change(id, {
      variable: (monitor) => {
        monitor.set_prefix(prefix);
        monitor.set_variable_name(name);
      },
      list: (monitor) => {
        monitor.set_title_prefix(prefix);
        monitor.set_title(name);
      },
    });
  };

  readonly set_variable_value = (id: string, value: unknown) => {
    this.change(id, {
      variable: (monitor) => monitor.set_value(String(value)),
      list: (monitor) => {
        if (Array.isArray(value)) monitor.update_values(value);
      },
    });
  };

  readonly set_variable_visibility = (id: string, visible: boolean) => {
    const show = (monitor: VariableMonitor | ListMonitor) => monitor.set_visible(visible);
    this.change(id, { variable: show, list: show });
  };

  readonly set_variable_position = (id: string, { x, y }: Point) => {
    const place = (monitor: VariableMonitor | ListMonitor) => monitor.set_position(x, y);
    this.change(id, { variable: place, list: place });
  };

  readonly set_variable_scale = (id: string, scale: number) => {
    this.change(id, { variable: (monitor) => monitor.set_scale(scale) });
  };

  readonly set_variable_offset = (id: string, offset: Point) => {
    this.change(id, { list: (monitor) => monitor.set_offset(offset) });
  };

  readonly destroy_variable = (id: string) => {
    this.container.destroy_monitor(id);
    this.core.render();
  };

  destroy_all_widgets() {
    this.container.destroy_all_widgets();
  }

  /** While a program runs, monitors stay where they are, and lists can be saved. */
  set_all_widgets_running_status() {
    for (const id of [...Object.keys(variables()), ...Object.keys(cloud_variable_records())]) {
      this.change(id, {
        variable: (monitor) => {
          monitor.set_draggable(false);
          monitor.set_scale_btn_visible(false);
        },
        list: (monitor) => {
          monitor.set_draggable(false);
          monitor.set_export_icon_visible(true);
        },
      });
    }
  }

  readonly get_new_widget_position = (is_list = false): Point =>
    free_monitor_position(this.core.app, this.places(), is_list ? MIN_LIST_HEIGHT : undefined);

  /** As large as they were made. */
  readonly do_monitors_overlap = (a: VariableRecord, b: VariableRecord) => do_overlap(place_of(a), place_of(b));

  /** The copies of variables and lists, with places where they hide no other monitor. */
  readonly place_copies = (copies: VariableRecord[]): VariableRecord[] => {
    const places = places_of_copies(this.core.app, this.places(), copies.map(place_of));
    return copies.map((copy, i) => ({ ...copy, position: places[i] ?? copy.position }));
  };

  private places(): PlacedMonitor[] {
    const shown = this.container.get_data_widgets().map((monitor) => ({
      ...monitor.get_shown_place(),
      // To measure a hidden variable makes its parts.
      get height() {
        const has_size = monitor.get_visible() || monitor instanceof ListMonitor;
        return has_size ? monitor.get_size().height : undefined;
      },
    }));
    // The stage follows the document a little later.
    const coming = Object.values(variables()).filter(({ id }) => !this.container.get_monitor(id));
    return [...shown, ...coming.map(place_of)];
  }
}
