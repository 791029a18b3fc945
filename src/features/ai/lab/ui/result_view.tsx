import { scaleLinear } from 'd3-scale';
import { useMemo } from 'react';
import { percent_text } from '#app/utils/texts.ts';
import { lab_text } from '../../ai_text.ts';
import { class_color } from '../../charts/class_colors.ts';
import { HeatMap } from '../../charts/heat_map.tsx';
import { network_of } from '../../lab_models/prediction.ts';
import { Network } from '../../network/network.ts';
import { sizes_of } from '../lab_session.ts';
import type { Figures } from '../lab_trainer.ts';
import { bounds_of, samples_of } from '../table_edits.ts';
import { useLab } from './lab_context.ts';

const MAP_WIDTH = 230;
const CHART = { width: 168, height: 84 };
const series_colors = { accuracy: '#FF9948', loss: '#757575' };

/** Accuracy and loss, cycle by cycle, over one range. */
function TrainingLineChart({ history }: { history: readonly Figures[] }) {
  // A long training has more cycles than the chart has px.
  const step = Math.ceil(history.length / (2 * CHART.width));
  const shown = history.filter((_, index) => index % step === 0 || index === history.length - 1);
  const values = shown.flatMap(({ accuracy, loss }) => [accuracy, loss]);
  const x = scaleLinear([0, shown.length - 1], [2, CHART.width]);
  const y = scaleLinear([Math.min(...values), Math.max(...values)], [CHART.height - 2, 2]);
  return (
    <svg className="ai-lab-chart" {...CHART} aria-hidden="true">
      {(['accuracy', 'loss'] as const).map((series) => (
        <polyline
          key={series}
          stroke={series_colors[series]}
          points={shown.map((figures, index) => `${x(index)},${y(figures[series])}`).join(' ')}
        />
      ))}
    </svg>
  );
}

/** How the training is doing: what the network decides, and its figures. */
export function ResultView() {
  const { model, training, data, history } = useLab();
  const { features, classifications } = model;
  const bounds = useMemo(() => bounds_of({ data, features, classifications }), [data, features, classifications]);
  const plot = useMemo(
    () => (features.length === 2 ? { samples: samples_of(data), bounds, labels: features } : undefined),
    [data, features, bounds],
  );
  const sizes = String(sizes_of(model));
  // Until a training has figures, the model keeps the network of the one before, which may know other data.
  const learned = training.current_acc > 0 ? network_of(model) : undefined;
  const preview = useMemo(() => Network.untrained(sizes.split(',').map(Number)), [sizes]);
  const can_be_drawn = features.length <= 2;
  const figures = [
    { id: 'epoch', text: training.current_training_times + lab_text('times') },
    { id: 'accuracy', text: `${percent_text(training.current_acc, 1, 2)}%`, color: series_colors.accuracy },
    { id: 'loss', text: `${percent_text(training.current_loss, 1, 2)}%`, color: series_colors.loss },
  ];
  return (
    <section className="ai-lab-result ai-lab-card">
      <h3>{lab_text('result_title')}</h3>
      <div className="ai-lab-map">
        <HeatMap
          width={MAP_WIDTH}
          network={can_be_drawn ? (learned ?? preview) : undefined}
          plot={plot}
          y_axis="right"
        />
        {!can_be_drawn && (
          <p>{lab_text('features_count_is_more_than_2_and_unable_to_show_result_pic').replaceAll('|', '\n')}</p>
        )}
        <ul>
          {classifications.map((name, index) => (
            <li key={name} title={name}>
              <span className="ai-lab-swatch" style={{ background: class_color(index) }} />
              <span>{name}</span>
            </li>
          ))}
        </ul>
      </div>
      <div>
        <dl>
          {figures.map(({ id, text, color }) => (
            <div key={id} data-figure={id}>
              <dt>
                {lab_text(id)}
                {color && <i style={{ background: color }} />}
              </dt>
              <dd>{text}</dd>
            </div>
          ))}
        </dl>
        <TrainingLineChart history={history} />
      </div>
    </section>
  );
}
