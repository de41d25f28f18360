// Many things that feed one.
import { asList } from '../../../../shared/basics/records.ts';
import { clamp } from '../../../../shared/basics/numbers.ts';
import { applyPose, makeSvgEl, setStyles, textOf } from '../../drawing/elements.ts';
import {
  breathe,
  easeInOutCubic,
  easeOutBack,
  easeOutCubic,
  hashUnit,
  lerp,
  progressAt,
} from '../../drawing/motion.ts';
import { byOrientation, isTall, unitsFor } from '../geometry.ts';
import { popIn, shineSweep, staggerStep } from '../moves.ts';
import { makeChip, matchChips } from '../parts.ts';
import { layoutBox, makeRound } from '../surfaces.ts';
import { definePlaced, introStart, type TemplateContext } from '../template.ts';
import { fittedText } from '../text.ts';

const MOST_SPOKES = 6;
const FIRST_SPOKE = 0.47;
/** Every dot runs once in this time, one after another. */
const CYCLE = 2;
const CONNECTOR_OPACITY = 0.55;
/** Radians a second. */
const ORBIT_SPEED = 0.12;

interface Point {
  x: number;
  y: number;
}

interface Field {
  width: number;
  height: number;
  hub: Point;
  converges: boolean;
}

function fieldOf(context: TemplateContext): Field {
  const { g, variant, rtl } = context;
  const converges = variant === 'converge_left';
  const height = isTall(context) ? 0.86 * g.h : g.h;
  const x = (converges ? (rtl ? 0.22 : 0.78) : 0.5) * g.w;
  return { width: g.w, height, hub: { x, y: height / 2 }, converges };
}

/** Where a spoke stands; the ring turns by `turned` radians. */
function spokePoint(
  context: TemplateContext,
  field: Field,
  index: number,
  count: number,
  turned: number,
): Point {
  const { width, height, hub, converges } = field;
  if (converges) {
    const share = count > 1 ? 0.1 + (0.8 * index) / (count - 1) : 0.5;
    return { x: (context.rtl ? 0.8 : 0.2) * width, y: share * height };
  }
  const angle = -Math.PI / 2 + (index / count) * 2 * Math.PI + turned;
  return {
    x: hub.x + Math.cos(angle) * byOrientation(context, 0.4, 0.36, 0.38) * width,
    y: hub.y + Math.sin(angle) * byOrientation(context, 0.36, 0.4, 0.38) * height,
  };
}

/** A long chip moves inwards rather than off the stage. */
function keepOnStage({ g }: TemplateContext, { x, y }: Point, half: Point): Point {
  const edge = half.x - 0.7 * g.x;
  return { x: clamp(x, edge, Math.max(edge, g.w - edge)), y };
}

function connector({ converges, hub }: Field, { x, y }: Point): string {
  const middle = (x + hub.x) / 2;
  const road = converges ? `C${middle} ${y} ${middle} ${hub.y} ${hub.x} ${hub.y}` : `L${hub.x} ${hub.y}`;
  return `M${x} ${y} ${road}`;
}

/** A point of the connector, from the spoke at 0 to the hub at 1. */
function onConnector({ converges, hub }: Field, { x, y }: Point, share: number): Point {
  if (!converges) return { x: lerp(x, hub.x, share), y: lerp(y, hub.y, share) };
  const middle = (x + hub.x) / 2;
  const left = 1 - share;
  const cubic = (from: number, first: number, second: number, to: number) =>
    left ** 3 * from + 3 * left ** 2 * share * first + 3 * left * share ** 2 * second + share ** 3 * to;
  return { x: cubic(x, middle, middle, hub.x), y: cubic(y, y, hub.y, hub.y) };
}

function makeHub(context: TemplateContext, box: Element, { hub }: Field) {
  const { g, slots } = context;
  const size = unitsFor(context, 300, 300, 260);
  const round = makeRound(box, size, 'el', { left: hub.x - size / 2, top: hub.y - size / 2, zIndex: '3' });
  const max = unitsFor(context, 54, 52, 46);
  const text = textOf(slots.center);
  const label = fittedText(context, round.content, text, {
    cls: 't-caps',
    slot: 'center',
    width: 0.78 * size,
    max,
    min: 15 * g.u,
    lines: 2,
    align: 'center',
  });
  label.style.color = 'var(--acc-ink, white)';
  return round;
}

