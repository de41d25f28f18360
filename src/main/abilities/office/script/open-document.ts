// Opens the document or workbook that a request names: as it is open before the person, or else in a hidden Word or
// Excel of the script's own. `$app` is the program then, and `$document` what is open in it.
import { indented, officeScript, psText, type ScriptParts } from './frame.ts';

/** Macros of what a script opens would run without a question. */
export const NO_MACROS = '$app.AutomationSecurity = 3';

export interface OfficeProgram {
  progId: string;
  /** The name of its process. */
  process: string;
  list: 'Documents' | 'Workbooks';
  /** For one that nobody sees, and could answer. */
  hide: readonly string[];
  /** Hands it over to the person. */
  show: readonly string[];
  /** Of its `Open`, after the path. They may use `$readOnly`, `$noPassword` and `$noWritePassword`. */
  openArguments: string;
}

/** What is asked of a document. "save" writes it to `as`, which may be its own place. */
interface DocumentRequest {
  action: string;
  path: string;
  as?: string;
}

/** The file beside its answer in which a script leaves the ids of what it has started. */
export const STARTED = 'started.txt';

/** The person's Word or Excel answers nobody while they type in a cell or a dialog is open. */
const PATIENCE = { rounds: 20, ms: 500 };

/** Finds what the person has open, and tells its place on this computer. */
export const OPEN_BEFORE_PERSON = [
  // Only one that the person sees. Another script's own may end at any moment.
  'function Running($progId) {',
  '  try { $running = [System.Runtime.InteropServices.Marshal]::GetActiveObject($progId) } catch { return }',
  '  for ($round = 1; ; $round++) {',
  '    try {',
  '      if ($running.Visible) { return $running }',
  '      Release $running',
  '      return',
  '    } catch {',
  `      if ($round -ge ${PATIENCE.rounds}) { throw }`,
  `      Start-Sleep -Milliseconds ${PATIENCE.ms}`,
  '    }',
  '  }',
  '}',
  // What lies in a synced folder is open under its web address. A folder may hold only a part of its library.
  'function LocalPath($address) {',
  `  if ($address -notlike 'http*') { return $address }`,
  '  $address = [uri]::UnescapeDataString($address)',
  String.raw`  foreach ($key in Get-ChildItem 'HKCU:\Software\SyncEngines\Providers\OneDrive' -ErrorAction Ignore) {`,
  `    $library = [uri]::UnescapeDataString([string]$key.GetValue('UrlNamespace')).TrimEnd('/') + '/'`,
  '    if (-not $address.StartsWith($library, [System.StringComparison]::OrdinalIgnoreCase)) { continue }',
  `    $way = $address.Substring($library.Length) -split '/'`,
  '    for ($first = 0; $first -lt $way.Count; $first++) {',
  `      $local = (@($key.GetValue('MountPoint')) + $way[$first..($way.Count - 1)]) -join '\\'`,
  '      if (Test-Path -LiteralPath $local) { return $local }',
  '    }',
  '  }',
  '}',
];

const FUNCTIONS = [
  ...OPEN_BEFORE_PERSON,
  'function Beside($name) { Join-Path (Split-Path -LiteralPath $answerPath) $name }',
  'function StartOwn($progId, $process) {',
  '  $before = @(Get-Process -Name $process -ErrorAction Ignore | ForEach-Object { $_.Id })',
  '  $started = New-Object -ComObject $progId',
  '  $ids = Get-Process -Name $process -ErrorAction Ignore | ForEach-Object { $_.Id }',
  '  $new = @($ids | Where-Object { $before -notcontains $_ })',
  `  [System.IO.File]::WriteAllLines((Beside '${STARTED}'), [string[]]$new)`,
  '  $started',
  '}',
  // An encrypted document is no longer the ZIP file that its name promises.
  'function IsEncrypted($path) {',
  `  if ($path -notmatch '\\.(docx|xls[xm])$') { return $false }`,
  `  try { $file = [System.IO.File]::Open($path, 'Open', 'Read', 'ReadWrite') } catch { return $false }`,
  '  try { $file.ReadByte() -eq 0xD0 } finally { $file.Close() }',
  '}',
  // Where Office has registered its .NET types, PowerShell takes its objects for them, and would refuse an argument
  // that is not handed over by reference.
  'function Call($object, $method, $arguments) {',
  `  $object.GetType().InvokeMember($method, 'InvokeMethod', $null, $object, $arguments)`,
  '}',
  // Then it also refuses a number that such a type has no name for, as most colours are.
  'function LikeIn($current, $number) {',
  '  if ($current -is [enum]) { [enum]::ToObject($current.GetType(), $number) } else { $number }',
  '}',
  // With changes of the person's own in it, the document stays unsaved: those are theirs to keep or to drop.
  'function Keep {',
  '  if (-not $hadEdits) { $document.Save() }',
  '  $script:mayHaveChanged = $true',
  '}',
];

