// Builds the script that carries out one request in Excel. Each change is saved and read back by the same script.
import { clamp } from '../../../../shared/basics/numbers.ts';
import type { CellValue } from '../../documents/workbook/cells.ts';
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
import { normalRange, rangeFor } from '../script/ranges.ts';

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

export type ExcelRequest =
  | ({ action: 'read'; range?: string; maxRows?: number; maxColumns?: number } & OnSheet)
  | ({ action: 'write'; range: string; values: CellValue[][] } & OnSheet)
  | ({ action: 'format'; range: string } & CellFormat & OnSheet)
  | ({ action: 'chart'; range: string; type?: string; title?: string; at?: string } & OnSheet)
  | { action: 'create'; path: string; sheets: string[] }
  | { action: 'save'; path: string; as: string };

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
const MAX_NEW_SHEETS = 20;
const ROWS_READ = { usual: 200, most: 500 };
const COLUMNS_READ = { usual: 40, most: 60 };
/** Macros in a workbook that a script opens would run without a question. */
const NO_MACROS = 3;

/** Always an instance of its own, which the script quits at its end. */
const START_EXCEL = [
  '$excel = New-Object -ComObject Excel.Application',
  '$own = $true',
  '$excel.Visible = $false',
  '$excel.DisplayAlerts = $false',
  '$excel.ScreenUpdating = $false',
  `$excel.AutomationSecurity = ${NO_MACROS}`,
];

/** The workbook as it is open in the person's Excel, or else in an Excel of the script's own. */
function openWorkbook(path: string, isNew: boolean): string[] {
  if (isNew) {
    return [
      `if (Test-Path -LiteralPath ${psText(path)}) { throw 'that file already exists; open it instead of creating it' }`,
      ...START_EXCEL,
      '$workbook = $excel.Workbooks.Add()',
    ];
  }
  return [
    `$path = ${psText(path)}`,
    `$excel = Running 'Excel.Application'`,
    'if ($null -ne $excel) {',
    '  foreach ($open in $excel.Workbooks) { if (IsAt $open $path) { $workbook = $open } }',
    '}',
    '$wasOpen = $null -ne $workbook',
    'if (-not $wasOpen) {',
    '  Release $excel',
    ...indented(START_EXCEL),
    `  if (-not (Test-Path -LiteralPath $path)) { throw 'no such file' }`,
    '  $workbook = $excel.Workbooks.Open($path, 0, $false)',
    '}',
  ];
}

const CLOSE_WORKBOOK = [
  'if ($own) {',
  '  try { $workbook.Close($false) } catch { }',
  '  try { $excel.Quit() } catch { }',
  '}',
  'Release $sheet',
  'Release $workbook',
  'Release $excel',
];

function pickSheet(name?: string): string[] {
  if (!name) return ['$sheet = $workbook.ActiveSheet'];
  return [
    `foreach ($each in $workbook.Worksheets) { if ($each.Name -eq ${psText(name)}) { $sheet = $each } }`,
    `if ($null -eq $sheet) { throw ${psText(`no sheet called ${name}`)} }`,
  ];
}

/** Gives the values and the formulas of a range, row by row. */
const READ_GRID = [
  'function ReadGrid($range, $maxRows, $maxColumns) {',
  '  $rows = [System.Math]::Min($range.Rows.Count, $maxRows)',
  '  $columns = [System.Math]::Min($range.Columns.Count, $maxColumns)',
  '  $values = [System.Collections.ArrayList]::new()',
  '  $formulas = [System.Collections.ArrayList]::new()',
  '  for ($row = 1; $row -le $rows; $row++) {',
  '    $rowValues = [System.Collections.ArrayList]::new()',
  '    $rowFormulas = [System.Collections.ArrayList]::new()',
  '    for ($column = 1; $column -le $columns; $column++) {',
  '      $cell = $range.Cells.Item($row, $column)',
  '      [void]$rowValues.Add($cell.Value2)',
  '      $formula = [string]$cell.Formula',
  `      if (-not $formula.StartsWith('=')) { $formula = $null }`,
  '      [void]$rowFormulas.Add($formula)',
  '      Release $cell',
  '    }',
  '    [void]$values.Add($rowValues)',
  '    [void]$formulas.Add($rowFormulas)',
  '  }',
  '  @{ values = $values; formulas = $formulas }',
  '}',
];

