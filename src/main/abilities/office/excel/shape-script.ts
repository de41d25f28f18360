// Lets rows, columns and sheets come and go in Excel, before cells are written. What comes looks like its neighbours, and ranges
// that end right before it, or begin with the first row of its list, take it in, so that a total counts it: the rules of a
// workbook's own file (`moved-lines.ts`).
import type { SheetToAdd } from '../../documents/workbook/moving/copy-sheet.ts';
import type { SheetShape } from '../../documents/workbook/edit.ts';
import type { LineChange } from '../../documents/workbook/moving/moved-references.ts';
import { columnLetters } from '../../documents/workbook/references.ts';
import { psText } from '../script/frame.ts';

/** Excel's numbers for the way in which cells make room, and for the look of the next line instead of the last. */
const INSERT = { down: -4121, right: -4161, likeNext: 1 };
const MISSING = '[System.Type]::Missing';

export const SHAPE = [
  'function TakeIn($border, $line) {',
  '  $property = FormulaProperty',
  '  foreach ($each in (FormulasWith $border)) {',
  '    $cell = $sheet.Cells.Item($each.row, $each.column)',
  "    $cell.$property = [regex]::Replace($each.formula, $border, ([string]::Concat('${1}', $line)), 'IgnoreCase')",
  '    Release $cell',
  '  }',
  '}',
  // New rows look like the one above them, or right below a heading like the next.
  'function PutInRows($first, $last) {',
  '  $list = ListAbove $sheet.Range("A${first}:A$last")',
  '  $isFirst = $list.heading -ne 0 -and $list.heading -eq $list.height',
  '  if (-not $isFirst) {',
  '    [void]$sheet.Range("A${first}:A$last").EntireRow.Insert()',
  '    if ($list.heading -ne 0) { KeepShared $first $last $list }',
  `  } else { [void]$sheet.Range("A\${first}:A$last").EntireRow.Insert(${INSERT.down}, ${INSERT.likeNext}) }`,
  '  if ($first -gt 1) { TakeIn (RowEnding ($first - 1)) $last }',
  '  if ($isFirst) { TakeIn (RowBeginning ($last + 1)) $first }',
  '}',
  // How many cells of a column hold numbers, or else texts.
  'function Alike($column, $isOfNumbers) {',
  '  $count = 0',
  '  $used = $sheet.UsedRange',
  '  $cells = $sheet.Range($sheet.Cells.Item($used.Row, $column), $sheet.Cells.Item($used.Row + $used.Rows.Count - 1, $column))',
  '  foreach ($value in (Block $cells.Value2)) { if ($null -ne $value -and ($value -is [double]) -eq $isOfNumbers) { $count++ } }',
  '  $count',
  '}',
  'function PutInColumns($first, $before, $from, $last, $isOfNumbers) {',
  '  $columns = $sheet.Range("${from}1:${last}1").EntireColumn',
  '  if ($first -eq 1 -or (Alike $first $isOfNumbers) -gt (Alike ($first - 1) $isOfNumbers)) {',
  `    [void]$columns.Insert(${INSERT.right}, ${INSERT.likeNext})`,
  '  } else { [void]$columns.Insert() }',
  '  if ($before) { TakeIn (ColumnEnding $before) $last }',
  '}',
  // The person's view stays where it is.
  'function AddSheet($name, $like) {',
  '  foreach ($each in $document.Worksheets) { if ($each.Name -eq $name) { throw "there is a sheet called ""$name"" already" } }',
  '  $active = $document.ActiveSheet',
  '  if ($null -ne $like) {',
  `    [void]$like.Copy(${MISSING}, $like)`,
  '    $before = $null',
  '    foreach ($each in $document.Worksheets) {',
  '      if ($before -eq $like.Name) { $added = $each }',
  '      $before = $each.Name',
  '    }',
  `  } else { $added = $document.Worksheets.Add(${MISSING}, $document.Sheets.Item($document.Sheets.Count)) }`,
  '  $added.Name = $name',
  '  [void]$active.Activate()',
  '  $added',
  '}',
  // Excel would ask about it.
  'function DropSheet($added) {',
  '  $alerts = $app.DisplayAlerts',
  '  $app.DisplayAlerts = $false',
  '  try { [void]$added.Delete() } finally { $app.DisplayAlerts = $alerts }',
  '}',
];

const addressOf = ({ axis, first, count }: LineChange) =>
  axis === 'row'
    ? { from: `A${first}`, to: `A${first + count - 1}`, lines: 'EntireRow' }
    : { from: `${columnLetters(first)}1`, to: `${columnLetters(first + count - 1)}1`, lines: 'EntireColumn' };

function takeOut(change: LineChange): string {
  const { from, to, lines } = addressOf(change);
  return `[void]$sheet.Range('${from}:${to}').${lines}.Delete()`;
}

/** What the values tell that are written into new lines. */
interface WhatIsWritten {
  isOfNumbers(column: number): boolean;
}

function putIn({ axis, first, count }: LineChange, { isOfNumbers }: WhatIsWritten): string {
  const last = first + count - 1;
  if (axis === 'row') return `PutInRows ${first} ${last}`;
  const before = first > 1 ? columnLetters(first - 1) : '';
  return `PutInColumns ${first} '${before}' '${columnLetters(first)}' '${columnLetters(last)}' $${isOfNumbers(first)}`;
}

function addSheet({ name, like }: SheetToAdd): string {
  return `$sheet = AddSheet ${psText(name)} ${like ? '$sheet' : '$null'}`;
}

/**
 * The steps, and how they are undone where the person has the workbook open. `$done` counts those that are through. What was
 * taken out cannot be put back: then `$isGone` says so.
 */
export function shapeSteps(
  { lines = [], newSheet }: SheetShape,
  written: WhatIsWritten,
): { steps: string[]; undo: string[] } {
  const all = [
    ...(newSheet ? [{ step: addSheet(newSheet), undo: 'DropSheet $sheet' }] : []),
    ...lines.map((change) =>
      change.isRemoval
        ? { step: takeOut(change), undo: '$isGone = $true' }
        : { step: putIn(change, written), undo: takeOut(change) },
    ),
  ];
  return {
    steps: ['$done = 0', ...all.flatMap(({ step }) => [step, '$done++'])],
    undo: all.map(({ undo }, index) => `if ($done -gt ${index}) { ${undo} }`).toReversed(),
  };
}