/** Before the first change: half of it would stay in a document that is open before the person. */
export const BEGIN_CHANGE = '$mayHaveChanged = $wasOpen';

const SET_UP = [
  '$app = $null',
  '$document = $null',
  '$own = $false',
  '$wasOpen = $false',
  '$hadEdits = $false',
  ...FUNCTIONS,
];

/** Starts a program of the script's own. `documentScript` ends it. */
export function startOwn({ progId, process, hide }: OfficeProgram): string[] {
  return [`$app = StartOwn '${progId}' '${process}'`, '$own = $true', ...hide];
}

function openDocument(program: OfficeProgram, { action, path, as }: DocumentRequest): string[] {
  const { progId, list, openArguments } = program;
  const onlyReads = action === 'read' || (action === 'save' && as !== path);
  if (action === 'create') {
    return [
      `$path = ${psText(path)}`,
      `if (Test-Path -LiteralPath $path) { throw 'that file already exists; open it instead of creating it' }`,
      ...startOwn(program),
      `$document = $app.${list}.Add()`,
    ];
  }
  return [
    `$path = ${psText(path)}`,
    `$app = Running '${progId}'`,
    'if ($null -ne $app) {',
    `  foreach ($each in $app.${list}) { if ((LocalPath $each.FullName) -eq $path) { $document = $each } }`,
    '}',
    '$wasOpen = $null -ne $document',
    'if ($wasOpen) {',
    '  $hadEdits = -not $document.Saved',
    '} else {',
    `  if (-not (Test-Path -LiteralPath $path)) { throw 'no such file' }`,
    '  Release $app',
    ...indented(startOwn(program)),
    `  $readOnly = $${onlyReads}`,
    // A wrong one makes Office refuse where it would ask for the right one. Without protection it means nothing.
    `  $noPassword = 'none'`,
    `  $noWritePassword = ${onlyReads ? '[System.Type]::Missing' : '$noPassword'}`,
    '  try {',
    `    $document = $app.${list}.Open($path, ${openArguments})`,
    '  } catch {',
    `    if (IsEncrypted $path) { throw 'it is protected by a password. Ask the person to open it, and try again while it is open' }`,
    '    throw',
    '  }',
    '}',
    ...(onlyReads ? [] : [`if ($document.ReadOnly) { throw 'it can only be opened read-only' }`]),
  ];
}

/** Office itself gives no reason, or only a number, when a protection refuses a change. By now it may not answer either. */
export function namingProtection(
  what: 'document' | 'sheet',
  isProtected: string,
  steps: readonly string[],
): string[] {
  return [
    'try {',
    ...indented(steps),
    '} catch {',
    '  $reason = $_.Exception.Message',
    '  try {',
    `    if (${isProtected}) { $reason += '. The ${what} is protected: ask the person to lift that' }`,
    '  } catch { }',
    '  throw $reason',
    '}',
  ];
}

/** A person may have opened something of theirs in the script's own program, which then stays, and shows itself. */
function closeDocument({ list, show }: OfficeProgram): string[] {
  return [
    'if ($own) {',
    '  try {',
    `    if ($null -ne $document -and ($document.Saved -or -not $app.Visible)) { [void](Call $document 'Close' @($false)) }`,
    '  } catch { }',
    '  try {',
    `    if ($app.${list}.Count -eq 0) { [void](Call $app 'Quit' @()) } else {`,
    ...indented(indented(indented(show))),
    '    }',
    '  } catch { }',
    '}',
    'Release $document',
    'Release $app',
  ];
}

/** What `work` saved as `$target`, for its answer. */
export const SAVED_FILE = {
  as: '$target',
  exists: '(Test-Path -LiteralPath $target)',
  bytes: '(Get-Item -LiteralPath $target).Length',
};

/** A script that works in one document. Its parts come in between those that open it and let go of it. */
export function documentScript(
  program: OfficeProgram,
  request: DocumentRequest,
  { answerPath, setUp, work, close }: ScriptParts,
): string {
  return officeScript({
    answerPath,
    setUp: [...SET_UP, ...setUp],
    work: [...openDocument(program, request), ...work],
    close: [...close, ...closeDocument(program)],
  });
}
