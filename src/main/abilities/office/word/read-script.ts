// Reads an open Word document, which every request ends with.
import type { WordRequest } from './word-actions.ts';

/** How much of a document one answer holds. */
const READ = { paragraphs: 400, afterChange: 25, tables: 5 };
const MAIN_TEXT = 1;

const WORD_XML = 'http://schemas.openxmlformats.org/wordprocessingml/2006/main';
/** In a table's XML, but not in that of a table inside one of its cells. */
const OF_TABLE = '[count(ancestor::w:tbl) = 1]';

/** Cell by cell, since Word gives no rows of a table whose cells are joined. */
export const READ_TABLE = [
  // Word counts a row's cells, and a joined one fills several columns. Only the document's XML tells which.
  'function GridColumns($table) {',
  '  $xml = [xml]$table.Range.WordOpenXML',
  '  $names = [System.Xml.XmlNamespaceManager]::new($xml.NameTable)',
  `  $names.AddNamespace('w', '${WORD_XML}')`,
  // Zero where there is none.
  '  function Number($node, $path) { [int]$node.SelectSingleNode($path, $names).Value }',
  `  foreach ($row in $xml.SelectNodes('//w:tr${OF_TABLE}', $names)) {`,
  `    $column = 1 + (Number $row 'w:trPr/w:gridBefore/@w:val')`,
  `    foreach ($cell in $row.SelectNodes('.//w:tc${OF_TABLE}', $names)) {`,
  // One that only carries on the cell above is none of its own.
  `      if ($null -eq $cell.SelectSingleNode('w:tcPr/w:vMerge[not(@w:val = "restart")]', $names)) { $column }`,
  `      $column += [System.Math]::Max(1, (Number $cell 'w:tcPr/w:gridSpan/@w:val'))`,
  '    }',
  '  }',
  '}',
  'function ReadTable($table) {',
  '  $cells = [System.Collections.ArrayList]::new()',
  '  foreach ($cell in $table.Range.Cells) {',
  '    [void]$cells.Add(@{ row = $cell.RowIndex; column = $cell.ColumnIndex; text = $cell.Range.Text })',
  '    Release $cell',
  '  }',
  '  $ends = $cells | Group-Object { $_.row } | ForEach-Object { $_.Group[-1].column } | Sort-Object -Unique',
  '  if (@($ends).Count -gt 1) {',
  '    try { $columns = @(GridColumns $table) } catch { $columns = @() }',
  '    if ($columns.Count -eq $cells.Count) {',
  '      for ($number = 0; $number -lt $cells.Count; $number++) { $cells[$number].column = $columns[$number] }',
  '    }',
  '  }',
  '  $rows = [System.Collections.ArrayList]::new()',
  '  foreach ($cell in $cells) {',
  '    while ($rows.Count -lt $cell.row) { [void]$rows.Add([System.Collections.ArrayList]::new()) }',
  '    $row = $rows[$cell.row - 1]',
  `    while ($row.Count -lt $cell.column - 1) { [void]$row.Add('') }`,
  '    [void]$row.Add($cell.text)',
  '  }',
  '  [void]$tables.Add($rows)',
  '}',
];

function readTables(request: WordRequest): string[] {
  if (request.action === 'table')
    return [
      `ReadTable ${request.after || request.before ? '$beside.table' : '$document.Tables.Item($document.Tables.Count)'}`,
    ];
  if (request.action !== 'read') return [];
  return [
    'foreach ($each in $document.Tables) {',
    `  if ($tables.Count -ge ${READ.tables}) { break }`,
    '  ReadTable $each',
    '}',
  ];
}

/** Word keeps headers, footers, notes and text boxes as texts of their own. */
export const OTHER_STORIES = [
  'function EachOtherStory($work) {',
  '  foreach ($story in $document.StoryRanges) {',
  `    if ($story.StoryType -eq ${MAIN_TEXT}) { continue }`,
  '    while ($null -ne $story) {',
  '      & $work',
  '      $story = $story.NextStoryRange',
  '    }',
  '  }',
  '}',
];

const READ_PICTURES = [
  'try {',
  '  foreach ($each in Pictures) {',
  '    $words = $each.place.Paragraphs.Item(1).Range.Text',
  '    [void]$pictures.Add(@{ name = $each.name; words = $words; isAround = $each.isAround })',
  '  }',
  '} catch { }',
];

export function wordReadBack(request: WordRequest): string[] {
  const { action } = request;
  const from = action === 'read' ? Math.max(1, Math.round(request.from ?? 1)) : 1;
  return [
    // Counting the pages updates fields, which Word takes for a change.
    '$isSaved = $document.Saved',
    '$count = $document.Paragraphs.Count',
    '$part = $document.Content',
    ...(from > 1
      ? [
          `if ($count -lt ${from}) { throw "it has only $count paragraphs" }`,
          `$part.Start = $document.Paragraphs.Item(${from}).Range.Start`,
        ]
      : []),
    '$paragraphs = [System.Collections.ArrayList]::new()',
    'foreach ($paragraph in $part.Paragraphs) {',
    `  if ($paragraphs.Count -ge ${action === 'read' ? READ.paragraphs : READ.afterChange}) { break }`,
    '  $range = $paragraph.Range',
    '  [void]$paragraphs.Add(@{',
    '    text = $range.Text',
    '    style = $paragraph.Style.NameLocal',
    '    number = $range.ListFormat.ListString',
    '  })',
    '  Release $range',
    '  Release $paragraph',
    '}',
    '$tables = [System.Collections.ArrayList]::new()',
    ...readTables(request),
    '$elsewhere = [System.Collections.ArrayList]::new()',
    '$pictures = [System.Collections.ArrayList]::new()',
    ...(action === 'read'
      ? ['try { EachOtherStory { [void]$elsewhere.Add($story.Text) } } catch { }', ...READ_PICTURES]
      : []),
    '$answer = @{',
    '  ok = $true',
    `  action = '${action}'`,
    `  from = ${from}`,
    '  paragraphs = $paragraphs',
    '  paragraphCount = $count',
    '  elsewhere = $elsewhere',
    '  pictures = $pictures',
    '  tables = $tables',
    '  tableCount = $document.Tables.Count',
    "  pages = Call $document 'ComputeStatistics' @(2)",
    '  saved = $isSaved',
    '  wasOpen = $wasOpen',
    '  hadEdits = $hadEdits',
    '  tracked = $document.TrackRevisions',
    '  extra = $extra',
    '}',
    'if ($isSaved) { $document.Saved = $true }',
    'Save $answer',
  ];
}
