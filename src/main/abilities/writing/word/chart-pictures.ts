// Charts as pictures for Word, which has no drawing of them.
import type { ChartSpec } from '../../../../shared/documents/chart.ts';
import type { MarkdownBlock } from '../../../../shared/markdown/nodes.ts';
import type { Draft } from '../design/draft.ts';
import { CHART_WIDTH, chartIn, type ChartText, type CodeBlock, drawChart } from '../page/chart-svg.ts';
import type { Picture, Pictures } from '../text/pictures.ts';

/** Pixels for each unit of the drawing, so that it is sharp on paper. */
const SCALE = 3;
const ALIGN = { start: 'start', middle: 'center', end: 'end' } as const;

function codeIn(blocks: readonly MarkdownBlock[]): CodeBlock[] {
  return blocks.flatMap((block) => {
    if (block.type === 'quote') return codeIn(block.blocks);
    if (block.type === 'list') return codeIn(block.items.flat());
    return block.type === 'code' ? [block] : [];
  });
}

async function drawPicture(chart: ChartSpec, { theme, rtl }: Draft): Promise<Picture> {
  const { createCanvas, loadImage } = await import('@napi-rs/canvas');
  const { height, shapes } = drawChart(chart, theme, rtl);
  const [width, tall] = [CHART_WIDTH * SCALE, Math.ceil(height) * SCALE];
  const lines = shapes.filter((shape) => typeof shape === 'string').join('');
  const view = `viewBox="0 0 ${CHART_WIDTH} ${Math.ceil(height)}" width="${width}" height="${tall}"`;
  const canvas = createCanvas(width, tall);
  const context = canvas.getContext('2d');
  context.drawImage(
    await loadImage(Buffer.from(`<svg xmlns="http://www.w3.org/2000/svg" ${view}>${lines}</svg>`)),
    0,
    0,
  );
  context.scale(SCALE, SCALE);
  context.direction = rtl ? 'rtl' : 'ltr';
  const write = ({ text, x, y, anchor, size, weight, fill, upright }: ChartText) => {
    context.save();
    context.translate(x, y);
    if (upright) context.rotate(-Math.PI / 2);
    context.font = `${weight} ${size}px ${theme.bodyFont}`;
    context.fillStyle = `#${fill}`;
    context.textAlign = ALIGN[anchor];
    context.fillText(text, 0, 0);
    context.restore();
  };
  for (const shape of shapes) if (typeof shape !== 'string') write(shape);
  return { bytes: await canvas.encode('png'), type: 'png', width, height: tall };
}

/** By the texts of their blocks. */
export async function chartPictures(draft: Draft): Promise<Pictures> {
  const drawn = codeIn(draft.body).map(async (block) => {
    const chart = chartIn(block, draft);
    return chart ? [[block.text, await drawPicture(chart, draft)] as const] : [];
  });
  return Object.fromEntries((await Promise.all(drawn)).flat());
}
