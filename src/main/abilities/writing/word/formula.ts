// A formula as Word writes it.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import type { Formula, FormulaPart } from '../text/formula.ts';

const element = (name: string, ...content: string[]) => `<m:${name}>${content.join('')}</m:${name}>`;
const group = (name: string, formula: Formula) => element(name, ...formula.map(partXml));

function partXml(part: FormulaPart): string {
  switch (part.is) {
    case 'fraction':
      return element('f', group('num', part.over), group('den', part.under));
    case 'root':
      return element(
        'rad',
        part.degree.length > 0 ? '' : '<m:radPr><m:degHide m:val="1"/></m:radPr>',
        group('deg', part.degree),
        group('e', part.of),
      );
    case 'raised':
      return element('sSup', group('e', [part.base]), group('sup', part.by));
    case 'lowered':
      return element('sSub', group('e', [part.base]), group('sub', part.by));
    default: {
      const isUpright = part.is !== 'letter';
      const look = isUpright ? '<m:rPr><m:sty m:val="p"/></m:rPr>' : '';
      return `<m:r>${look}<w:rPr><w:rFonts w:ascii="Cambria Math" w:hAnsi="Cambria Math"/></w:rPr><m:t xml:space="preserve">${escapeXml(part.text)}</m:t></m:r>`;
    }
  }
}

export const formulaXml = (formula: Formula) => group('oMath', formula);
