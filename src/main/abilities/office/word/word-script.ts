// Builds the script that carries out one request in Word. Each ends by reading the document back.
import { isRtl } from '../../../../shared/language/direction.ts';
import { changesBetween, type TextChange } from '../../documents/formats/word-changes.ts';
import type { CellsToSwap } from '../../documents/formats/word-cells.ts';
import type { TableCell } from '../../documents/formats/word-places.ts';
import type { PartToRemove } from '../../documents/formats/word-remove.ts';
import type { SuggestionsToSettle } from '../../documents/formats/word-suggestions.ts';
import { excelColor, fieldLines, indented, MAX_CELLS, psText, psValue, saveFormat } from '../script/frame.ts';
import {
  BEGIN_CHANGE,
  documentScript,
  namingProtection,
  NO_MACROS,
  type OfficeProgram,
  SAVED_FILE,
} from '../script/open-document.ts';
import { ONE_CELL, cellWith, paragraphWith, PLACES, rowWith } from './places-script.ts';
import { HINTS } from './hints-script.ts';
import { PICTURES, removeSteps } from './remove-script.ts';
import { settleSteps } from './suggestions-script.ts';

export interface WordParagraph {
  text: string;
  style?: string;
  /** Words of the paragraph whose look it takes. */
  like?: string;
  bold?: boolean;
}

export interface TextFormat {
  bold?: boolean;
  italic?: boolean;
  /** In points. */
  size?: number;
  font?: string;
  color?: string;
  highlight?: boolean;
}

/** Forgotten words must not change the look of everything, so that has to be asked for. */
export interface PlaceToFormat {
  find: string;
  all?: boolean;
}

export type WordRequest =
  | { action: 'read'; path: string; /** The number of the first paragraph. */ from?: number }
  | {
      action: 'append' | 'create';
      path: string;
      paragraphs: WordParagraph[];
      /** Words of the paragraph that they come after. Without them they stand at the end. */
      after?: string;
    }
  | {
      action: 'replace';
      path: string;
      find: string;
      replace: string;
      matchCase: boolean;
      /** The only place to change. */
      cell?: TableCell;
    }
  | {
      action: 'table';
      path: string;
      rows: string[][];
      /** Words of the row of a table that they are added below. Without them they become a table. */
      after?: string;
      style?: string;
      headerBold: boolean;
    }
  | ({ action: 'swap'; path: string } & CellsToSwap)
  | ({ action: 'remove'; path: string } & PartToRemove)
  | ({ action: 'accept' | 'reject'; path: string } & SuggestionsToSettle)
  | ({ action: 'format'; path: string } & PlaceToFormat & TextFormat)
  | { action: 'save'; path: string; as: string };

type RequestFor<Action> = Extract<WordRequest, { action: Action }>;

/** By number, since the names differ with Word's language. */
const WORD_STYLES: ReadonlyMap<string, number> = new Map([
  ['normal', -1],
  ['heading 1', -2],
  ['heading 2', -3],
  ['heading 3', -4],
  ['title', -63],
  ['subtitle', -75],
  ['list bullet', -49],
  ['list number', -50],
  ['quote', -181],
  ['table grid', -155],
]);
const NORMAL = -1;
const TABLE_GRID = -155;

const WD = {
  documentDefault: 16,
  pdf: 17,
  replaceAll: 2,
  findStop: 0,
  collapseEnd: 0,
  mainText: 1,
  /** The weakest protection of a document, which allows all changes that are tracked. */
  onlyTracked: 0,
  highlightYellow: 7,
  /** Of a paragraph and of a table. */
  rightToLeft: 0,
  leftToRight: 1,
} as const;

/** How much of a document one answer holds. */
const READ = { paragraphs: 400, afterChange: 25, tables: 5 };
/** Word's search goes round in circles in some tables. */
const MAX_HITS = 5000;
export const MAX_FORMATTED = 500;
const FIND_CHARS = 255;
const SIZE = { least: 4, most: 200 };

const WORD: OfficeProgram = {
  progId: 'Word.Application',
  process: 'WINWORD',
  list: 'Documents',
  hide: ['$app.Visible = $false', '$app.DisplayAlerts = 0', NO_MACROS],
  show: ['$app.DisplayAlerts = -1', '$app.Visible = $true'],
  // Without a question about its format, and without a place among the recent files.
  openArguments: `$false, $readOnly, $false, $noPassword, '', $false, $noWritePassword`,
};

