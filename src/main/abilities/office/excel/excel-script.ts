// Builds the script that carries out one request in Excel. Each change is saved and read back by the same script.
import { widthOfRows } from '../../../../shared/basics/numbers.ts';
import { isRtl } from '../../../../shared/language/direction.ts';
import { isFormula, type CellValue } from '../../documents/workbook/cells.ts';
import { sheetNames } from '../../documents/workbook/new/create.ts';
import { meaningOf } from '../../documents/workbook/column-headings.ts';
import type { CellEdit, SheetShape } from '../../documents/workbook/edit.ts';
import type { Grid } from '../../documents/workbook/read.ts';
import { addsUp, isCounted } from '../../documents/workbook/formulas/running-formulas.ts';
import { decimalMarkOf, typedValue, type ColumnSays } from '../../documents/workbook/typed-text.ts';
import { excelColor, fieldLines, indented, MAX_CELLS, psText, psValue, saveFormat } from '../script/frame.ts';
import {
  BEGIN_CHANGE,
  documentScript,
  namingProtection,
  NO_MACROS,
  type OfficeProgram,
  SAVED_FILE,
  startOwn,
} from '../script/open-document.ts';
import { firstCell, normalRange, rangeFor } from '../script/ranges.ts';
import { BORDERING, LIST } from './list-script.ts';
import { SHAPE, shapeSteps } from './shape-script.ts';

interface OnSheet {
  path: string;
  /** The active one when left out. */
  sheet?: string;
}

interface CellFormat {
  bold?: boolean;
  italic?: boolean;
  numberFormat?: string;
  fill?: string;
  fontColor?: string;
  wrap?: boolean;
  border?: boolean;
  autofit?: boolean;
}

/** How a list goes on through new rows. */
interface GoingOn {
  /** For cells beside those that are written. */
  formulas?: CellEdit[];
}

export type ExcelRequest =
  | ({ action: 'read'; range?: string } & OnSheet)
  /** The shape changes first, and the range lies in what then results. */
  | ({ action: 'write'; range: string; values: CellValue[][]; shape?: SheetShape } & GoingOn & OnSheet)
  | ({ action: 'format'; range: string } & CellFormat & OnSheet)
  | ({ action: 'chart'; range: string; type?: string; title?: string; at?: string } & OnSheet)
  | { action: 'create'; path: string; sheets: string[] }
  | ({ action: 'save'; as: string } & OnSheet);

type RequestFor<Action> = Extract<ExcelRequest, { action: Action }>;

const XL = { openXmlWorkbook: 51, csvUtf8: 62, pdf: 0 } as const;
const CHART_TYPES: ReadonlyMap<string, number> = new Map([
  ['column', 51],
  ['bar', 57],
  ['line', 4],
  ['pie', 5],
  ['area', 1],
  ['scatter', -4169],
]);
const CHART_SIZE = '480, 288';
const MOST_READ = { rows: 200, columns: 40 };

const EXCEL: OfficeProgram = {
  progId: 'Excel.Application',
  process: 'EXCEL',
  list: 'Workbooks',
  hide: ['$app.Visible = $false', '$app.DisplayAlerts = $false', '$app.ScreenUpdating = $false', NO_MACROS],
  show: ['$app.ScreenUpdating = $true', '$app.DisplayAlerts = $true', '$app.Visible = $true'],
  // Links to other workbooks stay as they are.
  openArguments: '0, $readOnly, [System.Type]::Missing, $noPassword, $noWritePassword, $true',
};

/** The first column of an Arabic sheet is its rightmost. Not every Excel can show it so. */
const FROM_RIGHT = 'try { $sheet.DisplayRightToLeft = $true } catch { }';

const SHEET_NAMES = [
  '$names = [System.Collections.ArrayList]::new()',
  'foreach ($each in $document.Worksheets) { [void]$names.Add($each.Name) }',
];

function pickSheet(name?: string): string[] {
  if (!name) return ['$sheet = $document.ActiveSheet'];
  return [
    `foreach ($each in $document.Worksheets) { if ($each.Name -eq ${psText(name)}) { $sheet = $each } }`,
    'if ($null -eq $sheet) {',
    ...indented(SHEET_NAMES),
    `  throw ${psText(`no sheet called ${name}. The workbook has `)} + ($names -join ', ')`,
    '}',
  ];
}

