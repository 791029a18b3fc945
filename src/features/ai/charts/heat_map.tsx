/*
 * Draws a square map of a network's decisions, with training samples and axes on top. The network
 * is painted pixel by pixel onto a canvas, while the samples and axes are a separate SVG layer
 * scaled to the plot's bounds. Both layers take their colours from class_color, so a dot matches
 * the area of its own class. Either layer can be absent: without a network the canvas is blank,
 * and without a plot there is no SVG.
 */
import './heat_map.css';
import { colord } from 'colord';
import { scaleLinear } from 'd3-scale';
import { memo, useLayoutEffect, useRef } from 'react';
import { clamp } from '#app/utils/numbers.ts';
import { decision_map, MAP_SIZE } from '../network/decision_map.ts';
import type { Network } from '../network/network.ts';
import type { Bounds } from '../network/scaling.ts';
import type { Sample } from '../network/trainer.ts';
import { class_color } from './class_colors.ts';

/** Room for the axes, in px. */
const PADDING = 20;
/**
 * Density is cut into this many steps, from white up to the full class colour.
 */
const SHADES = 31;
/**
 * The alpha of every painted pixel, out of 255, so the map stays partly see-through.
 */
const OPACITY = 160;
const TICKS = 5;

/**
 * Keeps tick labels short enough for the narrow axes: 1234 becomes "1.234K".
 */
const tick_text = new Intl.NumberFormat('en', { notation: 'compact', maximumSignificantDigits: 4 }).format;

/** Samples of two features, in the features' own units. */
export type Plot = { samples: readonly Sample[]; bounds: Bounds; labels?: readonly string[] };

function paint_decisions(network: Network) {
  const colors = Array.from({ length: network.output_size }, (_, index) => colord(class_color(index)).toRgb());
  const image = new ImageData(MAP_SIZE, MAP_SIZE);
  for (const [x, column] of decision_map(network).entries()) {
    for (const [y, { class_index, density }] of column.entries()) {
      // Density 0.5 gives floor(15.5) = 15, and 15 / 30 is a share of 0.5. Density 1 would give
      // step 31, so the clamp brings it down to 30 and the share to exactly 1.
      const share = clamp(Math.floor(density * SHADES), 0, SHADES - 1) / (SHADES - 1);
      const { r = 0, g = 0, b = 0 } = colors[class_index] ?? {};
      // Blends from white towards the class colour: a channel of 55 at share 0.5 becomes 255 - 100
      // = 155. The map is read column by column but ImageData is stored row by row with four bytes
      // a pixel, hence y times the width plus x, times 4.
      image.data.set([...[r, g, b].map((full) => 255 + (full - 255) * share), OPACITY], 4 * (y * MAP_SIZE + x));
    }
  }
  return image;
}

type HeatMapProps = { width: number; network?: Network; plot?: Plot; y_axis: 'left' | 'right' };

/** What a network of one or two inputs decides, in the colours of its classes, under the samples that it learns from. */
export function HeatMap({ width, network, plot, y_axis }: HeatMapProps) {
  const canvas = useRef<HTMLCanvasElement>(null);
  // The padding on both sides is left to the axes, so at a width of 200 the plot measures 160.
  const side = width - 2 * PADDING;
  // A layout effect paints before the browser shows the frame. It runs again only for a different
  // network object, so weights changed in place do not repaint the map. When the network goes
  // away, the empty image wipes the old one.
  useLayoutEffect(() => {
    const image = network ? paint_decisions(network) : new ImageData(MAP_SIZE, MAP_SIZE);
    canvas.current?.getContext('2d')?.putImageData(image, 0, 0);
  }, [network]);
  return (
    <div className="heat-map" style={{ width, height: width, padding: PADDING }}>
      <canvas ref={canvas} width={MAP_SIZE} height={MAP_SIZE} />
      {plot && <Points plot={plot} side={side} is_y_left={y_axis === 'left'} />}
    </div>
  );
}

/**
 * Memoised because the samples do not depend on the network: a new network repaints the canvas
 * without redrawing every circle, as long as the plot object stays the same.
 */
const Points = memo(({ plot, side, is_y_left }: { plot: Plot; side: number; is_y_left: boolean }) => {
  const { samples, bounds, labels = [] } = plot;
  // A missing second feature gives the range 0 to 0. d3 maps a domain without width to the middle
  // of its range, so samples of a single feature line up halfway down.
  const range_of = (feature: number) => [bounds.min[feature] ?? 0, bounds.max[feature] ?? 0];
  const x = scaleLinear(range_of(0), [0, side]);
  // The range is reversed because SVG counts y downwards, while larger values belong at the top.
  const y = scaleLinear(range_of(1), [side, 0]);
  return (
    <svg width={side} height={side} role="img" aria-label={labels.join(', ')}>
      <g textAnchor="middle">
        <title>{labels[0]}</title>
        <rect y={side} width={side} height={PADDING} />
        {x.ticks(TICKS).map((tick) => (
          <g key={tick} transform={`translate(${x(tick)} ${side})`}>
            <path d="M0 0v4" />
            <text y={15}>{tick_text(tick)}</text>
          </g>
        ))}
      </g>
      <g textAnchor={is_y_left ? 'end' : 'start'} transform={`translate(${is_y_left ? -4 : side})`}>
        <title>{labels[1]}</title>
        <rect x={is_y_left ? 4 - PADDING : 0} width={PADDING} height={side} />
        {y.ticks(TICKS).map((tick) => (
          <g key={tick} transform={`translate(0 ${y(tick)})`}>
            <path d="M0 0h4" />
            <text x={is_y_left ? -2 : 6} y={3}>
              {tick_text(tick)}
            </text>
          </g>
        ))}
      </g>
      {samples.map(({ input: [first = 0, second = 0], class_index }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: samples may be equal, and are only ever redrawn all together
        <circle key={index} cx={x(first)} cy={y(second)} r={3} fill={class_color(class_index)} />
      ))}
    </svg>
  );
});
