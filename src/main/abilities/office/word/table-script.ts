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

/** Word's numbers for the usual colour, of letters and of the ground, and for no marker. */
const USUAL_COLOUR = -16777216;
const NO_MARKER = 0;

// A strike or a colour may say something of one row alone, such as a guest who declined: new rows keep only what the three
// nearest share. Grounds that take turns, such as white and grey, go on doing so. The first row names the columns. The rules are
// those for a document's own file (`documents/formats/word-rows.ts`).
const KEEP_SHARED = [
  'function KeepShared($table, $first, $last, $width) {',
  '  $above = @(($first - 1)..($first - 4) | Where-Object { $_ -gt 1 })',
  '  $below = @(($last + 1)..($last + 3) | Where-Object { $_ -le $table.Rows.Count })',
  '  $near = @($above + $below | Select-Object -First 3)',
  '  $grounds = @($above | ForEach-Object { $row = $_; (1..$width | ForEach-Object { GroundOf $table $row $_ }) -join " " })',
  '  $takeTurns = $grounds.Count -eq 4 -and $grounds[0] -ne $grounds[1] -and $grounds[0] -eq $grounds[2] -and $grounds[1] -eq $grounds[3]',
  '  foreach ($column in 1..$width) {',
  '    $isOneGround = @($near | ForEach-Object { GroundOf $table $_ $column } | Select-Object -Unique).Count -le 1',
  '    $isOneInk = @($near | ForEach-Object { InkOf $table $_ $column } | Select-Object -Unique).Count -le 1',
  '    foreach ($row in $first..$last) {',
  // Cells that are joined have no place of their own.
  '      try { $cell = $table.Cell($row, $column) } catch { continue }',
  '      if ($takeTurns) { $cell.Shading.BackgroundPatternColor = GroundOf $table ($row - 2) $column }',
  `      elseif (-not $isOneGround) { $cell.Shading.BackgroundPatternColor = ${USUAL_COLOUR} }`,
  '      if ($isOneInk) { continue }',
  '      $cell.Range.Font.StrikeThrough = 0',
  `      $cell.Range.Font.Color = ${USUAL_COLOUR}`,
  `      $cell.Range.HighlightColorIndex = ${NO_MARKER}`,
  '    }',
  '  }',
  '}',
  'function GroundOf($table, $row, $column) {',
  `  try { $table.Cell($row, $column).Shading.BackgroundPatternColor } catch { ${USUAL_COLOUR} }`,
  '}',
  'function InkOf($table, $row, $column) {',
  '  try { $text = $table.Cell($row, $column).Range } catch { return }',
  '  "$($text.Font.StrikeThrough) $($text.Font.Color) $($text.HighlightColorIndex)"',
  '}',
];

/** Rows that look like the one beside them. Where they go below one that names the columns, or what follows, they look like the next. */
function rowSteps(rows: readonly string[][], width: number, words: string, isAbove: boolean): string[] {
  const cells = rows.flatMap((row, down) =>
    row.flatMap((text, right) =>
      text
        ? `$beside.table.Cell($first + ${down}, ${right + 1}).Range.Text = ${psText(inOneParagraph(text))}`
        : [],
    ),
  );
  return [
    `$beside = ${rowWith(words)}`,
    `$first = $beside.number${isAbove ? '' : ' + 1'}`,
    `$filled = @(${(rows[0] ?? []).map((text) => psValue(text.trim() !== '')).join(', ')})`,
    ...LIKENESS,
    ...KEEP_SHARED,
    '$model = $beside',
    ...(isAbove
      ? []
      : [
          `if ($null -ne $beside.below -and $beside.below.words.Count -ge [math]::Max($beside.words.Count, ${width})) {`,
          '  if ($beside.number -eq 1 -or (Likeness $beside.below) -gt (Likeness $beside)) { $model = $beside.below }',
          '}',
        ]),
    `if ($model.words.Count -lt ${width}) { throw "that row has only $($model.words.Count) cells" }`,
    BEGIN_CHANGE,
    ...atCursor([
      'if ($model.number -eq $first) {',
      '  $model.first.Select()',
      `  $selection.InsertRowsAbove(${rows.length})`,
      '} else {',
      '  $beside.first.Select()',
      `  $selection.InsertRowsBelow(${rows.length})`,
      '}',
    ]),
    ...cells,
    `KeepShared $beside.table $first ($first + ${rows.length - 1}) $beside.words.Count`,
    'Keep',
  ];
}

export function tableSteps({ rows, after, before, style, headerBold }: RequestFor<'table'>): string[] {
  const width = widthOfRows(rows);
  if (width === 0) throw new Error('give "rows": [["Header","Header"],["value","value"]]');
  if (rows.length * width > MAX_CELLS) throw new Error(`at most ${MAX_CELLS} cells in one table`);
  if (after || before) return rowSteps(rows, width, before || after || '', Boolean(before));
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