/**
 * What a range holds, asked for as a whole. Excel gives a block of cells that counts from 1, or the bare value of a
 * single one; the comma keeps PowerShell from taking the block apart.
 */
const BLOCK = [
  'function Block($value) {',
  '  if ($value -is [array]) { return , $value }',
  '  $block = [System.Array]::CreateInstance([object], [int[]](1, 1), [int[]](1, 1))',
  '  $block[1, 1] = $value',
  '  , $block',
  '}',
  // Only newer ones take a formula as a person types it. For the older, it works on whole ranges only in some places.
  'function FormulaProperty {',
  `  if ($null -ne $sheet.Range('A1').Formula2) { 'Formula2' } else { 'Formula' }`,
  '}',
];

/** Gives the values and the formulas of a range, row by row, with dates as such. */
const READ_GRID = [
  'function DateText($date, $days) {',
  // A length of time, and not a day of 1900.
  `  if ($days -ge 1 -and $days -lt 366) { return '{0}:{1:00}' -f [System.Math]::Floor([System.Math]::Round($days * 1440) / 60), ([System.Math]::Round($days * 1440) % 60) }`,
  '  $date = $date.AddMilliseconds(500)',
  `  $time = $date.ToString('HH:mm:ss') -replace ':00$'`,
  '  if ($days -lt 1) { return $time }',
  `  $day = $date.ToString('yyyy-MM-dd')`,
  `  if ($time -eq '00:00') { $day } else { "$day $time" }`,
  '}',
  'function ReadGrid($range) {',
  '  $value2 = Block $range.Value2',
  '  $typed = Block ($range.Value(10))',
  '  $written = Block ($range.(FormulaProperty))',
  '  $values = [System.Collections.ArrayList]::new()',
  '  $formulas = [System.Collections.ArrayList]::new()',
  '  for ($row = 1; $row -le $value2.GetLength(0); $row++) {',
  '    $rowValues = [System.Collections.ArrayList]::new()',
  '    $rowFormulas = [System.Collections.ArrayList]::new()',
  '    for ($column = 1; $column -le $value2.GetLength(1); $column++) {',
  '      $value = $value2[$row, $column]',
  '      if ($typed[$row, $column] -is [datetime]) { $value = DateText $typed[$row, $column] $value }',
  '      [void]$rowValues.Add($value)',
  '      $formula = [string]$written[$row, $column]',
  `      if (-not $formula.StartsWith('=')) { $formula = $null }`,
  '      [void]$rowFormulas.Add($formula)',
  '    }',
  '    [void]$values.Add($rowValues)',
  '    [void]$formulas.Add($rowFormulas)',
  '  }',
  '  @{ values = $values; formulas = $formulas }',
  '}',
];

/** The fields are PowerShell expressions. */
function answerWith(action: string, fields: Record<string, string>): string[] {
  return [
    'Save @{',
    '  ok = $true',
    `  action = '${action}'`,
    ...fieldLines(fields),
    '  wasOpen = $wasOpen',
    '  hadEdits = $hadEdits',
    '}',
  ];
}

const ADDRESS = '$range.Address($false, $false)';

function rangeOr(text: string, example: string): string {
  const range = normalRange(text);
  if (!range) throw new Error(`"${text}" is not a cell range like ${example}`);
  return range;
}

/** The numbers of the sheet's rows, or columns, that the person does not see. */
const HIDDEN = [
  'function Hidden($range, $lines, $count) {',
  '  $hidden = [System.Collections.ArrayList]::new()',
  '  for ($line = 1; $line -le $count; $line++) {',
  `    if ($lines -eq 'EntireRow') { $cell = $range.Cells.Item($line, 1) } else { $cell = $range.Cells.Item(1, $line) }`,
  '    if ($cell.$lines.Hidden) { [void]$hidden.Add($line) }',
  '    Release $cell',
  '  }',
  '  , $hidden',
  '}',
];