const SHEET_NAMES = [
  '$names = [System.Collections.ArrayList]::new()',
  'foreach ($each in $workbook.Worksheets) { [void]$names.Add($each.Name) }',
];

/** The fields are PowerShell expressions. */
function answerWith(action: string, fields: Record<string, string>): string[] {
  const lines = Object.entries(fields).map(([name, value]) => `  ${name} = ${value}`);
  return ['Save @{', '  ok = $true', `  action = '${action}'`, ...lines, '  wasOpen = $wasOpen', '}'];
}

const ADDRESS = '$range.Address($false, $false)';

function rangeOr(text: string, example: string): string {
  const range = normalRange(text);
  if (!range) throw new Error(`"${text}" is not a cell range like ${example}`);
  return range;
}

function readSteps({ sheet, range, maxRows, maxColumns }: RequestFor<'read'>): string[] {
  const rows = clamp(Math.round(maxRows ?? ROWS_READ.usual), 1, ROWS_READ.most);
  const columns = clamp(Math.round(maxColumns ?? COLUMNS_READ.usual), 1, COLUMNS_READ.most);
  return [
    ...pickSheet(sheet),
    range ? `$range = $sheet.Range('${rangeOr(range, 'B2:F40')}')` : '$range = $sheet.UsedRange',
    `$grid = ReadGrid $range ${rows} ${columns}`,
    ...SHEET_NAMES,
    ...answerWith('read', {
      sheet: '$sheet.Name',
      sheets: '$names',
      address: ADDRESS,
      used: '$sheet.UsedRange.Address($false, $false)',
      values: '$grid.values',
      formulas: '$grid.formulas',
    }),
  ];
}

/**
 * Only a cell that is formatted as text keeps a text as it is, and it would keep a formula or a number as mere text.
 * A row gives null past its end, which empties the cells there.
 */
const WRITE_ROW = [
  'function WriteRow($row, $width, $values) {',
  '  for ($column = 1; $column -le $width; $column++) {',
  '    $value = $values[$column - 1]',
  `    $isFormula = $value -is [string] -and $value -like '=*'`,
  '    $cell = $range.Cells.Item($row, $column)',
  `    if ($value -is [string] -and -not $isFormula) { $cell.NumberFormat = '@' }`,
  `    elseif ($null -ne $value -and $cell.NumberFormat -eq '@') { $cell.NumberFormat = 'General' }`,
  '    if ($isFormula) { $cell.Formula = $value } else { $cell.Value2 = $value }',
  '    Release $cell',
  '  }',
  '}',
];

