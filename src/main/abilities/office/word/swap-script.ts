// Lets two cells of a table in an open Word document change places, each with its look.
import { BEGIN_CHANGE } from '../script/open-document.ts';
import { cellWith, ONE_CELL } from './places-script.ts';
import { partOf } from './text-script.ts';
import type { RequestFor } from './word-actions.ts';

/** Puts what one cell says before the text of the other. Its size and its borders belong to the place. */
const COPY_BETWEEN_CELLS = [
  'function CopyInto($cell, $from, $length) {',
  '  if ($length -eq 0) { return }',
  '  $end = $from.Range.End - 1',
  '  $start = $cell.Range.Start',
  `  ${partOf('$start', '$start')}.FormattedText = ${partOf('($end - $length)', '$end')}.FormattedText`,
  '}',
  'function DropLast($cell, $length) {',
  '  $end = $cell.Range.End - 1',
  `  if ($length -gt 0) { [void]${partOf('($end - $length)', '$end')}.Delete() }`,
  '}',
];

export function swapSteps({ cell, other }: RequestFor<'swap'>): string[] {
  return [
    ...ONE_CELL,
    ...COPY_BETWEEN_CELLS,
    `$one = ${cellWith(cell)}`,
    `$other = ${cellWith(other)}`,
    `if ($one.range.Start -eq $other.range.Start) { throw 'give two different cells' }`,
    '$texts = @($one.range.Text, $other.range.Text)',
    '$lengths = @($one, $other | ForEach-Object { $_.range.End - 1 - $_.range.Start })',
    // The end of a cell holds the look of its last paragraph.
    '$formats = @($one, $other | ForEach-Object { $_.range.Paragraphs.Last.Format.Duplicate })',
    '$grounds = @($one, $other | ForEach-Object { $_.cell.Shading.BackgroundPatternColor })',
    BEGIN_CHANGE,
    'CopyInto $one.cell $other.cell $lengths[1]',
    'CopyInto $other.cell $one.cell $lengths[0]',
    'DropLast $one.cell $lengths[0]',
    'DropLast $other.cell $lengths[1]',
    '$one.cell.Range.Paragraphs.Last.Format = $formats[1]',
    '$other.cell.Range.Paragraphs.Last.Format = $formats[0]',
    '$one.cell.Shading.BackgroundPatternColor = $grounds[1]',
    '$other.cell.Shading.BackgroundPatternColor = $grounds[0]',
    'Keep',
    '$extra = @{ swapped = $one.cell.Range.Text -eq $texts[1] -and $other.cell.Range.Text -eq $texts[0] }',
  ];
}