function readSteps({ sheet, range }: RequestFor<'read'>): string[] {
  return [
    ...HIDDEN,
    ...pickSheet(sheet),
    '$used = $sheet.UsedRange',
    range ? `$asked = $sheet.Range('${rangeOr(range, 'B2:F40')}')` : '$asked = $used',
    // Nothing stands beyond the cells that are used.
    '$allRows = [System.Math]::Min($asked.Rows.Count, $used.Row + $used.Rows.Count - $asked.Row)',
    '$allColumns = [System.Math]::Min($asked.Columns.Count, $used.Column + $used.Columns.Count - $asked.Column)',
    `$rows = [System.Math]::Max(1, [System.Math]::Min($allRows, ${MOST_READ.rows}))`,
    `$columns = [System.Math]::Max(1, [System.Math]::Min($allColumns, ${MOST_READ.columns}))`,
    '$range = $sheet.Range($asked.Cells.Item(1, 1), $asked.Cells.Item($rows, $columns))',
    ...SHEET_NAMES,
    '$grid = ReadGrid $range',
    ...answerWith('read', {
      sheet: '$sheet.Name',
      sheets: '$names',
      address: ADDRESS,
      used: '$used.Address($false, $false)',
      allRows: '$allRows',
      allColumns: '$allColumns',
      hiddenRows: '(Hidden $range EntireRow $rows)',
      hiddenColumns: '(Hidden $range EntireColumn $columns)',
      values: '$grid.values',
      formulas: '$grid.formulas',
    }),
  ];
}

/** Each cell's number format. A range gives one only when all of it has the same. */
const FORMATS = [
  'function Formats($range, $height, $width) {',
  '  $formats = [object[,]]::new($height, $width)',
  '  for ($column = 0; $column -lt $width; $column++) {',
  '    $whole = $sheet.Range($range.Cells.Item(1, $column + 1), $range.Cells.Item($height, $column + 1)).NumberFormat',
  '    for ($row = 0; $row -lt $height; $row++) {',
  '      $format = $whole',
  '      if ($format -isnot [string]) { $format = $range.Cells.Item($row + 1, $column + 1).NumberFormat }',
  '      $formats[$row, $column] = $format',
  '    }',
  '  }',
  '  , $formats',
  '}',
];

/**
 * Writes rows of cells: all values at once, and then the formulas one by one, so that a refused one can be named. Excel
 * reads a text as if it were typed. So a number or date that was given as text comes with its value, and any other text
 * that did not stay one, such as "3-4", is marked as text afterwards.
 */
const WRITE = [
  // Does the work once for each run of cells down a column that have the same mark.
  'function EachRun($marks, $work) {',
  '  for ($column = 0; $column -lt $width; $column++) {',
  '    for ($first = 0; $first -lt $height; $first += $count) {',
  '      $mark = $marks[$first, $column]',
  '      $count = 1',
  '      while ($first + $count -lt $height -and $marks[($first + $count), $column] -ceq $mark) { $count++ }',
  '      if (-not $mark) { continue }',
  '      $cells = $sheet.Range($range.Cells.Item($first + 1, $column + 1), $range.Cells.Item($first + $count, $column + 1))',
  '      & $work',
  '      Release $cells',
  '    }',
  '  }',
  '}',
  'function WriteCells($range, $rows, $height, $width, $formats, $list) {',
  '  $says = @()',
  '  for ($column = 0; $column -lt $width; $column++) {',
  "    if ($null -eq $list) { $says += @{ keeps = ''; look = 'General' } }",
  '    else { $says += ColumnSays $list ($range.Column - $list.left + $column + 1) }',
  '  }',
  '  $values = [object[,]]::new($height, $width)',
  '  $looks = [object[,]]::new($height, $width)',
  '  $formulas = [System.Collections.ArrayList]::new()',
  '  for ($row = 0; $row -lt $height; $row++) {',
  '    for ($column = 0; $column -lt $width; $column++) {',
  '      $value = $rows[$row][$column]',
  '      if ($null -eq $value) { continue }',
  '      $isCode = $formats[$row, $column] -eq $asText',
  `      $isGeneral = $formats[$row, $column] -eq 'General'`,
  '      $look = $null',
  '      if ($value -is [hashtable]) {',
  // A column of codes keeps them as texts.
  '        $keeps = $says[$column].keeps',
  `        $isKept = $value.isPlain -and ($keeps -eq 'all' -or ($keeps -eq 'exact' -and $value.losesPart))`,
  '        if ($isCode -or $isKept) { $value = $value.text } else {',
  '          if ($isGeneral) { $look = $value.look }',
  '          if ($isGeneral -and -not $look) { $look = $says[$column].look }',
  '          $value = $value.value',
  '        }',
  `      } elseif ($value -is [double] -and ($isCode -or $isGeneral)) { $look = $says[$column].look }`,
  `      elseif ($isCode -and ($value -isnot [string] -or $value -like '=*')) { $look = 'General' }`,
  '      $looks[$row, $column] = $look',
  `      if ($value -is [string] -and $value -like '=*') { [void]$formulas.Add(@($row, $column, $value)) }`,
  // These begin a formula as well.
  `      elseif ($value -is [string] -and -not $isCode -and $value -match '^[-+@]') { $values[$row, $column] = "'$value" }`,
  '      else { $values[$row, $column] = $value }',
  '    }',
  '  }',
  '  EachRun $looks { $cells.NumberFormat = $mark }',
  '  $range.Value2 = $values',
  '  $property = FormulaProperty',
  '  foreach ($each in $formulas) {',
  '    $cell = $range.Cells.Item($each[0] + 1, $each[1] + 1)',
  '    try { $cell.$property = $each[2] } catch {',
  `      throw "Excel does not accept the formula for $($cell.Address($false, $false)): $($each[2])"`,
  '    }',
  '    Release $cell',
  '  }',
  '  $stored = Block $range.Value2',
  '  $misread = [object[,]]::new($height, $width)',
  '  for ($row = 0; $row -lt $height; $row++) {',
  '    for ($column = 0; $column -lt $width; $column++) {',
  '      $text = $values[$row, $column]',
  '      if ($text -isnot [string]) { continue }',
  '      $kept = $stored[($row + 1), ($column + 1)]',
  `      $isKept = $kept -is [string] -and $kept -ceq ($text -replace "^'(?=[-+@])")`,
  '      if (-not $isKept) { $misread[$row, $column] = $formats[$row, $column] }',
  '    }',
  '  }',
  '  EachRun $misread {',
  '    $cells.NumberFormat = $mark',
  '    $texts = [object[,]]::new($count, 1)',
  `    for ($down = 0; $down -lt $count; $down++) { $texts[$down, 0] = "'" + $values[($first + $down), $column] }`,
  '    $cells.Value2 = $texts',
  '  }',
  '}',
];

