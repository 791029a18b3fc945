import { scaleLinear } from 'd3-scale';
import { lab_text } from '../../ai_text.ts';
import { class_color } from '../../charts/class_colors.ts';
import { get_data_boundary } from '../../network/scaling.ts';
import type { Sample } from '../../network/trainer.ts';
import { get_data_sets, rows_of } from '../data_sets.ts';
import { BackButton } from './controls.tsx';
import type { ImportSource } from './import_page.tsx';

const PREVIEW = { width: 240, height: 140 };

/** The samples by their last two features. */
function Preview({ samples }: { samples: Sample[] }) {
  const points = samples.map(({ input }) => input.slice(-2));
  const { min, max } = get_data_boundary(points, 2);
  const x = scaleLinear([min[0] ?? 0, max[0] ?? 0], [0, PREVIEW.width]);
  const y = scaleLinear([min[1] ?? 0, max[1] ?? 0], [PREVIEW.height, 0]);
  return (
    <svg viewBox={`0 0 ${PREVIEW.width} ${PREVIEW.height}`} aria-hidden="true">
      {points.map(([first = 0, second = 0], index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: the points never change
        <circle key={index} cx={x(first)} cy={y(second)} r={3} fill={class_color(samples[index]?.class_index ?? 0)} />
      ))}
    </svg>
  );
}

export function AILabDataSetChooser({
  on_back,
  on_choose,
}: {
  on_back(): void;
  on_choose(source: ImportSource): void;
}) {
  return (
    <>
      <div className="ai-lab-bar">
        <BackButton label="back" on_click={on_back} />
      </div>
      <div className="ai-lab-choices">
        {get_data_sets().map((set) => (
          <button
            key={set.name}
            type="button"
            className="ai-lab-card"
            data-report-click="AI2-选择数据集"
            onClick={() => on_choose({ name: set.name, rows: rows_of(set) })}
          >
            <Preview samples={set.samples} />
            <b>{set.name}</b>
            <small>
              {lab_text('classification')}: {set.classifications.join(', ')}
            </small>
            {set.is_demo && <mark>{lab_text('data_set_label')}</mark>}
          </button>
        ))}
      </div>
    </>
  );
}
