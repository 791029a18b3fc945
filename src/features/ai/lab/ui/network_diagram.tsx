import { class_names } from '#ui_kit/class_names.ts';
import { on_each_press } from '#ui_kit/double_click.ts';
import { Icon } from '#ui_kit/ui_kit_index.ts';
import { lab_text } from '../../ai_text.ts';
import { network_of } from '../../lab_models/prediction.ts';
import { connection_strengths, connections_of, DRAWING, layer_x, NEURON, neuron_y } from '../network_drawing.ts';
import { useLab } from './lab_context.ts';

const MAX_LAYERS = 4;
const MAX_NEURONS = 5;
const NEW_LAYER_SIZE = 2;

type StepperProps = { label: string; value: number; most: number; on_change(value: number): void };

const Stepper = ({ label, value, most, on_change }: StepperProps) => (
  <span className="ai-lab-stepper">
    <button
      type="button"
      aria-label={`${label} +`}
      disabled={value >= most}
      {...on_each_press(() => on_change(value + 1))}
    >
      <Icon id="#icon_zoom_in" size={11} />
    </button>
    <button
      type="button"
      aria-label={`${label} −`}
      disabled={value <= 1}
      {...on_each_press(() => on_change(value - 1))}
    >
      <Icon id="#icon_zoom_out" size={11} />
    </button>
  </span>
);

/** The hidden layers, with the strength of their weights. In custom mode their number and sizes can be changed. */
export function AILabNetworkDiagram() {
  const { session, model, training } = useLab();
  const layers = model.hidden_layers;
  const { is_custom_mode, training_status } = training;
  const is_training = training_status === 'training';
  const network = training_status === 'wait_start' ? undefined : network_of(model);
  const count_text = lab_text('num_of_hidden_layers', { number: layers.length });
  const centres = layers.map((size, layer) => ({ size, layer, x: layer_x(layer, layers.length) + NEURON / 2 }));
  return (
    <div className={class_names('ai-lab-network', is_training && 'training')} style={{ width: DRAWING.width }}>
      <fieldset disabled={!is_custom_mode || is_training}>
        <div>
          <h3>{lab_text('network_title')}</h3>
          <Stepper
            label={count_text}
            value={layers.length}
            most={MAX_LAYERS}
            on_change={(count) => session.set_hidden_layers([...layers, NEW_LAYER_SIZE].slice(0, count))}
          />
          {count_text}
        </div>
        <div>
          {centres.map(({ size, layer, x }) => (
            <span key={layer} style={{ left: x }}>
              <Stepper
                label={`${lab_text('network_title')} ${layer + 1}`}
                value={size}
                most={MAX_NEURONS}
                on_change={(neurons) => session.set_hidden_layers(layers.with(layer, neurons))}
              />
            </span>
          ))}
        </div>
      </fieldset>
      <svg {...DRAWING} aria-hidden="true">
        <linearGradient id="ai-lab-neuron" x2="0" y2="1">
          <stop stopColor="#FF9948" />
          <stop offset="0.5" stopColor="#fff" />
          <stop offset="1" stopColor="#4D89FF" />
        </linearGradient>
        {connections_of(layers, network && connection_strengths(network)).map(({ key, path, opacity, is_input }) => (
          <path key={key} d={path} opacity={opacity} stroke={is_input ? '#3DD1AE' : '#FF9948'} />
        ))}
        {centres.flatMap(({ size, x }) =>
          Array.from({ length: size }, (_, neuron) => neuron_y(neuron)).map((y) => (
            <g key={`${x} ${y}`} transform={`translate(${x} ${y})`}>
              <circle r={15} className="ring" />
              <circle r={11} fill="url(#ai-lab-neuron)" />
            </g>
          )),
        )}
      </svg>
    </div>
  );
}
