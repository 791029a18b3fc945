/** An SVG up to the end of its first tag, which may need what is declared before it. */
export function start_of_svg(svg: string) {
  // A comment or a tag may have no end.
  const [start = ''] = /^.*?<(\w+:)?svg("[^"]*"|'[^']*'|[^>"'])*/s.exec(svg.replace(/<!--.*?(-->|$)/gs, '')) ?? [];
  return start.replace(/\/?$/, '');
}

/** Scratch counts a costume's centre from where this begins, and takes its size where the drawing names none. */
function view_box_of(start: string) {
  const [, , numbers = ''] = /\sviewBox\s*=\s*(["'])(.*?)\1/s.exec(start) ?? [];
  const [x, y, width, height] = numbers
    .trim()
    .split(/[\s,]+/)
    .map(Number);
  return { x: x || 0, y: y || 0, width: width || 0, height: height || 0 };
}

/** Where the view box of an SVG begins, and the SVG in the size that it has in Scratch. */
export function as_in_scratch(svg: string) {
  const start = start_of_svg(svg);
  const { x, y, width, height } = view_box_of(start);
  const lacks_size = width > 0 && height > 0 && !/\s(width|height)\s*=/.test(start);
  const sized = lacks_size ? svg.replace(/<(\w+:)?svg(?=\s)/, `$& width="${width}" height="${height}"`) : svg;
  return { origin: { x, y }, svg: sized };
}