/** Puts back what the cells held, in a workbook that the person has open. */
const PUT_BACK = [
  'function PutBack($range, $values, $formulas, $height, $width, $formats) {',
  '  $rows = [System.Collections.ArrayList]::new()',
  '  for ($row = 0; $row -lt $height; $row++) {',
  '    $cells = [object[]]::new($width)',
  '    for ($column = 0; $column -lt $width; $column++) {',
  '      $range.Cells.Item($row + 1, $column + 1).NumberFormat = $formats[$row, $column]',
  '      $formula = [string]$formulas[($row + 1), ($column + 1)]',
  `      if ($formula -like '=*') { $cells[$column] = $formula } else { $cells[$column] = $values[($row + 1), ($column + 1)] }`,
  '    }',
  '    [void]$rows.Add($cells)',
  '  }',
  '  WriteCells $range $rows $height $width $formats $null',
  '}',
];

/** A text that means a number comes with it. Which of the two it becomes, its column tells. */
function psCell(value: CellValue, says: ColumnSays): string {
  const typed = typeof value === 'string' ? typedValue(value, says) : null;
  if (typeof value !== 'string' || !typed) return psValue(value);
  const fields = {
    text: psText(value),
    value: psValue(typed.value),
    look: psText(typed.look),
    isPlain: psValue(typedValue(value, { keepsTexts: true }) === null),
    losesPart: psValue(String(typed.value) !== value.trim()),
  };
  const written = Object.entries(fields).map(([name, field]) => `${name} = ${field}`);
  return `@{ ${written.join('; ')} }`;
}

const psEdit = ({ ref, value }: CellEdit) => `@{ ref = ${psText(ref)}; formula = ${psValue(value)} }`;

/** Whether most of what is written into a column counts. */
function holdsNumbers(values: Grid, column: number): boolean {
  const written = values.map((row) => row[column] ?? null).filter((value) => value !== null);
  const numbers = written.filter((value) => typeof value === 'number' || isFormula(value));
  return numbers.length * 2 > written.length;
}

/** What the cells that are written say themselves. Their first row may name the columns. */
function columnsIn(values: Grid, width: number): ColumnSays[] {
  return Array.from({ length: width }, (_, column) => {
    const [heading, ...texts] = values.map((row) => (typeof row[column] === 'string' ? row[column] : ''));
    const keepsTexts = texts.length > 0 && meaningOf(heading ?? '').isNamed;
    return { keepsTexts, decimalMark: decimalMarkOf(texts) };
  });
}