function makeSpokes(context: TemplateContext, box: Element, svg: Element, field: Field) {
  const { g, slots, seed } = context;
  const texts = asList(slots.spokes).map(textOf).filter(Boolean).slice(0, MOST_SPOKES);
  const font = unitsFor(context, 40, 38, 34);
  const maxW = (field.converges ? 0.42 : 0.34) * field.width;
  const chips = texts.map((text, index) => makeChip(context, box, text, `spokes.${index}`, font, { maxW }));
  matchChips(context, chips, font);
  return chips.map((chip, index) => {
    setStyles(chip.el, { position: 'absolute', left: 0, top: 0, zIndex: '2' });
    const line = makeSvgEl(
      'path',
      {
        fill: 'none',
        stroke: 'var(--acc-flat)',
        strokeWidth: 5 * g.u,
        strokeLinecap: 'round',
        strokeDasharray: `${14 * g.u} ${12 * g.u}`,
      },
      svg,
    );
    const dot = makeRound(box, 26 * g.u, 'el passing', { left: -13 * g.u, top: -13 * g.u });
    return {
      chip,
      line,
      dot,
      half: { x: chip.el.offsetWidth / 2, y: chip.el.offsetHeight / 2 },
      scatter: {
        x: (hashUnit(seed, 2 * index) - 0.5) * 1.4 * field.width,
        y: (hashUnit(seed, 2 * index + 1) - 0.5) * 1.2 * field.height,
      },
    };
  });
}

export const hubSpokes = definePlaced('hub_spokes', (context) => {
  const { variant } = context;
  const field = fieldOf(context);
  const { width, height } = field;
  const box = layoutBox(context);
  const svg = makeSvgEl('svg', { class: 'el', viewBox: `0 0 ${width} ${height}`, width, height }, box);
  setStyles(svg, { left: 0, top: 0, overflow: 'visible' });
  const spokes = makeSpokes(context, box, svg, field);
  const hub = makeHub(context, box, field);

  const count = Math.max(1, spokes.length);
  const step = staggerStep(context, spokes.length);
  const settled = FIRST_SPOKE + step * (count - 1) + 0.7;
  const beat = CYCLE / count;

  function poseHub(t: number, pulsing: number): void {
    shineSweep(hub.shine, t, settled + 0.2);
    if (t < introStart + 0.55) {
      popIn(hub.el, t, introStart, 0.55, 0.4);
      return;
    }
    const swell = pulsing > 0 ? Math.max(0, Math.cos(Math.PI * ((pulsing % beat) / beat))) ** 12 : 0;
    applyPose(hub.el, { s: (1 + 0.035 * swell) * breathe(Math.max(0, t - settled), 0.012, 3), o: 1 });
  }

  return {
    at(t) {
      const pulsing = t - settled - 0.5;
      const turned = variant === 'orbit' ? ORBIT_SPEED * Math.max(0, t - settled) : 0;
      poseHub(t, pulsing);
      spokes.forEach(({ chip, line, dot, half, scatter }, index) => {
        const start = FIRST_SPOKE + index * step;
        const place = keepOnStage(context, spokePoint(context, field, index, count, turned), half);
        const progress = progressAt(t, start, 0.7);
        const away = 1 - easeOutCubic(progress);
        applyPose(chip.el, {
          x: place.x - half.x + scatter.x * away,
          y: place.y - half.y + scatter.y * away,
          s: lerp(0.4, 1, easeOutBack(progress, 1.2)),
          o: easeOutCubic(Math.min(1, 2.5 * progress)),
        });
        line.setAttribute('d', connector(field, place));
        line.style.opacity = (CONNECTOR_OPACITY * easeOutCubic(progressAt(t, start + 0.55, 0.45))).toFixed(3);

        const run = ((pulsing + beat * index) % CYCLE) / CYCLE;
        const share = easeInOutCubic(clamp(1.25 * run, 0, 1));
        const isSeen = pulsing > 0 && share < 0.98;
        const at = onConnector(field, place, share);
        applyPose(dot.el, { ...at, s: lerp(1, 0.5, share), o: isSeen ? Math.min(1, 3 * pulsing) : 0 });
      });
    },
    events: () => [
      { t: FIRST_SPOKE, type: 'whoosh', gain: 0.5 },
      { t: settled, type: 'thunk', gain: 0.6 },
    ],
  };
});
