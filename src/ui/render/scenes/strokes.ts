// Lines that are drawn before the viewer's eyes.
import { makeSvgEl } from '../drawing/elements.ts';
import { easeOutCubic, progressAt } from '../drawing/motion.ts';

/** Paths that stretch with their element are designed in a box of this size. */
const DESIGN_BOX = { width: 100, height: 10 };

/** The attributes of a path that is not drawn yet. */
export const UNDRAWN = { pathLength: 1, strokeDasharray: '1 1', strokeDashoffset: 1 };

export function drawStroke(path: SVGElement, t: number, start: number, duration = 0.5): void {
  const drawn = easeOutCubic(progressAt(t, start, duration));
  path.style.strokeDashoffset = (1 - drawn).toFixed(4);
  path.style.opacity = drawn > 0 ? '1' : '0';
}

/** A path in the design box, which fills its parent until it is put into pixels. */
export function stretchedPath(
  parent: Element,
  className: string,
  d: string,
  stroke: Readonly<Record<string, string | number>>,
): SVGPathElement {
  const svg = makeSvgEl(
    'svg',
    { class: className, viewBox: '0 0 100 10', preserveAspectRatio: 'none', 'data-norm': '' },
    parent,
  );
  return makeSvgEl('path', { d, fill: 'none', strokeLinecap: 'round', ...UNDRAWN, ...stroke }, svg);
}

const UNDERLINES = [
  'M2 6.5 C 22 3.2, 48 8.2, 70 5.2 S 92 4.2, 98 5',
  'M2 5 C 30 8.5, 55 2.5, 98 5.5',
] as const;

export function handUnderline(parent: Element, strokePx: number, seed: number): SVGPathElement {
  const d = UNDERLINES[Math.abs(seed) % 2 === 0 ? 0 : 1];
  return stretchedPath(parent, 'uline', d, { strokeWidth: strokePx });
}

/** Strikes a text out by hand. */
export function handStrike(parent: Element, strokePx: number): SVGPathElement {
  return stretchedPath(parent, 'el strike', 'M1 6 C 30 3, 70 7, 99 4', {
    stroke: 'var(--neg)',
    strokeWidth: strokePx,
  });
}

/** Puts stretched paths into true pixels, so that their strokes are round and even. */
export function normalizeSvgPaths(root: Element): void {
  for (const svg of root.querySelectorAll<SVGSVGElement>('svg[data-norm]')) {
    const { width: across, height: down } = layoutSizeOf(svg);
    if (!across || !down) continue;
    svg.setAttribute('viewBox', `0 0 ${across.toFixed(2)} ${down.toFixed(2)}`);
    svg.removeAttribute('preserveAspectRatio');
    const scales = [across / DESIGN_BOX.width, down / DESIGN_BOX.height];
    for (const path of svg.querySelectorAll('path')) {
      let index = 0;
      const d = (path.getAttribute('d') ?? '').replace(/-?\d+(?:\.\d+)?/g, (number) =>
        (Number(number) * (scales[index++ % 2] ?? 1)).toFixed(2),
      );
      path.setAttribute('d', d);
      path.removeAttribute('vector-effect');
    }
    svg.removeAttribute('data-norm');
  }
}

/** Without the transforms around it. */
function layoutSizeOf(svg: SVGSVGElement): { width: number; height: number } {
  const { width, height } = getComputedStyle(svg);
  const size = (computed: string, attribute: string) =>
    Number.parseFloat(computed) || Number(svg.getAttribute(attribute)) || 0;
  return { width: size(width, 'width'), height: size(height, 'height') };
}