/** The part of the sheet that an answer shows where no cells were written. */
const SHOWN = [
  '$used = $sheet.UsedRange',
  `$rows = [System.Math]::Min($used.Rows.Count, ${MOST_READ.rows})`,
  `$columns = [System.Math]::Min($used.Columns.Count, ${MOST_READ.columns})`,
  '$range = $sheet.Range($used.Cells.Item(1, 1), $used.Cells.Item($rows, $columns))',
];

const addsUpList = (row: readonly CellValue[], number: number) => row.some((value) => addsUp(value, number));

/** Rows right below a list are entries of it up to the first that adds it up. Words alone may be a remark, but not in a list of words. */
function goingOnSteps(range: string, values: Grid): string[] {
  const first = firstCell(range)?.row ?? 1;
  const entries = (isEntry: (value: CellValue) => boolean) => {
    const end = values.findIndex((row, at) => !row.some(isEntry) || addsUpList(row, first + at));
    return end < 0 ? values.length : end;
  };
  return [
    '$isBelow = $list.heading -ne 0 -and $list.heading -ne $list.height',
    'foreach ($value in $oldValues) { if ($null -ne $value) { $isBelow = $false } }',
    'if ($isBelow) {',
    `  $entries = ${entries((value) => value !== null && value !== '')}`,
    `  for ($column = 1; $column -le $list.cells.GetLength(1); $column++) { if ($list.cells[$list.height, $column] -is [double]) { $entries = ${entries(isCounted)} } }`,
    '  if ($entries -gt 0) { $grown = TakeNewRows $range $list ($range.Row + $entries - 1) }',
    '}',
  ];
}

/** Puts the values into the cells, which go on the list above them. New rows that were put in do so already. */
function cellSteps({ range, values, shape }: RequestFor<'write'>, says: readonly ColumnSays[]): string[] {
  const height = values.length;
  const width = widthOfRows(values);
  const isPutIn = shape?.lines?.some(({ axis, isRemoval }) => axis === 'row' && !isRemoval) === true;
  return [
    `$range = $sheet.Range('${range}')`,
    '$rows = [System.Collections.ArrayList]::new()',
    // A row gives null past its end, which empties the cells there.
    ...values.map(
      (row) =>
        `[void]$rows.Add(@(${row.map((value, column) => psCell(value, says[column] ?? {})).join(', ')}))`,
    ),
    `RefuseCovered $range $rows ${height} ${width}`,
    '$list = ListAbove $range',
    `$formats = Formats $range ${height} ${width}`,
    '$used = $sheet.UsedRange',
    '$isNew = $used.Count -eq 1 -and $null -eq $used.Value2',
    '$oldValues = Block $range.Value2',
    '$oldFormulas = Block ($range.(FormulaProperty))',
    ...(isPutIn ? [] : [`$hasNewLook = GoOn $range ${height} $list`]),
    '$newFormats = $formats',
    `if ($hasNewLook) { $newFormats = Formats $range ${height} ${width} }`,
    `WriteCells $range $rows ${height} ${width} $newFormats $list`,
    ...(isPutIn ? [] : goingOnSteps(range, values)),
    ...(isRtl(values.flat().join(' ')) ? [`if ($isNew) { ${FROM_RIGHT} }`] : []),
  ];
}

