// Replaces text in an open Word document, or fills one cell of a table.
import { runsFromRight } from '../../documents/formats/word-direction.ts';
import type { TableCell } from '../../documents/formats/word-places.ts';
import { changesBetween, type TextChange } from '../../documents/formats/word-changes.ts';
import { indented, psText, psValue } from '../script/frame.ts';
import { BEGIN_CHANGE } from '../script/open-document.ts';
import { HINTS } from './hints-script.ts';
import { cellWith, ONE_CELL } from './places-script.ts';
import { FIND_CHARS, SEARCH, searched, STOP_AT_END } from './search-script.ts';
import { directionOf, inOneParagraph } from './text-script.ts';
import type { RequestFor } from './word-actions.ts';

const REPLACE_ALL = 2;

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

/**
 * An Arabic text in the place of an English one, or the other way round, turns its paragraph, unless that goes on as before
 * around it. Tables keep their shape. In a document's own file `documents/formats/word-edit.ts` does the same.
 */
const turnTo = (fromRight: boolean, direction: number) => [
  '$turn = {',
  "  $around = $hit.Paragraphs.Item(1).Range.Text.Replace($written, '')",
  "  $letters = [regex]::Matches($around, '\\p{L}').Count",
  "  $isArabic = [regex]::Matches($around, '\\p{IsArabic}').Count -ge 0.3 * $letters",
  `  $turns = $letters -eq 0 -or $isArabic -eq ${psValue(fromRight)}`,
  `  if ($turns -and $hit.Tables.Count -eq 0) { $hit.ParagraphFormat.ReadingOrder = ${direction} }`,
  '}',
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

/** A text box goes with the last of its words. */
const BOXES = [
  'function HasWords($shape) {',
  "  try { $shape.TextFrame.HasText -and $shape.TextFrame.TextRange.Text.Trim() -ne '' } catch { $false }",
  '}',
  'function FilledBoxes { foreach ($shape in $document.Shapes) { if (HasWords $shape) { $shape } } }',
];

export function replaceSteps({ find, replace, matchCase, cell }: RequestFor<'replace'>): string[] {
  if (!find && cell) return fillSteps(cell, replace);
  if (!find) throw new Error('give the text to "find"');
  const tooLong = `Word finds and replaces at most ${FIND_CHARS} characters at a time; split it`;
  const to = searched(replace, tooLong);
  const fromRight = runsFromRight(replace);
  const turns = fromRight !== undefined && runsFromRight(find) === !fromRight;
  const options = [
    '$text',
    '$matchCase',
    '$false', // whole words
    '$false', // wildcards
    '$false', // words that sound alike
    '$false', // all forms of a word
    '$true', // forward
    STOP_AT_END,
    '$false', // by format
    to,
    REPLACE_ALL,
  ];
  return [
    ...SEARCH,
    ...HINTS,
    ...(cell ? [...ONE_CELL, `$only = ${cellWith(cell)}`] : ['$only = $null']),
    `$asked = ${psText(find)}`,
    `$written = ${psText(inParagraphs(replace))}`,
    `$words = ConvertFrom-Json ${psText(JSON.stringify(changedWords(find, replace)))}`,
    `$matchCase = ${psValue(matchCase ?? true)}`,
    `$text = ${searched(find, tooLong)}`,
    '$found = EachHit $text $matchCase',
    ...(matchCase === undefined
      ? ['if ($found -eq 0) { $matchCase = $false; $found = EachHit $text $matchCase }']
      : []),
    // A tab reads as a space.
    'if ($found -eq 0 -and $words) {',
    "  $spaced = $text.Replace(' ', '^w')",
    '  try { $found = EachHit $spaced $matchCase } catch { $found = 0 }',
    '  if ($found -gt 0) { $text = $spaced }',
    '}',
    // Counted first, since the new text may say the same.
    '$others = if ($matchCase) { (EachHit $text $false) - $found } else { 0 }',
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
    ...indented(
      turns ? [...turnTo(fromRight, directionOf(replace)), `[void](EachHit ${to} $true $turn)`] : [],
    ),
    '  foreach ($box in $boxes) { if (-not (HasWords $box)) { $box.Delete() } }',
    '  Keep',
    '}',
    '$left = EachHit $text $matchCase',
    '$extra = @{ found = $found; left = $left; others = $others; missed = $missed }',
  ];
}