function writeSteps({ sheet, range, values }: RequestFor<'write'>): string[] {
  const width = values.reduce((widest, row) => Math.max(widest, row.length), 0);
  if (width === 0) throw new Error('give "values" as rows of cells, like [["Name","Total"],["Acme",420]]');
  if (values.length * width > MAX_CELLS) throw new Error(`at most ${MAX_CELLS} cells in one write`);
  const target = rangeFor(range, values.length, width);
  if (!target) throw new Error(`"${range}" is not a cell like B2`);
  return [
    ...pickSheet(sheet),
    `$range = $sheet.Range('${target}')`,
    ...values.map((row, down) => `WriteRow ${down + 1} ${width} ${psValue(row)}`),
    '$excel.Calculate()',
    '$workbook.Save()',
    `$grid = ReadGrid $range ${values.length} ${width}`,
    ...answerWith('write', {
      sheet: '$sheet.Name',
      address: ADDRESS,
      values: '$grid.values',
      formulas: '$grid.formulas',
      saved: '$workbook.Saved',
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
    ...formatChanges(request),
    '$workbook.Save()',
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
      saved: '$workbook.Saved',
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
    `$chart = $sheet.ChartObjects().Add($anchor.Left, $anchor.Top, ${CHART_SIZE}).Chart`,
    `$chart.ChartType = ${chartType}`,
    '$chart.SetSourceData($range)',
    ...(title ? ['$chart.HasTitle = $true', `$chart.ChartTitle.Text = ${psText(title)}`] : []),
    '$workbook.Save()',
    `$title = ''`,
    'if ($chart.HasTitle) { $title = [string]$chart.ChartTitle.Text }',
    ...answerWith('chart', {
      sheet: '$sheet.Name',
      charts: '$sheet.ChartObjects().Count',
      chartType: '$chart.ChartType',
      title: '$title',
      series: '$chart.SeriesCollection().Count',
      saved: '$workbook.Saved',
    }),
  ];
}

function createSteps({ path, sheets }: RequestFor<'create'>): string[] {
  const [first, ...others] = sheets
    .map((name) => name.trim())
    .filter(Boolean)
    .slice(0, MAX_NEW_SHEETS);
  return [
    '$sheet = $workbook.Worksheets.Item(1)',
    ...(first ? [`$sheet.Name = ${psText(first)}`] : []),
    ...others.flatMap((name) => [
      '$last = $workbook.Worksheets.Item($workbook.Worksheets.Count)',
      '$added = $workbook.Worksheets.Add([System.Type]::Missing, $last)',
      `$added.Name = ${psText(name)}`,
    ]),
    `$workbook.SaveAs(${psText(path)}, ${XL.openXmlWorkbook})`,
    ...SHEET_NAMES,
    ...answerWith('create', { sheets: '$names', saved: '$workbook.Saved' }),
  ];
}

/** Through a new workbook that holds copies of the sheets, so that the one that is open keeps its name and format. */
function saveCopyOf(sheets: string, format: number): string[] {
  return [
    '$alerts = $excel.DisplayAlerts',
    '$excel.DisplayAlerts = $false',
    'try {',
    `  ${sheets}.Copy()`,
    '  $copy = $excel.ActiveWorkbook',
    `  try { $copy.SaveAs($target, ${format}) } finally { $copy.Close($false); Release $copy }`,
    '} finally {',
    '  $excel.DisplayAlerts = $alerts',
    '}',
  ];
}

function saveSteps({ path, as }: RequestFor<'save'>): string[] {
  const format = saveFormat(as, 'excel');
  let write;
  if (format === 'pdf') write = [`$workbook.ExportAsFixedFormat(${XL.pdf}, $target)`];
  else if (format === 'csv') write = saveCopyOf('$sheet', XL.csvUtf8);
  // A plain copy keeps the format that the workbook has, which must be that of the new name.
  else if (/\.xlsx$/i.test(path)) write = ['$workbook.SaveCopyAs($target)'];
  else write = saveCopyOf('$workbook.Worksheets', XL.openXmlWorkbook);
  return [
    '$sheet = $workbook.ActiveSheet',
    `$target = ${psText(as)}`,
    ...write,
    ...answerWith('save', {
      as: '$target',
      exists: '(Test-Path -LiteralPath $target)',
      bytes: '(Get-Item -LiteralPath $target).Length',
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
  return officeScript({
    answerPath,
    setUp: [
      '$sheet = $null',
      '$workbook = $null',
      '$excel = $null',
      '$own = $false',
      '$wasOpen = $false',
      ...IS_AT,
      ...(request.action === 'read' || request.action === 'write' ? READ_GRID : []),
      ...(request.action === 'write' ? WRITE_ROW : []),
    ],
    work: [...openWorkbook(request.path, request.action === 'create'), ...steps],
    close: CLOSE_WORKBOOK,
  });
}
