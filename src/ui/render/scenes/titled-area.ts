// A title over an area in which a template places things by its own coordinates.
import { makeBox, setStyles, textOf } from '../drawing/elements.ts';
import { byOrientation, isTall, unitsFor } from './geometry.ts';
import { layoutBox } from './surfaces.ts';
import type { TemplateContext } from './template.ts';
import { headlineBlock, type WordBlock } from './text.ts';

export interface TitledArea {
  title: WordBlock;
  area: HTMLElement;
  width: number;
  height: number;
}

/** Of the content's height on a tall stage. A higher chart would be hard to read. */
const CHART_SHARE = 0.8;

export function titledArea(context: TemplateContext): TitledArea {
  const { g, slots, def } = context;
  const box = layoutBox(context, { align: 'start', justify: 'start', gap: unitsFor(context, 48, 34, 32) });
  setStyles(box, { paddingTop: unitsFor(context, 36, 0) });
  const title = headlineBlock(context, box, textOf(slots.title), {
    isTitle: true,
    width: g.w * byOrientation(context, 1, 0.8),
    max: unitsFor(context, 96, 84, 80),
    align: 'start',
  });
  const area = makeBox(box, '', { position: 'relative', flex: '1 1 0', minHeight: 0, width: g.w });
  if (isTall(context) && def.chart) area.style.maxHeight = `${CHART_SHARE * g.h}px`;
  return { title, area, width: g.w, height: area.clientHeight || 0.6 * g.h };
}
