// Making elements, and posing them for one frame.
import { clamp, roundTo } from '../../../shared/basics/numbers.ts';
import { isFiniteNumber, toText } from '../../../shared/basics/records.ts';
import { aroundNumbers } from '../../../shared/language/number-order.ts';

const SVG = 'http://www.w3.org/2000/svg';
/** The attributes of a picture that are not written in kebab case. */
const CAMEL_CASE = [
  'viewBox',
  'preserveAspectRatio',
  'pathLength',
  'gradientUnits',
  'clipPathUnits',
  'maskUnits',
];

export function toPx(length: number): string {
  return `${roundTo(length, 2)}px`;
}

export type Styles = Record<string, string | number>;

/** Numbers are pixels. */
export function setStyles(element: HTMLElement | SVGElement, styles: Styles): void {
  for (const [name, value] of Object.entries(styles)) {
    const property = name.startsWith('--')
      ? name
      : name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
    element.style.setProperty(property, typeof value === 'number' ? toPx(value) : value);
  }
}

/** A telephone number keeps the order of its groups, also in an Arabic line. */
function putText(element: HTMLElement, text: string): void {
  aroundNumbers(text).forEach((piece, index) => {
    if (index % 2 === 0) return element.append(piece);
    const number = document.createElement('bdi');
    number.dir = 'ltr';
    number.textContent = piece;
    element.append(number);
  });
}

export function makeEl<Tag extends keyof HTMLElementTagNameMap>(
  tag: Tag,
  className?: string | null,
  parent?: Element | null,
  text?: string | null,
): HTMLElementTagNameMap[Tag] {
  const element = document.createElement(tag);
  if (className) element.className = className;
  if (text != null) putText(element, text);
  parent?.append(element);
  return element;
}

/** A box with styles of its own, as most of a scene's are. */
export function makeBox(parent: Element, className: string, styles: Styles = {}): HTMLDivElement {
  const box = makeEl('div', className, parent);
  setStyles(box, styles);
  return box;
}

export function svgAttrName(name: string): string {
  return CAMEL_CASE.includes(name) ? name : name.replace(/[A-Z]/g, (letter) => `-${letter.toLowerCase()}`);
}

export function makeSvgEl<Tag extends keyof SVGElementTagNameMap>(
  tag: Tag,
  attributes: Readonly<Record<string, string | number>>,
  parent?: Element | null,
): SVGElementTagNameMap[Tag] {
  const element = document.createElementNS(SVG, tag);
  for (const [name, value] of Object.entries(attributes)) {
    element.setAttribute(svgAttrName(name), String(value));
  }
  parent?.append(element);
  return element;
}

export function textOf(value: unknown): string {
  return toText(value).trim();
}

/** "1, 234" is read as 1234. */
export function numberOf(value: unknown, fallback = 0): number {
  const number = typeof value === 'number' ? value : Number.parseFloat(toText(value).replace(/[,\s]/g, ''));
  return isFiniteNumber(number) ? number : fallback;
}

export interface Pose {
  /** In pixels. */
  x?: number;
  y?: number;
  /** In degrees. */
  r?: number;
  /** Scales: of both axes, and of each. */
  s?: number;
  sx?: number;
  sy?: number;
  /** Opacity; left as it is when absent. */
  o?: number;
}

export function applyPose(element: HTMLElement | SVGElement, pose: Pose): void {
  const { x = 0, y = 0, r = 0, s = 1, sx = 1, sy = 1, o } = pose;
  const parts: string[] = [];
  if (x !== 0 || y !== 0) parts.push(`translate(${x.toFixed(2)}px,${y.toFixed(2)}px)`);
  if (r !== 0) parts.push(`rotate(${r.toFixed(3)}deg)`);
  const [across, down] = [sx * s, sy * s];
  if (across !== 1 || down !== 1) {
    parts.push(`scale(${across.toFixed(4)}${across === down ? '' : `,${down.toFixed(4)}`})`);
  }
  element.style.transform = parts.join(' ') || 'none';
  if (o !== undefined) element.style.opacity = clamp(o, 0, 1).toFixed(3);
}
