/**
 * Draws a sign as one SVG path picked by name. The view box leaves 6 units around a 24-unit
 * drawing.
 */
const paths = {
  usb: 'M9 3h6v5H9zM7 8h10v6a3 3 0 0 1-3 3h-4a3 3 0 0 1-3-3zM12 17v4',
  download: 'M12 4v11M7 11l5 5 5-5M6 20h12',
  success: 'M5.5 12.5l4.5 4.5 8.5-9',
  error: 'M7 7l10 10M17 7L7 17',
};

export type ConnectStatusIcon = keyof typeof paths;

export const StatusSign = ({ icon }: { icon: ConnectStatusIcon }) => (
  <svg className={`board-sign ${icon}`} viewBox="-6 -6 36 36" aria-hidden="true">
    <path d={paths[icon]} />
  </svg>
);