function writeSteps(request: RequestFor<'write'>): string[] {
  const { sheet, range, values, shape = {}, formulas = [] } = request;
  const height = values.length;
  const width = widthOfRows(values);
  const { lines = [], newSheet } = shape;
  if (width === 0 && lines.length === 0 && !newSheet)
    throw new Error('give "values" as rows of cells, like [["Name","Total"],["Acme",420]]');
  if (height * width > MAX_CELLS) throw new Error(`at most ${MAX_CELLS} cells in one write`);
  const start = firstCell(range);
  const target = width > 0 ? rangeFor(range, height, width) : 'A1';
  if (!target || !start) throw new Error(`"${range}" is not a cell like B2`);
  const says = columnsIn(values, width);
  const { steps, undo } = shapeSteps(shape, {
    isOfNumbers: (column) => holdsNumbers(values, column - start.column),
  });
  const hasShape = undo.length > 0;
  return [
    ...FORMATS,
    ...LIST,
    ...BORDERING,
    ...(hasShape ? SHAPE : []),
    ...WRITE,
    ...PUT_BACK,
    ...pickSheet(newSheet ? newSheet.like : sheet),
    `$asText = '@'`,
    '$hasNewLook = $false',
    '$oldFormulas = $null',
    '$isGone = $false',
    '$grown = @()',
    BEGIN_CHANGE,
    'try {',
    ...indented([
      ...(hasShape ? steps : []),
      ...(width > 0 ? cellSteps({ ...request, range: target }, says) : SHOWN),
      ...(formulas.length > 0 ? [`PutFormulas @(${formulas.map(psEdit).join(', ')})`] : []),
    ]),
    '} catch {',
    '  $reason = $_.Exception.Message',
    '  if ($wasOpen) {',
    '    if ($hasNewLook) { [void]$range.EntireRow.ClearFormats() }',
    `    if ($null -ne $oldFormulas) { PutBack $range $oldValues $oldFormulas ${height} ${width} $formats }`,
    ...indented(indented(undo)),
    '    if (-not $hadEdits -and -not $isGone) { $document.Saved = $true }',
    '  }',
    `  if ($isGone) { throw "$reason. What was to be taken out is gone already" }`,
    '  $mayHaveChanged = $false',
    '  throw "$reason. Nothing was changed"',
    '}',
    'if ($own) { $app.Calculate() } else { $sheet.Calculate() }',
    'Keep',
    '$grid = ReadGrid $range',
    '$stopping = @()',
    ...(addsUpList(values[0] ?? [], start.row)
      ? []
      : ['if ($hasNewLook) { $stopping = Stopping $range.Row }']),
    ...answerWith('write', {
      grown: '$grown',
      stopping: '$stopping',
      sheet: '$sheet.Name',
      address: ADDRESS,
      values: '$grid.values',
      formulas: '$grid.formulas',
      saved: '$document.Saved',
    }),
  ];
}

function colourOr(text: string, example: string): number {
  const colour = excelColor(text);
  if (colour === null) throw new Error(`"${text}" is not a colour like ${example}`);
  return colour;
}

function formatChanges(format: CellFormat): string[] {
  const { bold, italic, numberFormat, fill, fontColor, wrap, border, autofit } = format;
  const changes: string[] = [];
  if (bold !== undefined) changes.push(`$range.Font.Bold = ${psValue(bold)}`);
  if (italic !== undefined) changes.push(`$range.Font.Italic = ${psValue(italic)}`);
  if (numberFormat) changes.push(`$range.NumberFormat = ${psText(numberFormat)}`);
  if (fill) changes.push(`$range.Interior.Color = ${colourOr(fill, '#FFF2CC')}`);
  if (fontColor) changes.push(`$range.Font.Color = ${colourOr(fontColor, '#C00000')}`);
  if (wrap !== undefined) changes.push(`$range.WrapText = ${psValue(wrap)}`);
  if (border) changes.push('$range.Borders.LineStyle = 1');
  if (autofit) changes.push('[void]$range.EntireColumn.AutoFit()');
  if (changes.length === 0)
    throw new Error(
      'say what to change: bold, italic, numberFormat, fill, fontColor, wrap, border or autofit',
    );
  return changes;
}

function formatSteps(request: RequestFor<'format'>): string[] {
  return [
    ...pickSheet(request.sheet),
    `$range = $sheet.Range('${rangeOr(request.range, 'B2:F40')}')`,
    BEGIN_CHANGE,
    ...formatChanges(request),
    'Keep',
    '$first = $range.Cells.Item(1, 1)',
    ...answerWith('format', {
      sheet: '$sheet.Name',
      address: ADDRESS,
      bold: '$first.Font.Bold',
      italic: '$first.Font.Italic',
      numberFormat: '[string]$first.NumberFormat',
      fill: '$first.Interior.Color',
      fontColor: '$first.Font.Color',
      wrap: '$first.WrapText',
      saved: '$document.Saved',
    }),
  ];
}

