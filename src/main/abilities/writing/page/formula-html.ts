// A formula as browsers draw it.
import { escapeXml } from '../../../../shared/text/escape-xml.ts';
import type { Formula, FormulaPart } from '../text/formula.ts';

const element = (name: string, ...content: string[]) => `<${name}>${content.join('')}</${name}>`;
const group = (formula: Formula) => element('mrow', ...formula.map(partHtml));

function partHtml(part: FormulaPart): string {
  switch (part.is) {
    case 'fraction':
      return element('mfrac', group(part.over), group(part.under));
    case 'root':
      return part.degree.length > 0
        ? element('mroot', group(part.of), group(part.degree))
        : element('msqrt', group(part.of));
    case 'raised':
      return element('msup', partHtml(part.base), group(part.by));
    case 'lowered':
      return element('msub', partHtml(part.base), group(part.by));
    default:
      return element(
        { number: 'mn', letter: 'mi', sign: 'mo', words: 'mtext' }[part.is],
        escapeXml(part.text),
      );
  }
}

export const formulaHtml = (formula: Formula) =>
  `<math dir="ltr" displaystyle="true">${group(formula)}</math>`;
