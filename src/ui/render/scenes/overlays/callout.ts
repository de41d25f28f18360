// Points at something in the frame.
import { clamp } from '../../../../shared/basics/numbers.ts';
import { makeSvgEl, numberOf, setStyles, textOf } from '../../drawing/elements.ts';
import { unitsFor } from '../geometry.ts';
import { applyExit, popIn, shineSweep } from '../moves.ts';
import { drawStroke, UNDRAWN } from '../strokes.ts';
import { type Glossy, makeGlossy } from '../surfaces.ts';
import { defineTemplate, type TemplateContext } from '../template.ts';
import { fittedText } from '../text.ts';
import { overlayRoot } from './placement.ts';

const DRAW_START = 0.32;
const LOOP_POINTS = 40;
const RING_CYCLE = 1.4;

interface Point {
  x: number;
  y: number;
}

interface Target extends Point {
  /** Of the marked box. */
  w: number;
  h: number;
}

interface Label {
  pill: Glossy | null;
  left: number;
  top: number;
  width: number;
  height: number;
}

function targetOf({ g, slots }: TemplateContext): Target {
  return {
    x: clamp(numberOf(slots.x, 0.5), 0.02, 0.98) * g.W,
    y: clamp(numberOf(slots.y, 0.5), 0.02, 0.98) * g.H,
    w: clamp(numberOf(slots.w, 0.18), 0.04, 0.9) * g.W,
    h: clamp(numberOf(slots.h, 0.12), 0.04, 0.9) * g.H,
  };
}

/** Away from the target, towards the larger part of the frame. */
function labelPlace(context: TemplateContext, target: Target, width: number, height: number): Point {
  const { g, variant } = context;
  const { x, y } = target;
  const isLeft = x < g.W / 2;
  if (variant === 'arrow') {
    const reach = unitsFor(context, 300, 340, 280);
    return {
      x: isLeft ? x + 0.5 * reach : x - 0.5 * reach - width,
      y: y < g.H / 2 ? y + 0.7 * reach : y - 0.7 * reach - height,
    };
  }
  const above = y - target.h / 2 - height - 18 * g.u;
  return {
    x: isLeft ? x + target.w / 2 + 24 * g.u : x - target.w / 2 - 24 * g.u - width,
    y: above < g.y ? y + target.h / 2 + 18 * g.u : above,
  };
}

function makeLabel(context: TemplateContext, root: Element, target: Target): Label {
  const { g, slots } = context;
  const text = textOf(slots.label);
  if (!text) return { pill: null, left: 0, top: 0, width: 0, height: 0 };
  const pill = makeGlossy(root, 'pill', 'el', { width: 'max-content' });
  setStyles(pill.content, { padding: `${16 * g.u}px ${32 * g.u}px` });
  const max = unitsFor(context, 40, 36, 34);
  const label = fittedText(context, pill.content, text, {
    cls: 't-lbl',
    slot: 'label',
    width: 0.6 * g.w,
    max,
    min: 20 * g.u,
    lines: 1,
    align: 'center',
  });
  setStyles(label, { width: 'max-content', whiteSpace: 'nowrap', color: 'var(--acc-ink, white)' });
  const { offsetWidth: width, offsetHeight: height } = pill.el;
  const wanted = labelPlace(context, target, width, height);
  const left = clamp(wanted.x, g.x, g.x + g.w - width);
  const top = clamp(wanted.y, g.y, g.y + g.h - height);
  setStyles(pill.el, { left, top });
  return { pill, left, top, width, height };
}

/** A shaft that bends a little, and its head. */
function arrowPaths({ g }: TemplateContext, { x, y }: Point, label: Label): string[] {
  const isRight = x > label.left + label.width / 2;
  const tail = { x: isRight ? label.left + label.width : label.left, y: label.top + label.height / 2 };
  const angle = Math.atan2(y - tail.y, x - tail.x);
  const head = { x: x - 30 * g.u * Math.cos(angle), y: y - 30 * g.u * Math.sin(angle) };
  const bend = {
    x: (tail.x + head.x) / 2 + 80 * g.u * Math.sin(angle),
    y: (tail.y + head.y) / 2 - 80 * g.u * Math.cos(angle),
  };
  const arrival = Math.atan2(head.y - bend.y, head.x - bend.x);
  const [one, other] = [-0.5, 0.5].map((turn) => {
    const barb = arrival + turn;
    return `${head.x - 34 * g.u * Math.cos(barb)} ${head.y - 34 * g.u * Math.sin(barb)}`;
  });
  return [
    `M${tail.x} ${tail.y} Q${bend.x} ${bend.y} ${head.x} ${head.y}`,
    `M${one} L${head.x} ${head.y} L${other}`,
  ];
}

