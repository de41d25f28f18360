// The foot of a printed page. The page engine fills in the numbers.
import { roundTo } from '../../../../shared/basics/numbers.ts';
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import type { Draft } from '../design/draft.ts';
import { paperShare, SIDE_MARGIN } from '../design/paper.ts';

const TITLE_CHARS = 90;

export function footerTemplate({ name: title, rtl, paper }: Pick<Draft, 'name' | 'rtl' | 'paper'>): string {
  const look = [
    'width: 100%',
    'font: 7.5pt "Segoe UI", sans-serif',
    'color: #8A8F98',
    `padding: 0 ${roundTo(SIDE_MARGIN * paperShare(paper), 1)}mm`,
    'display: flex',
    'justify-content: space-between',
    `direction: ${rtl ? 'rtl' : 'ltr'}`,
  ].join('; ');
  const name = escapeXml(title.slice(0, TITLE_CHARS));
  const count = '<span class="pageNumber"></span> / <span class="totalPages"></span>';
  return `<div style='${look}'><span>${name}</span><span>${count}</span></div>`;
}
