// Takes a paragraph, a row of a table, a comment, or a picture or shape out of an open Word document. In a document's own file
// `documents/formats/word-remove.ts` does the same.
import { ROW_GOES_ON, type PartToRemove } from '../../documents/formats/word-remove.ts';
import { psText } from '../script/frame.ts';
import { BEGIN_CHANGE } from '../script/open-document.ts';
import { paragraphWith, rowWith } from './places-script.ts';

const WD = {
  entireRow: 2,
  /** Stories of text boxes, which go with their shape. */
  textFrame: 5,
  firstAroundPages: 6,
  lastAroundPages: 11,
} as const;

/** Those in a line of text, and those beside it. */
export const PICTURES = [
  'function PicturesIn($range, $isAround) {',
  '  $found = @(',
  '    foreach ($picture in $range.InlineShapes) {',
  '      @{ item = $picture; place = $picture.Range; name = $picture.AlternativeText; isAround = $isAround }',
  '    }',
  '    foreach ($shape in $range.ShapeRange) {',
  '      $name = if ($shape.AlternativeText) { $shape.AlternativeText } else { $shape.Name }',
  '      @{ item = $shape; place = $shape.Anchor; name = $name; isAround = $isAround }',
  '    }',
  '  )',
  '  $found | Sort-Object { $_.place.Start }',
  '}',
  'function Pictures {',
  '  PicturesIn $document.Content $false',
  '  $work = {',
  '    $type = $story.StoryType',
  `    $isAround = $type -ge ${WD.firstAroundPages} -and $type -le ${WD.lastAroundPages}`,
  `    if ($type -ne ${WD.textFrame}) { PicturesIn $story $isAround }`,
  '  }',
  '  try { EachOtherStory $work } catch { }',
  '}',
];

const named = (name: string) => `*[local-name() = "${name}"]`;
const RESTARTS = '@*[local-name() = "val"] = "restart"';

/** Whether a cell of that row goes on below it. Word tells that only in the document's XML. */
const GOES_ON = [
  'function GoesOn($row) {',
  '  $xml = [xml]$row.table.Range.WordOpenXML',
  `  $rows = $xml.SelectNodes('//${named('tr')}[count(ancestor::${named('tbl')}) = 1]')`,
  '  $own = $rows[$row.number - 1]',
  '  $next = $rows[$row.number]',
  '  if ($null -eq $next) { return $false }',
  `  $starts = $own.SelectNodes('.//${named('vMerge')}[${RESTARTS}]').Count`,
  `  $goesOn = $next.SelectNodes('.//${named('vMerge')}[not(${RESTARTS})]').Count`,
  '  $starts -gt 0 -and $goesOn -gt 0',
  '}',
];

export function removeSteps({ row, paragraph, comment, picture }: PartToRemove): string[] {
  if (paragraph)
    return [
      `$place = (${paragraphWith(paragraph)}).range`,
      '$length = $document.Content.End',
      BEGIN_CHANGE,
      '[void]$place.Delete()',
      'Keep',
      // Where changes are tracked it stands there until somebody accepts that.
      '$extra = @{ removed = $document.TrackRevisions -or $document.Content.End -lt $length }',
    ];
  if (comment)
    return [
      '$comments = @($document.Comments | ForEach-Object { @{ item = $_; words = @(Words $_.Range.Text) } })',
      `$found = PlaceWith $comments ${psText(comment)}`,
      BEGIN_CHANGE,
      '$found.item.Delete()',
      'Keep',
      '$extra = @{ removed = $document.Comments.Count -lt $comments.Count }',
    ];
  if (row)
    return [
      ...GOES_ON,
      `$row = ${rowWith(row)}`,
      '$isJoined = try { GoesOn $row } catch { $false }',
      `if ($isJoined) { throw ${psText(ROW_GOES_ON)} }`,
      '$count = $row.table.Range.Cells.Count',
      BEGIN_CHANGE,
      `$row.first.Delete(${WD.entireRow})`,
      'Keep',
      // With its last row a table goes too.
      '$left = try { $row.table.Range.Cells.Count } catch { 0 }',
      '$extra = @{ removed = $left -lt $count }',
    ];
  return [
    '$pictures = @(Pictures)',
    `if ($pictures.Count -lt ${picture}) { throw "there is no picture ${picture}: the document has $($pictures.Count)" }`,
    BEGIN_CHANGE,
    `$pictures[${picture - 1}].item.Delete()`,
    'Keep',
    '$extra = @{ removed = @(Pictures).Count -lt $pictures.Count }',
  ];
}
