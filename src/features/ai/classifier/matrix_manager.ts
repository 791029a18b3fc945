import { v4 as new_id } from 'uuid';
import * as z from 'zod';
import { app_store } from '#app/store/app_store.ts';
import { split_file_name } from '#app/utils/files.ts';
import { keep_cjk_alnum_space } from '#document/naming/name_rules.ts';
import { action_set_matrices } from '../ai_state.ts';
import { ai_text } from '../ai_text.ts';
import { point_sets } from '../data/point_sets.ts';
import { cells_of, type Sheet } from '../data/sheet.ts';
import type { Sample } from '../network/trainer.ts';

const MAX_NAME_LENGTH = 20;
/** Programs compare with them, so they are the same in every language. */
const CLASS_NAMES = ['蓝点', '红点'];

const matrix_record = z.object({ name: z.string(), content: z.record(z.string(), z.unknown()), id: z.string() });
type MatrixRecord = z.infer<typeof matrix_record>;

/** Columns A and B hold the point, C its class. */
export function sheet_of_points(samples: Sample[]): Sheet {
  const number_cell = (v = 0) => ({ t: 'n', v, w: String(v) });
  const text_cell = (v = '') => ({ t: 's', v, r: `<t>${v}</t>`, h: v, w: v });
  const cells = samples.flatMap(({ input: [x, y], class_index }, index) => [
    [`A${index + 1}`, number_cell(x)],
    [`B${index + 1}`, number_cell(y)],
    [`C${index + 1}`, text_cell(CLASS_NAMES[class_index])],
  ]);
  return { '!ref': `A1:C${samples.length + 1}`, ...Object.fromEntries(cells) };
}

/** The spreadsheets that the classifier's blocks read; the project's key `matrix`. */
class MatrixManager {
  private readonly matrices = new Map<string, MatrixRecord>();

  /** A project without matrices gets the built-in ones, unless it classifies: then its user has deleted them. */
  load(saved: Record<string, unknown>, is_classifying: boolean) {
    this.matrices.clear();
    for (const entry of Object.values(saved)) {
      const { data } = matrix_record.safeParse(entry);
      if (data) this.add_matrix(data.name, data.content, data.id);
    }
    if (this.matrices.size === 0 && !is_classifying) {
      for (const [shape, samples] of Object.entries(point_sets)) {
        this.add_matrix(ai_text(`matrix_dialog/${shape}_distribution`), sheet_of_points(samples));
      }
    }
    this.tell();
  }

  get_saved = () => Object.fromEntries(this.matrices);

  /** Named after its file, as far as that gives a name that begins with a letter. */
  add_file(file_name: string, content: Sheet) {
    const name = keep_cjk_alnum_space(split_file_name(file_name).file_name).slice(0, MAX_NAME_LENGTH);
    const is_valid = /^[^\d\s]\S*$/.test(name);
    this.add_matrix(is_valid ? name : ai_text('matrix_dialog/default_name') + name, content);
    this.tell();
  }

  delete_matrix(id: string) {
    this.matrices.delete(id);
    this.tell();
  }

  /** The values of a row or column, counted from 1. Empty cells leave gaps. */
  read_line(id: string, direction: 'row' | 'column', index: number): unknown[] {
    const line: unknown[] = [];
    for (const cell of cells_of(this.matrices.get(id)?.content ?? {})) {
      if (cell[direction] === index) line[(direction === 'row' ? cell.column : cell.row) - 1] = cell.value;
    }
    return line;
  }

  private add_matrix(base: string, content: Sheet, id = new_id()) {
    const taken = new Set([...this.matrices.values()].map(({ name }) => name));
    let name = base;
    for (let number = 1; taken.has(name); number++) name = base + number;
    this.matrices.set(id, { name, content, id });
  }

  private tell() {
    app_store.dispatch(action_set_matrices([...this.matrices.values()].map(({ id, name }) => ({ id, name }))));
  }
}

export const matrix_manager = new MatrixManager();
