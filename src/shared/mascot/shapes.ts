// SVG elements as text, for the mascot's drawing.

type Attributes = Readonly<Record<string, string | number>>;

export function element(name: string, attributes: Attributes, content = ''): string {
  const written = Object.entries(attributes).map(([key, value]) => ` ${key}="${value}"`);
  return `<${name}${written.join('')}>${content}</${name}>`;
}

/** The style sheet animates the groups by their class names. */
export function group(className: string, content: string): string {
  return element('g', { class: className }, content);
}

export function outline(colour: string, width: number): Attributes {
  return { stroke: colour, 'stroke-width': width, 'stroke-linejoin': 'round' };
}

export function stroke(path: string, colour: string, width: number): string {
  return element('path', { d: path, fill: 'none', 'stroke-linecap': 'round', ...outline(colour, width) });
}

export function shape(path: string, fill: string, more: Attributes = {}): string {
  return element('path', { d: path, fill, ...more });
}

export function ellipse(cx: number, cy: number, rx: number, ry: number, fill: string): string {
  return element('ellipse', { cx, cy, rx, ry, fill });
}

export function circle(cx: number, cy: number, radius: number, fill: string, more: Attributes = {}): string {
  return element('circle', { cx, cy, r: radius, fill, ...more });
}
