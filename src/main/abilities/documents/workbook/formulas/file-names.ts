// A workbook's file has a prefix before the names of newer functions. Excel shows #NAME? for one that lacks it.

const NEWER = new Set(
  [
    'AGGREGATE ARABIC BASE BETA.DIST BETA.INV BINOM.DIST BINOM.INV CEILING.MATH CHISQ.DIST CHISQ.TEST COMBINA CONCAT',
    'CONFIDENCE.NORM CONFIDENCE.T COVARIANCE.P COVARIANCE.S DAYS DECIMAL EXPON.DIST F.TEST FLOOR.MATH FORECAST.LINEAR',
    'FORMULATEXT IFNA IFS ISFORMULA ISOWEEKNUM LET MAXIFS MINIFS MODE.MULT MODE.SNGL NORM.DIST NORM.INV NORM.S.DIST',
    'NORM.S.INV NUMBERVALUE PDURATION PERCENTILE.EXC PERCENTILE.INC PERCENTRANK.EXC PERCENTRANK.INC POISSON.DIST',
    'QUARTILE.EXC QUARTILE.INC RANK.AVG RANK.EQ RRI SHEET SHEETS STDEV.P STDEV.S SWITCH T.DIST T.INV T.TEST TEXTJOIN',
    'UNICHAR UNICODE VAR.P VAR.S XLOOKUP XMATCH XOR Z.TEST',
    'ARRAYTOTEXT CHOOSECOLS CHOOSEROWS DROP EXPAND HSTACK RANDARRAY SEQUENCE SORTBY TAKE TEXTAFTER TEXTBEFORE TEXTSPLIT',
    'TOCOL TOROW UNIQUE VALUETOTEXT VSTACK WRAPCOLS WRAPROWS',
  ].flatMap((line) => line.split(' ')),
);
/** These lie in a place of their own. */
const OF_SHEETS = new Set(['FILTER', 'SORT']);

const TEXT_OR_SHEET = `"[^"]*"|'[^']*'!`;
const CALL = new RegExp(String.raw`${TEXT_OR_SHEET}|(?<![\p{L}\p{N}_.])([A-Z][A-Z0-9.]*)(?=\s*\()`, 'giu');
const PREFIX = new RegExp(String.raw`${TEXT_OR_SHEET}|_xl(?:fn|ws|pm)\.`, 'gi');
/** The names that LET gives: each stands before a value. */
const GIVEN = /(?:\bLET\(|,)\s*([\p{L}_][\p{L}\p{N}_]*)\s*(?=,)/giu;
const CELL = /^[A-Z]{1,3}\d+$/i;

function withNamesMarked(formula: string): string {
  if (!/\bLET\(/i.test(formula)) return formula;
  const given = new Set(
    Array.from(formula.matchAll(GIVEN), ([, name = '']) => name.toLowerCase()).filter(
      (name) => !CELL.test(name) && !/^(?:true|false)$/.test(name),
    ),
  );
  const word = new RegExp(
    String.raw`${TEXT_OR_SHEET}|(?<![\p{L}\p{N}_.$!])([\p{L}_][\p{L}\p{N}_]*)(?![\p{L}\p{N}_.(!])`,
    'giu',
  );
  return formula.replace(word, (written, name?: string) =>
    name && given.has(name.toLowerCase()) ? `_xlpm.${name}` : written,
  );
}

/** A formula as the file has it. */
export const asInFile = (formula: string): string =>
  withNamesMarked(formula).replace(CALL, (written, name?: string) => {
    const plain = name?.toUpperCase() ?? '';
    if (OF_SHEETS.has(plain)) return `_xlfn._xlws.${written}`;
    return NEWER.has(plain) ? `_xlfn.${written}` : written;
  });

/** A formula as people write it. */
export const asWritten = (formula: string): string =>
  formula.replace(PREFIX, (written) => (/^_xl/i.test(written) ? '' : written));
