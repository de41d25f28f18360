// What a workbook says of the results that are stored beside its formulas.
import { attribute } from '../../formats/xml.ts';

const SETTING = /<((?:\w+:)?calcPr)((?:\s[^<>]*?)?)\s*\/?>(?:<\/\1>)?/;
/** The parts of a workbook that stand before the setting. */
const BEFORE = ['definedNames', 'externalReferences', 'functionGroups', 'sheets'];
/** So earlier versions marked results from before a change. */
const OUT_OF_DATE = '<calcPr calcId="0" fullCalcOnLoad="1"/>';

/** The spreadsheet program calculates everything anew when it opens the file. Its other settings stay. */
export function calculatedOnOpening(workbook: string): string {
  const [written, name = '', attributes = ''] = SETTING.exec(workbook) ?? [];
  if (written) {
    if (attribute({ attributes }, 'fullCalcOnLoad') === '1' && written !== OUT_OF_DATE) return workbook;
    const others = attributes.replace(/\s(?:fullCalcOnLoad|calcId(?=="0"))="[^"]*"/g, '');
    return workbook.replace(written, `<${name}${others} fullCalcOnLoad="1"/>`);
  }
  for (const element of BEFORE) {
    const found = new RegExp(String.raw`</((?:\w+:)?)${element}>|<((?:\w+:)?)${element}(?:\s[^<>]*)?/>`).exec(
      workbook,
    );
    if (!found) continue;
    const end = found.index + found[0].length;
    return `${workbook.slice(0, end)}<${found[1] ?? found[2] ?? ''}calcPr fullCalcOnLoad="1"/>${workbook.slice(end)}`;
  }
  return workbook;
}

export const isOutOfDate = (workbook: string) => workbook.includes(OUT_OF_DATE);
