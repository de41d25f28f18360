// Builds the script that carries out one request in Word. Each ends by reading the document back.
import { clamp } from '../../../../shared/basics/numbers.ts';
import {
  excelColor,
  indented,
  IS_AT,
  MAX_CELLS,
  officeScript,
  psText,
  psValue,
  saveFormat,
} from '../script/frame.ts';

export interface WordParagraph {
  text: string;
  style?: string;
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

export type WordRequest =
  | { action: 'read'; path: string; maxParagraphs?: number }
  | { action: 'append' | 'create'; path: string; paragraphs: WordParagraph[] }
  | { action: 'replace'; path: string; find: string; replace: string; matchCase: boolean }
  | { action: 'table'; path: string; rows: string[][]; style?: string; headerBold: boolean }
  | ({ action: 'format'; path: string; find: string } & TextFormat)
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

const WD = {
  documentDefault: 16,
  pdf: 17,
  replaceAll: 2,
  findStop: 0,
  collapseEnd: 0,
  highlightYellow: 7,
} as const;

const READ_BACK = { usual: 400, afterSave: 5, most: 2000 };
const FIND_CHARS = 255;
const MAX_FORMATTED = 500;
const SIZE = { least: 4, most: 200 };
/** Macros of a template that a document names would run without a question. */
const NO_MACROS = 3;

/** Null for no style. */
function wordStyle(style = ''): number | null {
  if (!style) return null;
  const known = WORD_STYLES.get(style.trim().toLowerCase());
  if (known === undefined)
    throw new Error(`"${style}" is not a style this knows: ${[...WORD_STYLES.keys()].join(', ')}`);
  return known;
}

/** The document as it is open in the person's Word; else it is opened there, or in a Word of the script's own. */
function openDocument(path: string, isNew: boolean): string[] {
  const open = isNew
    ? ['$document = $word.Documents.Add()']
    : [
        `if (-not (Test-Path -LiteralPath $path)) { throw 'no such file' }`,
        '$security = $word.AutomationSecurity',
        `$word.AutomationSecurity = ${NO_MACROS}`,
        'try { $document = $word.Documents.Open($path, $false, $false, $false) } finally { $word.AutomationSecurity = $security }',
      ];
  const refusal = `if (Test-Path -LiteralPath $path) { throw 'that file already exists; open it instead of creating it' }`;
  return [
    `$path = ${psText(path)}`,
    ...(isNew ? [refusal] : []),
    `$word = Running 'Word.Application'`,
    'if ($null -ne $word) {',
    '  foreach ($each in $word.Documents) { if (IsAt $each $path) { $document = $each } }',
    '}',
    '$wasOpen = $null -ne $document',
    'if (-not $wasOpen) {',
    '  if ($null -eq $word) {',
    '    $word = New-Object -ComObject Word.Application',
    '    $own = $true',
    '    $word.Visible = $false',
    '    $word.DisplayAlerts = 0',
    '  }',
    '  $count = $word.Documents.Count',
    ...indented(open),
    // Word gives back one that it has open already, under whatever name, and that stays open.
    '  $opened = $word.Documents.Count -gt $count',
    '  $wasOpen = -not $opened',
    '}',
  ];
}

/**
 * Calls a method of Word's or of a document's by its name. Where Office has registered its .NET types, PowerShell takes
 * these two for them, and would refuse an argument that is not handed over by reference.
 */
const CALL = [
  'function Call($object, $method, $arguments) {',
  `  $object.GetType().InvokeMember($method, 'InvokeMethod', $null, $object, $arguments)`,
  '}',
];

const CLOSE_DOCUMENT = [
  `if ($opened) { try { [void](Call $document 'Close' @($false)) } catch { } }`,
  `if ($own) { try { [void](Call $word 'Quit' @($false)) } catch { } }`,
  'Release $document',
  'Release $word',
];

/** Cell by cell, since Word gives no rows of a table whose cells are joined. */
function wordReadBack(action: string, cap: number): string[] {
  return [
    '$paragraphs = [System.Collections.ArrayList]::new()',
    'foreach ($paragraph in $document.Paragraphs) {',
    `  if ($paragraphs.Count -ge ${cap}) { break }`,
    '  [void]$paragraphs.Add(@{ text = $paragraph.Range.Text; style = $paragraph.Style.NameLocal })',
    '  Release $paragraph',
    '}',
    '$tables = [System.Collections.ArrayList]::new()',
    'foreach ($each in $document.Tables) {',
    '  $rows = [System.Collections.ArrayList]::new()',
    '  foreach ($cell in $each.Range.Cells) {',
    '    while ($rows.Count -lt $cell.RowIndex) { [void]$rows.Add([System.Collections.ArrayList]::new()) }',
    '    [void]$rows[$cell.RowIndex - 1].Add($cell.Range.Text)',
    '    Release $cell',
    '  }',
    '  [void]$tables.Add($rows)',
    '}',
    'Save @{',
    '  ok = $true',
    `  action = '${action}'`,
    '  paragraphs = $paragraphs',
    '  paragraphCount = $document.Paragraphs.Count',
    '  tables = $tables',
    '  pages = $document.ComputeStatistics(2)',
    '  saved = $document.Saved',
    '  wasOpen = $wasOpen',
    '  extra = $extra',
    '}',
  ];
}

/** With Word's manual line break, so that a text stays one paragraph. */
const inOneParagraph = (text: string) => text.replace(/\r?\n/g, '\v');

const APPEND = [
  'function Append($text, $style, $bold) {',
  '  $end = $document.Content',
  `  if ($end.Text.Trim() -ne '') {`,
  `    $end.Collapse(${WD.collapseEnd})`,
  '    $end.InsertParagraphAfter()',
  '    $end = $document.Content',
  '  }',
  `  $end.Collapse(${WD.collapseEnd})`,
  '  $end.InsertAfter($text)',
  '  $paragraph = $document.Paragraphs.Last',
  '  if ($null -ne $style) { $paragraph.Style = $style }',
  '  if ($null -ne $bold) { $paragraph.Range.Font.Bold = $bold }',
  '  Release $paragraph',
  '}',
];

/**
 * A new paragraph begins with the look of the one before it. So one without a look of its own is set back after one
 * that was given a style, or made bold, by the same request.
 */
function appendParagraphs(given: readonly WordParagraph[]): string[] {
  const paragraphs = given.filter(({ text }) => text);
  if (paragraphs.length === 0) throw new Error('give "paragraphs": [{ "text": "…", "style"?: "Heading 1" }]');
  const steps: string[] = [];
  let before: { style: number | null; bold: number | null } = { style: null, bold: null };
  for (const { text, style: name, bold: isBold } of paragraphs) {
    const own = wordStyle(name);
    const style = own ?? (before.style === null ? null : NORMAL);
    const unset = before.bold === 1 && own === null ? 0 : null;
    const bold = isBold === undefined ? unset : Number(isBold);
    const look = [style, bold].map((value) => (value === null ? '$null' : `(${value})`)).join(' ');
    steps.push(`Append ${psText(inOneParagraph(text))} ${look}`);
    before = { style, bold };
  }
  return steps;
}

function saveAs(target: string): string {
  return `[void](Call $document 'SaveAs2' @(${target}, ${WD.documentDefault}))`;
}

/** What was added is read back by itself, since it may lie beyond the paragraphs that are read from the top. */
function appendSteps({ action, path, paragraphs }: RequestFor<'append' | 'create'>): string[] {
  return [
    '$start = $document.Content.End',
    ...appendParagraphs(paragraphs),
    action === 'create' ? saveAs(psText(path)) : '$document.Save()',
    '$added = [System.Collections.ArrayList]::new()',
    '$end = $document.Content',
    '$end.Start = $start',
    'foreach ($each in $end.Paragraphs) { [void]$added.Add($each.Range.Text) }',
    '$extra = @{ added = $added }',
  ];
}

/** A text as Word's search takes it, which gives "^" a meaning of its own. */
function searched(text: string, tooLong: string): string {
  const written = inOneParagraph(text).replaceAll('^', '^^').replaceAll('\v', '^l');
  if (written.length > FIND_CHARS) throw new Error(tooLong);
  return psText(written);
}

function replaceSteps({ find, replace, matchCase }: RequestFor<'replace'>): string[] {
  if (!find) throw new Error('give the text to "find"');
  const tooLong = `Word finds and replaces at most ${FIND_CHARS} characters at a time; split it`;
  const [from, to] = [find, replace].map((text) => searched(text, tooLong));
  const count = `[regex]::Matches($document.Content.Text, $pattern, '${matchCase ? 'None' : 'IgnoreCase'}').Count`;
  const options = [
    from,
    psValue(matchCase),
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
    `$pattern = [regex]::Escape(${psText(inOneParagraph(find))})`,
    `$before = ${count}`,
    '$find = $document.Content.Find',
    '$find.ClearFormatting()',
    '$find.Replacement.ClearFormatting()',
    `[void]$find.Execute(${options.join(', ')})`,
    '$document.Save()',
    `$after = ${count}`,
    '$extra = @{ before = $before; after = $after }',
  ];
}

function tableSteps({ rows, style, headerBold }: RequestFor<'table'>): string[] {
  const width = rows.reduce((widest, row) => Math.max(widest, row.length), 0);
  if (width === 0) throw new Error('give "rows": [["Header","Header"],["value","value"]]');
  if (rows.length * width > MAX_CELLS) throw new Error(`at most ${MAX_CELLS} cells in one table`);
  // A new cell is empty, so only texts have to be written.
  const cells = rows.flatMap((row, down) =>
    row.flatMap((text, right) =>
      text ? `$table.Cell(${down + 1}, ${right + 1}).Range.Text = ${psText(inOneParagraph(text))}` : [],
    ),
  );
  return [
    '$end = $document.Content',
    `$end.Collapse(${WD.collapseEnd})`,
    '$end.InsertParagraphAfter()',
    '$end = $document.Content',
    `$end.Collapse(${WD.collapseEnd})`,
    `$table = $document.Tables.Add($end, ${rows.length}, ${width})`,
    `$table.Style = ${wordStyle(style || 'table grid')}`,
    ...cells,
    ...(headerBold ? ['$table.Rows.Item(1).Range.Font.Bold = 1'] : []),
    '$document.Save()',
  ];
}

function formatChanges({ bold, italic, size, font, color, highlight }: TextFormat): string[] {
  const changes: string[] = [];
  if (bold !== undefined) changes.push(`$hit.Font.Bold = ${Number(bold)}`);
  if (italic !== undefined) changes.push(`$hit.Font.Italic = ${Number(italic)}`);
  if (size !== undefined) {
    if (!(size >= SIZE.least && size <= SIZE.most))
      throw new Error(`size is a point size between ${SIZE.least} and ${SIZE.most}`);
    changes.push(`$hit.Font.Size = ${psValue(size)}`);
  }
  if (font) changes.push(`$hit.Font.Name = ${psText(font)}`);
  if (color) {
    const number = excelColor(color);
    if (number === null) throw new Error(`"${color}" is not a colour like #C00000`);
    changes.push(`$hit.Font.Color = ${number}`);
  }
  if (highlight) changes.push(`$hit.HighlightColorIndex = ${WD.highlightYellow}`);
  if (changes.length === 0)
    throw new Error('say what to change: bold, italic, size, font, color or highlight');
  return changes;
}

function formatSteps({ find, ...format }: RequestFor<'format'>): string[] {
  if (!find) throw new Error('give the text to "find" and format');
  const text = searched(find, `Word finds at most ${FIND_CHARS} characters at a time`);
  return [
    '$formatted = 0',
    '$hit = $document.Content',
    '$find = $hit.Find',
    '$find.ClearFormatting()',
    `$find.Text = ${text}`,
    '$find.MatchWildcards = $false',
    '$find.Forward = $true',
    `$find.Wrap = ${WD.findStop}`,
    // Each hit becomes the range itself.
    `while ($formatted -lt ${MAX_FORMATTED} -and $find.Execute()) {`,
    ...indented(formatChanges(format)),
    '  $formatted++',
    `  $hit.Collapse(${WD.collapseEnd})`,
    '}',
    '$document.Save()',
    '$extra = @{ formatted = $formatted }',
  ];
}

function saveSteps({ as }: RequestFor<'save'>): string[] {
  return [
    `$target = ${psText(as)}`,
    saveFormat(as, 'word') === 'pdf'
      ? `$document.ExportAsFixedFormat($target, ${WD.pdf})`
      : saveAs('$target'),
    '$extra = @{',
    '  as = $target',
    '  exists = (Test-Path -LiteralPath $target)',
    '  bytes = (Get-Item -LiteralPath $target).Length',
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
    case 'format':
      return formatSteps(request);
    case 'save':
      return saveSteps(request);
  }
}

function capFor(request: WordRequest): number {
  if (request.action === 'save') return READ_BACK.afterSave;
  const wanted = request.action === 'read' ? request.maxParagraphs : undefined;
  return clamp(Math.round(wanted ?? READ_BACK.usual), 1, READ_BACK.most);
}

/** Throws for a request that cannot be carried out. */
export function wordScript(request: WordRequest, answerPath: string): string {
  const { action, path } = request;
  const steps = stepsFor(request);
  return officeScript({
    answerPath,
    setUp: [
      '$document = $null',
      '$word = $null',
      '$own = $false',
      '$opened = $false',
      '$extra = $null',
      ...CALL,
      ...IS_AT,
      ...(action === 'append' || action === 'create' ? APPEND : []),
    ],
    work: [...openDocument(path, action === 'create'), ...steps, ...wordReadBack(action, capFor(request))],
    close: CLOSE_DOCUMENT,
  });
}
