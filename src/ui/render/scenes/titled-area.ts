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

/** `tallShare` limits the area on a tall stage, as a share of the content's height. */
export function titledArea(
  context: TemplateContext,
  {
    gap,
    top,
    titleSizes,
    tallShare = 1,
  }: {
    gap: number;
    top: number;
    titleSizes: readonly [portrait: number, landscape: number, square: number];
    tallShare?: number;
  },
): TitledArea {
  const { g, slots } = context;
  const box = layoutBox(context, { align: 'start', justify: 'start', gap });
  setStyles(box, { paddingTop: top });
  const title = headlineBlock(context, box, textOf(slots.title), {
    isTitle: true,
    width: g.w * byOrientation(context, 1, 0.8),
    max: unitsFor(context, ...titleSizes),
    align: 'start',
  });
  const area = makeBox(box, '', { position: 'relative', flex: '1 1 0', minHeight: 0, width: g.w });
  if (isTall(context)) area.style.maxHeight = `${tallShare * g.h}px`;
  return { title, area, width: g.w, height: area.clientHeight || 0.6 * g.h };
}
