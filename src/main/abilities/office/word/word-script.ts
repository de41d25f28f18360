// Builds the script that carries out one request in Word. Each ends by reading the document back.
import { fieldLines, psText, saveFormat } from '../script/frame.ts';
import {
  documentScript,
  namingProtection,
  NO_MACROS,
  type OfficeProgram,
  SAVED_FILE,
} from '../script/open-document.ts';
import { APPEND, appendSteps } from './append-script.ts';
import { formatSteps } from './format-script.ts';
import { PLACES } from './places-script.ts';
import { OTHER_STORIES, READ_TABLE, wordReadBack } from './read-script.ts';
import { PICTURES, removeSteps } from './remove-script.ts';
import { replaceSteps } from './replace-script.ts';
import { settleSteps } from './suggestions-script.ts';
import { swapSteps } from './swap-script.ts';
import { tableSteps } from './table-script.ts';
import type { RequestFor, WordRequest } from './word-actions.ts';

const WD = {
  pdf: 17,
  /** The weakest protection of a document, which allows all changes that are tracked. */
  onlyTracked: 0,
} as const;

const WORD: OfficeProgram = {
  progId: 'Word.Application',
  process: 'WINWORD',
  list: 'Documents',
  hide: ['$app.Visible = $false', '$app.DisplayAlerts = 0', NO_MACROS],
  show: ['$app.DisplayAlerts = -1', '$app.Visible = $true'],
  // Without a question about its format, and without a place among the recent files.
  openArguments: `$false, $readOnly, $false, $noPassword, '', $false, $noWritePassword`,
};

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
  const copy =
    format === 'pdf' ? [`[void](Call $document 'ExportAsFixedFormat' @($target, ${WD.pdf}))`] : COPY_DOCUMENT;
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