function chartSteps({ sheet, range, type = 'column', title, at }: RequestFor<'chart'>): string[] {
  const source = rangeOr(range, 'A1:B13');
  const chartType = CHART_TYPES.get(type);
  if (chartType === undefined) throw new Error('type is column, bar, line, pie, area or scatter');
  const corner = at && rangeFor(at, 1, 1);
  if (at && !corner) throw new Error(`"${at}" is not a cell like H2`);
  return [
    ...pickSheet(sheet),
    `$range = $sheet.Range('${source}')`,
    // By default one empty column stays between the data and the chart.
    corner
      ? `$anchor = $sheet.Range('${corner}')`
      : '$anchor = $range.Cells.Item(1, 1).Offset(0, $range.Columns.Count + 1)',
    BEGIN_CHANGE,
    `$chart = $sheet.ChartObjects().Add($anchor.Left, $anchor.Top, ${CHART_SIZE}).Chart`,
    `$chart.ChartType = ${chartType}`,
    '$chart.SetSourceData($range)',
    ...(title ? ['$chart.HasTitle = $true', `$chart.ChartTitle.Text = ${psText(title)}`] : []),
    'Keep',
    `$title = ''`,
    'if ($chart.HasTitle) { $title = [string]$chart.ChartTitle.Text }',
    ...answerWith('chart', {
      sheet: '$sheet.Name',
      charts: '$sheet.ChartObjects().Count',
      chartType: '$chart.ChartType',
      title: '$title',
      series: '$chart.SeriesCollection().Count',
      saved: '$document.Saved',
    }),
  ];
}

function createSteps({ path, sheets }: RequestFor<'create'>): string[] {
  const names = sheetNames(sheets.map((name) => ({ name })));
  return [
    '$sheet = $document.Worksheets.Item(1)',
    ...names.flatMap((name, index) => [
      ...(index > 0 ? ['$sheet = $document.Worksheets.Add([System.Type]::Missing, $sheet)'] : []),
      `$sheet.Name = ${psText(name)}`,
      ...(isRtl(name) ? [FROM_RIGHT] : []),
    ]),
    '$document.Worksheets.Item(1).Activate()',
    `$document.SaveAs(${psText(path)}, ${XL.openXmlWorkbook})`,
    ...SHEET_NAMES,
    ...answerWith('create', { sheets: '$names', saved: '$document.Saved' }),
  ];
}

/** Saving under another format would rename the workbook that the person has open, so a copy of it goes into an Excel of our own. */
const OWN_COPY = [
  'if ($wasOpen) {',
  '  $path = Beside ([System.IO.Path]::GetFileName($path))',
  '  $document.SaveCopyAs($path)',
  '  Release $document',
  '  Release $app',
  ...indented(startOwn(EXCEL)),
  '  $document = $app.Workbooks.Open($path)',
  '}',
];

function saveSteps({ path, as, sheet }: RequestFor<'save'>): string[] {
  const format = saveFormat(as, 'excel');
  let write;
  // Under its own name, the person asks for their changes to be saved.
  if (as === path) write = ['$document.Save()'];
  else if (format === 'pdf') write = [`$document.ExportAsFixedFormat(${XL.pdf}, $target)`];
  // A plain copy keeps the format that the workbook has, which must be that of the new name.
  else if (format === 'xlsx' && /\.xlsx$/i.test(path)) write = ['$document.SaveCopyAs($target)'];
  else {
    write = [
      ...OWN_COPY,
      // A .csv file holds one sheet, the active one, which then gets the file's name.
      ...(format === 'csv' ? [...pickSheet(sheet), '$sheet.Activate()', '$only = $sheet.Name'] : []),
      `$document.SaveAs($target, ${format === 'csv' ? XL.csvUtf8 : XL.openXmlWorkbook})`,
    ];
  }
  return [
    `$target = ${psText(as)}`,
    `$only = ''`,
    ...SHEET_NAMES,
    ...write,
    ...answerWith('save', {
      sheet: '$only',
      sheets: '$names',
      ...SAVED_FILE,
    }),
  ];
}

function stepsFor(request: ExcelRequest): string[] {
  switch (request.action) {
    case 'read':
      return readSteps(request);
    case 'write':
      return writeSteps(request);
    case 'format':
      return formatSteps(request);
    case 'chart':
      return chartSteps(request);
    case 'create':
      return createSteps(request);
    case 'save':
      return saveSteps(request);
  }
}

/** Throws for a request that cannot be carried out. */
export function excelScript(request: ExcelRequest, answerPath: string): string {
  const steps = stepsFor(request);
  return documentScript(EXCEL, request, {
    answerPath,
    setUp: [
      '$sheet = $null',
      ...(request.action === 'read' || request.action === 'write' ? [...BLOCK, ...READ_GRID] : []),
    ],
    work: namingProtection('sheet', '$sheet.ProtectContents', steps),
    close: ['Release $sheet'],
  });
}
