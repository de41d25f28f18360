// Adds a table to an open Word document, or rows to one that is there.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { MAX_CELLS, psText, psValue } from '../script/frame.ts';
import { BEGIN_CHANGE } from '../script/open-document.ts';
import { rowWith } from './places-script.ts';
import {
  atCursor,
  bothScripts,
  COLLAPSE_END,
  directionOf,
  inOneParagraph,
  NORMAL,
  TABLE_GRID,
  wordStyle,
} from './text-script.ts';
import type { RequestFor } from './word-actions.ts';

/** In how many columns a row and the new one both have words, or neither has. */
const LIKENESS = [
  'function Likeness($row) {',
  '  $same = 0',
  '  for ($column = 0; $column -lt $row.words.Count; $column++) {',
  `    if (($row.words[$column] -ne '') -eq [bool]$filled[$column]) { $same++ }`,
  '  }',
  '  $same',
  '}',
];

/** Rows that look like the one above them. Where that names the columns, or what follows, they look like the next. */
function rowSteps(rows: readonly string[][], width: number, after: string): string[] {
  const cells = rows.flatMap((row, down) =>
    row.flatMap((text, right) =>
      text
        ? `$above.table.Cell($above.number + ${down + 1}, ${right + 1}).Range.Text = ${psText(inOneParagraph(text))}`
        : [],
    ),
  );
  return [
    `$above = ${rowWith(after)}`,
    `$filled = @(${(rows[0] ?? []).map((text) => psValue(text.trim() !== '')).join(', ')})`,
    ...LIKENESS,
    '$model = $above',
    `if ($null -ne $above.below -and $above.below.words.Count -ge [math]::Max($above.words.Count, ${width})) {`,
    '  if ($above.number -eq 1 -or (Likeness $above.below) -gt (Likeness $above)) { $model = $above.below }',
    '}',
    `if ($model.words.Count -lt ${width}) { throw "that row has only $($model.words.Count) cells" }`,
    BEGIN_CHANGE,
    ...atCursor([
      'if ($model.number -ne $above.number) {',
      '  $model.first.Select()',
      `  $selection.InsertRowsAbove(${rows.length})`,
      '} else {',
      '  $above.first.Select()',
      `  $selection.InsertRowsBelow(${rows.length})`,
      '}',
    ]),
    ...cells,
    'Keep',
  ];
}

export function tableSteps({ rows, after, style, headerBold }: RequestFor<'table'>): string[] {
  const width = widthOfRows(rows);
  if (width === 0) throw new Error('give "rows": [["Header","Header"],["value","value"]]');
  if (rows.length * width > MAX_CELLS) throw new Error(`at most ${MAX_CELLS} cells in one table`);
  if (after) return rowSteps(rows, width, after);
  const direction = directionOf(rows.flat().join(' '));
  // A new cell is empty, so only texts have to be written.
  const cells = rows.flatMap((row, down) =>
    row.flatMap((text, right) =>
      text ? `$table.Cell(${down + 1}, ${right + 1}).Range.Text = ${psText(inOneParagraph(text))}` : [],
    ),
  );
  return [
    BEGIN_CHANGE,
    '$end = $document.Content',
    `$end.Collapse(${COLLAPSE_END})`,
    '$end.InsertParagraphAfter()',
    '$end = $document.Content',
    `$end.Collapse(${COLLAPSE_END})`,
    `$table = $document.Tables.Add($end, ${rows.length}, ${width})`,
    // Its cells begin with the look of the paragraph that it follows.
    `$table.Range.Style = ${NORMAL}`,
    `$table.Style = ${style ? wordStyle(style) : TABLE_GRID}`,
    ...cells,
    ...(headerBold ? bothScripts('$table.Rows.Item(1).Range.Font', 'Bold', '1') : []),
    `$table.Range.ParagraphFormat.ReadingOrder = ${direction}`,
    `$table.TableDirection = ${direction}`,
    'Keep',
  ];
}