function wordStyle(style: string): number {
  const known = WORD_STYLES.get(style.trim().toLowerCase());
  if (known === undefined)
    throw new Error(`"${style}" is not a style this knows: ${[...WORD_STYLES.keys()].join(', ')}`);
  return known;
}

/**
 * What tracked changes have deleted counts as text as long as the window shows it: it would be read as it stands, and
 * replaced once more by every try.
 */
const HIDE_DELETED = [
  'if ($document.TrackRevisions -or $document.Revisions.Count -gt 0) {',
  '  $markup = $document.ActiveWindow.View.RevisionsFilter',
  '  $shown = $markup.Markup',
  '  $markup.Markup = 0',
  '}',
];

const SHOW_DELETED = 'if ($null -ne $shown) { try { $markup.Markup = $shown } catch { } }';

const WORD_XML = 'http://schemas.openxmlformats.org/wordprocessingml/2006/main';
/** In a table's XML, but not in that of a table inside one of its cells. */
const OF_TABLE = '[count(ancestor::w:tbl) = 1]';

/** Cell by cell, since Word gives no rows of a table whose cells are joined. */
const READ_TABLE = [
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
    return [`ReadTable ${request.after ? '$above.table' : '$document.Tables.Item($document.Tables.Count)'}`];
  if (request.action !== 'read') return [];
  return [
    'foreach ($each in $document.Tables) {',
    `  if ($tables.Count -ge ${READ.tables}) { break }`,
    '  ReadTable $each',
    '}',
  ];
}

