// Formulas that someone would have written once and then copied along a row or down a column. Their results look alike.
import type { PlacedFormula } from '../formulas/dependence.ts';

/** "=AVERAGE(B2:B9)" and "=AVERAGE(C2:C9)". */
const alongRow = ({ sheet, row, text }: PlacedFormula) =>
  `${sheet} ${row} ${text.replace(/\$?[A-Z]+(?=\$?\d)/g, '')}`;

/** "=B2*C2" and "=B3*C3". */
export const downColumn = ({ sheet, column, text }: PlacedFormula) =>
  `${sheet} ${column} ${text.replace(/\$|(?<=[A-Z])\d+/g, '')}`;

export const alikeAlongRows = (formulas: readonly PlacedFormula[]): PlacedFormula[][] => [
  ...Map.groupBy(formulas, alongRow).values(),
];

export const alikeDownColumns = (formulas: readonly PlacedFormula[]): PlacedFormula[][] => [
  ...Map.groupBy(formulas, downColumn).values(),
];
