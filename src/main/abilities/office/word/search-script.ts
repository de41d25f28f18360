// Finds a text in all of an open Word document, or in one cell of it.
import { psText } from '../script/frame.ts';
import { COLLAPSE_END, inOneParagraph, partOf } from './text-script.ts';

/** Word's search goes round in circles in some tables. */
const MAX_HITS = 5000;
export const FIND_CHARS = 255;
/** A search that does not begin anew at the top. */
export const STOP_AT_END = 0;

/** A text as Word's search takes it, which gives "^" a meaning of its own. Behind a blank line a paragraph begins. */
export function searched(text: string, tooLong: string): string {
  const marked = text.replaceAll('^', '^^').replace(/(?:\r?\n){2,}/g, '^p');
  const written = inOneParagraph(marked).replaceAll('\v', '^l');
  if (written.length > FIND_CHARS) throw new Error(tooLong);
  return psText(written);
}

/** Finds as Word does, which takes a curly apostrophe for a plain one, and a space for one that does not break. */
export const SEARCH = [
  'function EachStory($work) {',
  '  if ($null -ne $only) {',
  `    $story = ${partOf('$only.range.Start', '$only.range.End')}`,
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
  `    $find.Wrap = ${STOP_AT_END}`,
  // Each hit becomes the range itself.
  `    while ($script:hits -lt ${MAX_HITS} -and $find.Execute()) {`,
  // A search goes on behind its range.
  '      if ($null -ne $only -and $hit.Start -ge $only.range.End) { break }',
  '      $script:hits++',
  '      if ($null -ne $change) { & $change }',
  `      [void]$hit.Collapse(${COLLAPSE_END})`,
  '    }',
  '  }',
  '  $script:hits',
  '}',
];
