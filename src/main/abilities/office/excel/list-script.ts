// Lets what is written into a sheet go on the list above it: new rows get its look, and texts stay texts where its column
// has them. The rules are those for a workbook's own file (`cell-change.ts`).
import { COUNTS, NAMES } from '../../documents/workbook/column-headings.ts';
import { SUM_SO_FAR } from '../../documents/workbook/longer-lists.ts';
import { psText } from '../script/frame.ts';

const ROWS_LOOKED_AT = 500;
const MOST_CELLS = 20_000;

export const LIST = [
  // What stands above a range. Its heading is the first row that names more than one column.
  'function ListAbove($range) {',
  '  $used = $sheet.UsedRange',
  '  $list = @{ heading = 0; height = 0 }',
  `  $list.top = [System.Math]::Max($used.Row, $range.Row - ${ROWS_LOOKED_AT})`,
  '  if ($range.Row -le $list.top) { return $list }',
  '  $list.left = [System.Math]::Min($used.Column, $range.Column)',
  '  $list.right = [System.Math]::Max($used.Column + $used.Columns.Count, $range.Column + $range.Columns.Count) - 1',
  '  $above = $sheet.Range($sheet.Cells.Item($list.top, $list.left), $sheet.Cells.Item($range.Row - 1, $list.right))',
  '  $list.cells = Block $above.Value2',
  '  $list.height = $list.cells.GetLength(0)',
  '  for ($row = $list.height; $row -ge 1; $row--) {',
  '    $filled = 0',
  '    for ($column = 1; $column -le $list.cells.GetLength(1); $column++) {',
  '      if ($null -ne $list.cells[$row, $column]) { $filled++ }',
  '    }',
  '    if ($filled -eq 0) { break }',
  '    if ($filled -gt 1 -or $list.heading -eq 0) { $list.heading = $row }',
  '  }',
  '  $list',
  '}',
  // Gives new rows the look of the one above them. They are to be empty, and without a look of their own.
  'function GoOn($range, $height, $list) {',
  '  if ($list.heading -eq 0 -or $list.heading -eq $list.height) { return $false }',
  '  $first = $sheet.Cells.Item($range.Row, $list.left)',
  '  $rows = $sheet.Range($first, $sheet.Cells.Item($range.Row + $height - 1, $list.right))',
  `  if ($rows.NumberFormat -isnot [string] -or $rows.NumberFormat -ne 'General') { return $false }`,
  '  foreach ($value in (Block $rows.Value2)) { if ($null -ne $value) { return $false } }',
  '  $above = $sheet.Range($sheet.Cells.Item($range.Row - 1, $list.left), $sheet.Cells.Item($range.Row - 1, $list.right))',
  // Copied to a place, and not to the clipboard.
  '  [void]$above.Copy($rows)',
  '  $rows.Value2 = $null',
  '  $true',
  '}',
  // What a column does with a text that looks like a number: "all" and "exact" keep it, the latter only where a number
  // would lose a part, such as a last zero. `look` is how the column shows its numbers.
  'function ColumnSays($list, $column) {',
  `  $says = @{ keeps = ''; look = 'General' }`,
  '  if ($list.heading -eq 0) { return $says }',
  '  $hasNumbers = $false',
  '  $hasTexts = $false',
  '  for ($row = $list.heading + 1; $row -le $list.height; $row++) {',
  '    $value = $list.cells[$row, $column]',
  '    if ($value -is [double]) {',
  '      $hasNumbers = $true',
  '      $cell = $sheet.Cells.Item($list.top + $row - 1, $list.left + $column - 1)',
  `      if ($says.look -eq 'General') { $says.look = [string]$cell.NumberFormat }`,
  String.raw`    } elseif ($value -is [string] -and $value -match '^\s*(?:\d+(?:[.,]\d+)*|\d\d?:\d\d)\s*$') { $hasTexts = $true }`,
  '  }',
  String.raw`  $heading = ([string]$list.cells[$list.heading, $column] -replace '\([^)]*\)', ' ').Trim()`,
  `  $isNamed = $heading -match ${psText(NAMES.source)} -and $heading -notmatch ${psText(COUNTS.source)}`,
  `  if ($hasNumbers) { if ($isNamed) { $says.keeps = 'exact' } } elseif ($isNamed -or $hasTexts) { $says.keeps = 'all' }`,
  '  $says',
  '}',
  // Of joined cells Excel keeps the first alone, and says nothing of the others.
  'function RefuseCovered($range, $rows, $height, $width) {',
  '  if ($range.MergeCells -eq $false) { return }',
  '  for ($row = 0; $row -lt $height; $row++) {',
  '    for ($column = 0; $column -lt $width; $column++) {',
  '      if ($null -eq $rows[$row][$column]) { continue }',
  '      $cell = $range.Cells.Item($row + 1, $column + 1)',
  '      if (-not $cell.MergeCells) { continue }',
  '      $area = $cell.MergeArea',
  '      $first = $area.Cells.Item(1, 1).Address($false, $false)',
  '      $place = $cell.Address($false, $false)',
  '      if ($place -ne $first) {',
  '        throw "$place lies in the merged cells $($area.Address($false, $false)), which show $first alone - change $first, or a cell outside them"',
  '      }',
  '    }',
  '  }',
  '}',
];

/** Finds the formulas of the sheet with a range that ends with some row or column, such as a total of the rows before it. */
export const ENDING = [
  String.raw`function RowEnding($row) { '(?<![!\w.$])(\$?[A-Z]{1,3}\$?(\d+):\$?[A-Z]{1,3}\$?)' + $row + '(?!\d)' }`,
  String.raw`function ColumnEnding($letters) { '(?<![!\w.$])(\$?([A-Z]{1,3})\$?\d+:\$?)' + $letters + '(?=\$?\d)' }`,
  // A range of one line alone, which is `$line`, is no list.
  'function EndingIn($line, $ending) {',
  '  $used = $sheet.UsedRange',
  `  if ($used.Count -gt ${MOST_CELLS}) { return }`,
  '  $property = FormulaProperty',
  '  $written = Block ($used.$property)',
  '  for ($row = 1; $row -le $written.GetLength(0); $row++) {',
  '    for ($column = 1; $column -le $written.GetLength(1); $column++) {',
  '      $formula = [string]$written[$row, $column]',
  `      if ($formula -notlike '=*' -or $formula -notmatch $ending -or $Matches[2] -eq $line) { continue }`,
  '      @{ row = $used.Row + $row - 1; column = $used.Column + $column - 1; formula = $formula }',
  '    }',
  '  }',
  '}',
  // For new rows at the end of a list.
  'function Stopping($first) {',
  '  $found = [System.Collections.ArrayList]::new()',
  '  foreach ($each in (EndingIn ($first - 1) (RowEnding ($first - 1)))) {',
  `    if ($each.row -eq $first - 1 -and $each.formula -match ${psText(SUM_SO_FAR.source)}) { continue }`,
  `    $place = $sheet.Cells.Item($each.row, $each.column).Address($false, $false)`,
  '    [void]$found.Add("$place $($each.formula)")',
  '  }',
  '  , $found',
  '}',
];
