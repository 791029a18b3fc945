import './training_diagrams.css';
import { useMemo } from 'react';
import { useDispatch } from 'react-redux';
import { useAppSelector } from '#app/store/app_store.ts';
import { useText } from '#ui_kit/use_text.ts';
import { action_hide_diagram } from '../ai_state.ts';
import { HeatMap } from '../charts/heat_map.tsx';
import { read_network } from '../network/network_json.ts';
import { StageWindow } from '../widgets/stage_window.tsx';
import type { TrainingReport } from './machine_learning.ts';

const WIDTH_PREVIEW_DIAGRAM = 250;
/** Px by which each window opens right of and below the one before. */
const CASCADE = 30;

function ModelDiagramWindow({ report, index }: { report: TrainingReport; index: number }) {
  const network = useMemo(() => read_network(report.network), [report.network]);
  const dispatch = useDispatch();
  const text = useText();
  const figures = {
    training_time: report.times,
    input_layer: network?.input_size,
    layer: network?.sizes.slice(1, -1).join('*'),
    output_layer: network?.output_size,
  };
  return (
    <StageWindow
      title={report.name}
      class_name="training-diagram"
      offset={CASCADE * index}
      on_close={() => dispatch(action_hide_diagram(report.id))}
    >
      <div>
        <dl>
          {Object.entries(figures).map(([id, figure]) => (
            <div key={id}>
              <dt>{text(`ml_diagram/${id}`)}</dt>
              <dd>{figure}</dd>
            </div>
          ))}
        </dl>
        {report.plot ? (
          <HeatMap width={WIDTH_PREVIEW_DIAGRAM} network={network} plot={report.plot} y_axis="left" />
        ) : (
          <p>{text('ml_diagram/unsupport_graph')}</p>
        )}
      </div>
    </StageWindow>
  );
}

/** A window on the stage for each model that the program trains. */
export function ClassifyAIDiagram() {
  const reports = useAppSelector((state) => state.ai_state.diagrams);
  return reports.map((report, index) => <ModelDiagramWindow key={report.id} report={report} index={index} />);
}
