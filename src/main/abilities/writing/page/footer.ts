// The foot of a printed page. The page engine fills in the numbers.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';

const TITLE_CHARS = 90;

export function footerTemplate(title: string, rtl: boolean): string {
  const look = [
    'width: 100%',
    'font: 7.5pt "Segoe UI", sans-serif',
    'color: #8A8F98',
    'padding: 0 24mm',
    'display: flex',
    'justify-content: space-between',
    `direction: ${rtl ? 'rtl' : 'ltr'}`,
  ].join('; ');
  const name = escapeXml(title.slice(0, TITLE_CHARS));
  const count = '<span class="pageNumber"></span> / <span class="totalPages"></span>';
  return `<div style='${look}'><span>${name}</span><span>${count}</span></div>`;
}
