// Finds the paragraph of an open Word document, or the row of one of its tables, that is named by its words. In a
// document's own file `documents/formats/word-places.ts` does the same.
import type { TableCell } from '../../documents/formats/word-places.ts';
import { psText } from '../script/frame.ts';

export const PLACES = [
  'function Words($text) {',
  String.raw`  ($text -replace '[^\p{L}\p{M}\p{N}]+', ' ').Trim().ToLowerInvariant()`,
  '}',
  // Each also under the number that Word writes before it.
  'function ParagraphPlaces {',
  '  foreach ($paragraph in $document.Paragraphs) {',
  '    $range = $paragraph.Range',
  '    $text = $range.Text',
  '    @{ range = $range; words = @((Words $text), (Words "$($range.ListFormat.ListString) $text")) }',
  '    Release $paragraph',
  '  }',
  '}',
  'function RowPlaces {',
  '  foreach ($table in $document.Tables) {',
  '    $rows = [System.Collections.ArrayList]::new()',
  '    $row = $null',
  // Cell by cell, since Word gives no rows of a table whose cells are joined.
  '    foreach ($cell in $table.Range.Cells) {',
  '      if ($null -eq $row -or $row.number -ne $cell.RowIndex) {',
  '        $row = @{ table = $table; number = $cell.RowIndex; first = $cell; words = @() }',
  '        [void]$rows.Add($row)',
  '      }',
  '      $row.words += Words $cell.Range.Text',
  '    }',
  '    for ($at = 1; $at -lt $rows.Count; $at++) { $rows[$at - 1].below = $rows[$at] }',
  '    $rows',
  '  }',
  '}',
  // The place that says just these words, or else the one that has them among others.
  'function PlaceWith($places, $text) {',
  '  $words = Words $text',
  '  $found = @($places | Where-Object { $_.words -contains $words })',
  '  if ($found.Count -eq 0) {',
  `    $found = @($places | Where-Object { " $($_.words -join ' ') ".Contains(" $words ") })`,
  '  }',
  `  if ($words -eq '' -or $found.Count -eq 0) { throw ('"{0}" is nowhere in that document''s own text' -f $text) }`,
  `  if ($found.Count -gt 1) { throw ('"{0}" stands there more than once: give more of the line that you mean' -f $text) }`,
  '  $found[0]',
  '}',
];

/** One cell, by the column that it stands in. */
export const ONE_CELL = [
  'function OneCell($number, $row, $column) {',
  '  if ($number -gt $document.Tables.Count) { throw "there is no table $number" }',
  '  $table = $document.Tables.Item($number)',
  '  $cells = @($table.Range.Cells | ForEach-Object { $_ })',
  '  try { $columns = @(GridColumns $table) } catch { $columns = @() }',
  '  for ($at = 0; $at -lt $cells.Count; $at++) {',
  '    $own = $cells[$at].ColumnIndex',
  '    if ($columns.Count -eq $cells.Count) { $own = $columns[$at] }',
  '    if ($cells[$at].RowIndex -eq $row -and $own -eq $column) {',
  '      return @{ range = $cells[$at].Range; cell = $cells[$at] }',
  '    }',
  '  }',
  '  throw "table $number has no such cell"',
  '}',
];

export const cellWith = ({ table, row, column }: TableCell) => `OneCell ${table} ${row} ${column}`;
export const paragraphWith = (text: string) => `PlaceWith (ParagraphPlaces) ${psText(text)}`;
export const rowWith = (text: string) => `PlaceWith (RowPlaces) ${psText(text)}`;
