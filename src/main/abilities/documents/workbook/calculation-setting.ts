// What a workbook says of the results that are stored beside its formulas.
const SETTING = /<calcPr(?:\s[^<>]*)?\/>/;
const OUT_OF_DATE = '<calcPr calcId="0" fullCalcOnLoad="1"/>';
const CALCULATED = '<calcPr fullCalcOnLoad="1"/>';

function withSetting(workbook: string, setting: string): string {
  return SETTING.test(workbook)
    ? workbook.replace(SETTING, setting)
    : workbook.replace('</workbook>', `${setting}</workbook>`);
}

/** The spreadsheet program is to calculate them when it opens the file, and until then they are wrong. */
export const asOutOfDate = (workbook: string) => withSetting(workbook, OUT_OF_DATE);

/** They are right, and are still calculated anew by a program that can. */
export const asCalculated = (workbook: string) => withSetting(workbook, CALCULATED);

export const isOutOfDate = (workbook: string) => workbook.includes(OUT_OF_DATE);