/** Word keeps headers, footers, notes and text boxes as texts of their own. */
const OTHER_STORIES = [
  'function EachOtherStory($work) {',
  '  foreach ($story in $document.StoryRanges) {',
  `    if ($story.StoryType -eq ${WD.mainText}) { continue }`,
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

function wordReadBack(request: WordRequest): string[] {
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
    '  pages = $document.ComputeStatistics(2)',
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

/** With Word's manual line break, so that a text stays one paragraph. */
const inOneParagraph = (text: string) => text.replace(/\r?\n/g, '\v');

/** Letters of Arabic and Hebrew have a look of their own beside that of all others. */
const bothScripts = (font: string, property: string, value: string) => [
  `${font}.${property} = ${value}`,
  `${font}.${property}Bi = ${value}`,
];

/** Of a text that is partly bold. */
const MIXED = 9_999_999;

/**
 * Word copies the look of one letter for a whole paragraph. So each part behind a tab takes that of the same part of the
 * other, as long as no reference in it is longer than it looks.
 */
const LIKE_PARTS = [
  'function PartsOf($range) {',
  '  $text = $range.Text.TrimEnd("`r", "`a")',
  '  $start = $range.Start',
  '  if ($text.Length -ne $range.End - 1 - $start) { return }',
  '  foreach ($part in $text.Split("`t")) {',
  '    @{ start = $start; end = $start + $part.Length }',
  '    $start += $part.Length + 1',
  '  }',
  '}',
  'function LikeParts($other, $range) {',
  '  $models = @(PartsOf $other)',
  '  $parts = @(PartsOf $range)',
  '  if ($models.Count -lt 2) { return }',
  '  for ($number = 1; $number -lt $parts.Count; $number++) {',
  '    $model = $models[[System.Math]::Min($number, $models.Count - 1)]',
  '    if ($model.start -eq $model.end) { continue }',
  '    $document.Range($model.start, $model.end).Select()',
  '    $selection.CopyFormat()',
  '    $document.Range($parts[$number].start, $parts[$number].end).Select()',
  '    $selection.PasteFormat()',
  '  }',
  '}',
];

/** Without a style, the text goes on as when a person presses Enter: a list goes on, and a heading is followed by text. */
const APPEND = [
  ...LIKE_PARTS,
  // Where new paragraphs begin. Without it, that is the end.
  '$at = $null',
  '$new = [System.Collections.ArrayList]::new()',
  'function Append($text, $style, $like, $bold, $direction) {',
  '  $end = $document.Content',
  `  if ($end.Text.Trim() -ne '') {`,
  '    $above = $document.Paragraphs.Last',
  '    if ($null -ne $at) { $above = $document.Range($at, $at).Paragraphs.Item(1) }',
  '    if ($null -eq $style -and $null -eq $like) {',
  '      $next = $above.Style.NextParagraphStyle.NameLocal',
  '      if ($next -ne $above.Style.NameLocal) { $style = $next }',
  '      elseif ($text.Contains("`t") -and $above.Range.Text.Contains("`t")) { $like = @{ range = $above.Range } }',
  `      if ($null -eq $like -and $null -eq $bold -and $above.Range.Font.Bold -eq ${MIXED}) { $bold = 0 }`,
  '    }',
  '    Release $above',
  '    if ($null -eq $at) {',
  `      $end.Collapse(${WD.collapseEnd})`,
  '      $end.InsertParagraphAfter()',
  '      $end = $document.Content',
  '    } else {',
  '      $end = $document.Range($at, $at)',
  // The range then goes on to where the new paragraph begins.
  '      $end.InsertParagraphAfter()',
  '    }',
  '  }',
  `  $end.Collapse(${WD.collapseEnd})`,
  '  $end.InsertAfter($text)',
  '  $paragraph = $end.Paragraphs.Last',
  // A new paragraph begins as a copy of the one before it, and a style takes that look away.
  '  if ($null -ne $style) { $paragraph.Style = $style }',
  '  if ($null -ne $like) {',
  '    $like.range.Select()',
  '    $selection.CopyFormat()',
  '    $paragraph.Range.Select()',
  '    $selection.PasteFormat()',
  // The new one may have been split off from it.
  '    LikeParts ($like.range.Paragraphs.Item(1).Range) ($paragraph.Range)',
  '  }',
  '  $paragraph.Format.ReadingOrder = $direction',
  '  if ($null -ne $bold) {',
  ...indented(indented(bothScripts('$paragraph.Range.Font', 'Bold', '$bold'))),
  '  }',
  '  [void]$new.Add($paragraph.Range)',
  '  Release $paragraph',
  '}',
];

/** What Word only does where the cursor is. The person's own goes back to its place. */
const atCursor = (steps: readonly string[]) => [
  '$selection = $document.ActiveWindow.Selection',
  '$cursor = $selection.Range',
  ...steps,
  '$cursor.Select()',
];

const directionOf = (text: string) => (isRtl(text) ? WD.rightToLeft : WD.leftToRight);

function appendParagraphs(given: readonly WordParagraph[], after?: string): string[] {
  const paragraphs = given.filter(({ text }) => text);
  if (paragraphs.length === 0) throw new Error('give "paragraphs": [{ "text": "…", "style"?: "Heading 1" }]');
  // They are found before anything is added that may say the same.
  const places = paragraphs.flatMap(({ like }, index) =>
    like ? [`$like${index} = ${paragraphWith(like)}`] : [],
  );
  const added = paragraphs.map(({ text, style, like, bold }, index) => {
    const look = style && !like ? String(wordStyle(style)) : '$null';
    const model = like ? `$like${index}` : '$null';
    const weight = bold === undefined ? '$null' : `(${Number(bold)})`;
    return `Append ${psText(inOneParagraph(text))} (${look}) ${model} ${weight} (${directionOf(text)})`;
  });
  // Each begins at the same place, so the last one comes first.
  const steps = after ? added.toReversed() : added;
  return [
    // Before the mark that ends it, which may end a cell as well.
    ...(after ? [`$at = (${paragraphWith(after)}).range.End - 1`] : []),
    ...places,
    BEGIN_CHANGE,
    ...(places.length > 0 || paragraphs.some(({ text }) => text.includes('\t')) ? atCursor(steps) : steps),
  ];
}

/** What was added is read back by itself, since it may lie beyond the paragraphs that are read from the top. */
function appendSteps({ action, path, paragraphs, after }: RequestFor<'append' | 'create'>): string[] {
  return [
    ...appendParagraphs(paragraphs, after),
    ...(action === 'create'
      ? [
          `[void](Call $document 'SaveAs2' @(${psText(path)}, ${WD.documentDefault}))`,
          '$mayHaveChanged = $true',
        ]
      : ['Keep']),
    '$added = [System.Collections.ArrayList]::new()',
    'foreach ($each in $new) { [void]$added.Add($each.Text) }',
    '$extra = @{ added = $added }',
  ];
}

/** A text as Word's search takes it, which gives "^" a meaning of its own. Behind a blank line a paragraph begins. */
function searched(text: string, tooLong: string): string {
  const marked = text.replaceAll('^', '^^').replace(/(?:\r?\n){2,}/g, '^p');
  const written = inOneParagraph(marked).replaceAll('\v', '^l');
  if (written.length > FIND_CHARS) throw new Error(tooLong);
  return psText(written);
}

/** Finds as Word does, which takes a curly apostrophe for a plain one, and a space for one that does not break. */
const SEARCH = [
  'function EachStory($work) {',
  '  if ($null -ne $only) {',
  '    $story = $document.Range($only.range.Start, $only.range.End)',
  '    & $work',
  '    return',
  '  }',
  '  $story = $document.Content',
  '  & $work',
  '  $isSaved = $document.Saved',
  '  try {',
  // Word leaves out headers that nobody has asked for yet, and may take the question for a change.
  '    foreach ($header in $document.Sections.First.Headers) { [void]$header.Range.StoryType }',
  '    $document.Saved = $isSaved',
  '    EachOtherStory $work',
  // The main text is done by now.
  '  } catch { $script:missed = $_.Exception.Message }',
  '}',
  'function EachHit($text, $matchCase, $change) {',
  '  $script:hits = 0',
  '  EachStory {',
  '    $hit = $story',
  '    $find = $hit.Find',
  '    [void]$find.ClearFormatting()',
  '    $find.Text = $text',
  '    $find.MatchCase = $matchCase',
  '    $find.MatchWildcards = $false',
  '    $find.Forward = $true',
  `    $find.Wrap = ${WD.findStop}`,
  // Each hit becomes the range itself.
  `    while ($script:hits -lt ${MAX_HITS} -and $find.Execute()) {`,
  // A search goes on behind its range.
  '      if ($null -ne $only -and $hit.Start -ge $only.range.End) { break }',
  '      $script:hits++',
  '      if ($null -ne $change) { & $change }',
  `      [void]$hit.Collapse(${WD.collapseEnd})`,
  '    }',
  '  }',
  '  $script:hits',
  '}',
];

/**
 * Word gives all of a new text the look of its first letter. So where some words stay, only the others are written, each in
 * its place. Empty where all of the text changes, which Word's own search does.
 */
function changedWords(find: string, replace: string): TextChange[] {
  const changes = changesBetween(find, replace);
  const isWhole = changes.some(({ from, to }) => from === 0 && to === find.length);
  return isWhole || /[\r\n\v]/.test(find + replace) ? [] : changes.toReversed();
}

const WORD_BY_WORD = [
  '$change = {',
  '  if ($hints -and (FillsHint $hit $written)) { return }',
  '  $start = $hit.Start',
  '  $end = $hit.End',
  // A reference in it is longer than it looks.
  '  if (-not $words -or $end - $start -ne $asked.Length) { $hit.Text = $written } else {',
  '    foreach ($word in $words) {',
  '      $hit.Start = $start + $word.from',
  '      $hit.End = $start + $word.to',
  '      $hit.Text = $word.text',
  '    }',
  '    $hit.Start = $start',
  '    $hit.End = $end + $written.Length - $asked.Length',
  '  }',
  '}',
  '[void](EachHit $text $matchCase $change)',
];

/** Behind a blank line a paragraph begins. */
const inParagraphs = (text: string) => inOneParagraph(text.replace(/(?:\r?\n){2,}/g, '\r'));

function fillSteps(cell: TableCell, text: string): string[] {
  return [
    ...ONE_CELL,
    ...HINTS,
    `$only = ${cellWith(cell)}`,
    BEGIN_CHANGE,
    `TypeInto $only.range ${psText(inParagraphs(text))}`,
    'Keep',
    `$extra = @{ cell = (${cellWith(cell)}).range.Text }`,
  ];
}

/** Puts what one cell says before the text of the other. Its size and its borders belong to the place. */
const COPY_BETWEEN_CELLS = [
  'function CopyInto($cell, $from, $length) {',
  '  if ($length -eq 0) { return }',
  '  $end = $from.Range.End - 1',
  '  $start = $cell.Range.Start',
  '  $document.Range($start, $start).FormattedText = $document.Range($end - $length, $end).FormattedText',
  '}',
  'function DropLast($cell, $length) {',
  '  $end = $cell.Range.End - 1',
  '  if ($length -gt 0) { [void]$document.Range($end - $length, $end).Delete() }',
  '}',
];

function swapSteps({ cell, other }: RequestFor<'swap'>): string[] {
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

/** A text box goes with the last of its words. */
const BOXES = [
  'function HasWords($shape) {',
  "  try { $shape.TextFrame.HasText -and $shape.TextFrame.TextRange.Text.Trim() -ne '' } catch { $false }",
  '}',
  'function FilledBoxes { foreach ($shape in $document.Shapes) { if (HasWords $shape) { $shape } } }',
];

function replaceSteps({ find, replace, matchCase, cell }: RequestFor<'replace'>): string[] {
  if (!find && cell) return fillSteps(cell, replace);
  if (!find) throw new Error('give the text to "find"');
  const tooLong = `Word finds and replaces at most ${FIND_CHARS} characters at a time; split it`;
  const to = searched(replace, tooLong);
  const options = [
    '$text',
    '$matchCase',
    '$false', // whole words
    '$false', // wildcards
    '$false', // words that sound alike
    '$false', // all forms of a word
    '$true', // forward
    WD.findStop,
    '$false', // by format
    to,
    WD.replaceAll,
  ];
  return [
    ...SEARCH,
    ...HINTS,
    ...(cell ? [...ONE_CELL, `$only = ${cellWith(cell)}`] : ['$only = $null']),
    `$asked = ${psText(find)}`,
    `$written = ${psText(inParagraphs(replace))}`,
    `$words = ConvertFrom-Json ${psText(JSON.stringify(changedWords(find, replace)))}`,
    `$matchCase = ${psValue(matchCase)}`,
    `$text = ${searched(find, tooLong)}`,
    '$found = EachHit $text $matchCase',
    // A tab reads as a space.
    'if ($found -eq 0 -and $words) {',
    "  $spaced = $text.Replace(' ', '^w')",
    '  try { $found = EachHit $spaced $matchCase } catch { $found = 0 }',
    '  if ($found -gt 0) { $text = $spaced }',
    '}',
    ...BOXES,
    'if ($found -gt 0) {',
    `  ${BEGIN_CHANGE}`,
    "  $boxes = if ($written.Trim() -eq '') { @(FilledBoxes) } else { @() }",
    '  $hints = @(EachStory { HintsIn $story }).Count -gt 0',
    '  if ($words -or $hints) {',
    ...indented(indented(WORD_BY_WORD)),
    '  } else {',
    '    EachStory {',
    '      $find = $story.Find',
    '      [void]$find.ClearFormatting()',
    '      [void]$find.Replacement.ClearFormatting()',
    `      [void]$find.Execute(${options.join(', ')})`,
    '    }',
    '  }',
    '  foreach ($box in $boxes) { if (-not (HasWords $box)) { $box.Delete() } }',
    '  Keep',
    '}',
    '$extra = @{ found = $found; left = EachHit $text $matchCase; missed = $missed }',
  ];
}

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

function tableSteps({ rows, after, style, headerBold }: RequestFor<'table'>): string[] {
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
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
    `$end.Collapse(${WD.collapseEnd})`,
    '$end.InsertParagraphAfter()',
    '$end = $document.Content',
    `$end.Collapse(${WD.collapseEnd})`,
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

export function refuseNoPlace({ find, all }: PlaceToFormat): void {
  if (!find && !all) throw new Error('give the text to "find" and format');
}

/** Throws for a look that is none. */
export function refuseNoFormat({ bold, italic, size, font, color, highlight }: TextFormat): void {
  if (size !== undefined && !(size >= SIZE.least && size <= SIZE.most))
    throw new Error(`size is a point size between ${SIZE.least} and ${SIZE.most}`);
  if (color && excelColor(color) === null) throw new Error(`"${color}" is not a colour like #C00000`);
  if (bold === undefined && italic === undefined && size === undefined && !font && !color && !highlight)
    throw new Error('say what to change: bold, italic, size, font, color or highlight');
}

function formatChanges(format: TextFormat): string[] {
  refuseNoFormat(format);
  const { bold, italic, size, font, color, highlight } = format;
  const changes: string[] = [];
  const change = (property: string, value: string) =>
    changes.push(...bothScripts('$hit.Font', property, value));
  if (bold !== undefined) change('Bold', String(Number(bold)));
  if (italic !== undefined) change('Italic', String(Number(italic)));
  if (size !== undefined) change('Size', psValue(size));
  if (font) change('Name', psText(font));
  if (color) changes.push(`$hit.Font.Color = ${excelColor(color)}`);
  if (highlight) changes.push(`$hit.HighlightColorIndex = ${WD.highlightYellow}`);
  return changes;
}

/** The size is that of most of the text, and titles stay larger by as much as they were. */
function formatAllSteps({ size, ...others }: TextFormat): string[] {
  refuseNoFormat({ size, ...others });
  const { bold, italic, font, color, highlight } = others;
  const hasOthers = [bold, italic].some((each) => each !== undefined) || font || color || highlight;
  const own = [
    `$usual = $document.Styles.Item(${NORMAL}).Font.Size`,
    'foreach ($each in $document.Paragraphs) {',
    '  $hit = $each.Range',
    '  $old = $hit.Font.Size',
    `  if ($old -eq ${MIXED}) { $old = $usual }`,
    `  $new = if ($old -gt $usual) { ${size} + $old - $usual } else { ${size} * $old / $usual }`,
    '  $new = [math]::Round($new * 2) / 2',
    ...indented(bothScripts('$hit.Font', 'Size', '$new')),
    '}',
  ];
  return [
    BEGIN_CHANGE,
    '$hit = $document.Content',
    ...(hasOthers ? formatChanges(others) : []),
    ...(size === undefined ? [] : own),
    'Keep',
    '$extra = @{ found = 1; missed = 0 }',
  ];
}

function formatSteps({ find, all, ...format }: RequestFor<'format'>): string[] {
  refuseNoPlace({ find, all });
  if (!find) return formatAllSteps(format);
  const text = searched(find, `Word finds at most ${FIND_CHARS} characters at a time`);
  return [
    ...SEARCH,
    BEGIN_CHANGE,
    `$found = EachHit ${text} $false {`,
    `  if ($script:hits -gt ${MAX_FORMATTED}) { return }`,
    ...indented(formatChanges(format)),
    '}',
    'if ($found -gt 0) { Keep }',
    '$extra = @{ found = $found; missed = $missed }',
  ];
}

/**
 * Word has no way to save a copy: the document would go on under the new name. So its file is copied, and what the
 * person has not saved yet is put into the copy. Only a whole one takes the place of what has its name.
 */
const COPY_DOCUMENT = [
  '$copied = Beside ([System.IO.Path]::GetFileName($target))',
  'Copy-Item -LiteralPath $path -Destination $copied',
  'if ($hadEdits) {',
  // In no window.
  `  $copy = $app.Documents.Open($copied, $false, $false, $false, '', '', $false, '', '', 0, [System.Type]::Missing, $false)`,
  '  try {',
  '    $copy.Content.FormattedText = $document.Content.FormattedText',
  '    $copy.Save()',
  '  } finally {',
  `    [void](Call $copy 'Close' @($false))`,
  '  }',
  '}',
  'Copy-Item -LiteralPath $copied -Destination $target -Force',
];

function saveSteps({ path, as }: RequestFor<'save'>): string[] {
  const format = saveFormat(as, 'word');
  const copy = format === 'pdf' ? [`$document.ExportAsFixedFormat($target, ${WD.pdf})`] : COPY_DOCUMENT;
  return [
    `$target = ${psText(as)}`,
    // Under its own name, the person asks for their changes to be saved.
    ...(as === path ? ['$document.Save()'] : copy),
    '$extra = @{',
    ...fieldLines(SAVED_FILE),
    '}',
  ];
}

function stepsFor(request: WordRequest): string[] {
  switch (request.action) {
    case 'read':
      return [];
    case 'append':
    case 'create':
      return appendSteps(request);
    case 'replace':
      return replaceSteps(request);
    case 'table':
      return tableSteps(request);
    case 'swap':
      return swapSteps(request);
    case 'remove':
      return removeSteps(request);
    case 'accept':
    case 'reject':
      return settleSteps(request);
    case 'format':
      return formatSteps(request);
    case 'save':
      return saveSteps(request);
  }
}

/** Throws for a request that cannot be carried out. */
export function wordScript(request: WordRequest, answerPath: string): string {
  const { action } = request;
  const steps = stepsFor(request);
  return documentScript(WORD, request, {
    answerPath,
    setUp: [
      '$shown = $null',
      '$extra = $null',
      '$missed = $null',
      ...READ_TABLE,
      ...OTHER_STORIES,
      ...(action === 'read' || action === 'remove' ? PICTURES : []),
      ...PLACES,
      ...(action === 'append' || action === 'create' ? APPEND : []),
    ],
    work: [
      ...HIDE_DELETED,
      ...namingProtection('document', `$document.ProtectionType -gt ${WD.onlyTracked}`, steps),
      ...wordReadBack(request),
    ],
    close: [SHOW_DELETED],
  });
}