/** A loop as drawn by hand: its ends overlap. */
function loopPath({ g, seed }: TemplateContext, { x, y, w, h }: Target): string {
  const [across, down] = [w / 2 + 16 * g.u, h / 2 + 16 * g.u];
  const points = Array.from({ length: LOOP_POINTS + 1 }, (_, index) => {
    const angle = -0.6 * Math.PI + (index / LOOP_POINTS) * 2.12 * Math.PI;
    const wobble = 1 + 0.035 * Math.sin(3 * angle + seed);
    const point = [x + Math.cos(angle) * across * wobble, y + Math.sin(angle) * down * wobble];
    return point.map((value) => value.toFixed(1)).join(' ');
  });
  return `M${points.join(' L')}`;
}

function boxPath({ g }: TemplateContext, { x, y, w, h }: Target): string {
  const round = Math.min(24 * g.u, w / 4, h / 4);
  const [left, right, top, bottom] = [x - w / 2, x + w / 2, y - h / 2, y + h / 2];
  return `M${left + round} ${top} L${right - round} ${top} Q${right} ${top} ${right} ${top + round}
    L${right} ${bottom - round} Q${right} ${bottom} ${right - round} ${bottom}
    L${left + round} ${bottom} Q${left} ${bottom} ${left} ${bottom - round}
    L${left} ${top + round} Q${left} ${top} ${left + round} ${top} Z`;
}

export const callout = defineTemplate('callout', (context) => {
  const { g, variant } = context;
  const target = targetOf(context);
  const root = overlayRoot(context, {
    width: g.W,
    height: g.H,
    transformOrigin: `${target.x}px ${target.y}px`,
  });
  const svg = makeSvgEl('svg', { class: 'el', viewBox: `0 0 ${g.W} ${g.H}`, width: g.W, height: g.H }, root);
  setStyles(svg, { left: 0, top: 0, overflow: 'visible' });
  const label = makeLabel(context, root, target);

  const isArrow = variant === 'arrow';
  const shapes = isArrow
    ? arrowPaths(context, target, label)
    : [variant === 'circle' ? loopPath(context, target) : boxPath(context, target)];
  const width = unitsFor(context, 10, 9, 8);
  // A white line under the coloured one keeps the shape in sight on any picture.
  const strokes = shapes.map((d) =>
    [
      { stroke: 'rgb(255 255 255 / 90%)', strokeWidth: 1.9 * width },
      { stroke: 'var(--acc-flat)', strokeWidth: width },
    ].map((look) =>
      makeSvgEl(
        'path',
        { d, fill: 'none', strokeLinecap: 'round', strokeLinejoin: 'round', ...UNDRAWN, ...look },
        svg,
      ),
    ),
  );
  const ring = makeSvgEl(
    'circle',
    { cx: target.x, cy: target.y, r: 18 * g.u, fill: 'none', stroke: 'var(--acc-hi)', strokeWidth: 5 * g.u },
    svg,
  );

  const drawing = variant === 'circle' ? 0.6 : 0.5;
  const drawn = DRAW_START + drawing;
  const pulseStart = drawn + (isArrow ? 0.2 : 0);
  return {
    at(t) {
      if (label.pill) {
        popIn(label.pill.el, t, 0.12);
        shineSweep(label.pill.shine, t, pulseStart + 0.2);
      }
      const [body = [], head = []] = strokes;
      for (const stroke of body) drawStroke(stroke, t, DRAW_START, drawing);
      for (const stroke of head) drawStroke(stroke, t, drawn - 0.05, 0.22);
      const pulse = t < pulseStart ? 1 : ((t - pulseStart) % RING_CYCLE) / RING_CYCLE;
      ring.setAttribute('r', ((18 + 60 * pulse) * g.u).toFixed(2));
      ring.style.opacity = ((1 - pulse) * 0.8).toFixed(3);
      applyExit(root, context, t);
    },
    events: () => [{ t: DRAW_START, type: 'pop', gain: 0.55 }],
  };
});
