// Accepts or rejects what people suggest in an open Word document: its tracked changes. In a document's own file
// `documents/formats/word-suggestions.ts` does the same.
import type { SuggestionsToSettle } from '../../documents/formats/word-suggestions.ts';
import { counted, listInWords } from '../../../../shared/text/strings.ts';
import { psText } from '../script/frame.ts';
import { BEGIN_CHANGE } from '../script/open-document.ts';

/** What the same person changes right behind goes with it: a word in the place of another is one suggestion. */
const SUGGESTIONS = [
  'function SuggestedIn($story) {',
  '  $last = $null',
  '  foreach ($each in $story.Revisions) {',
  '    $range = $each.Range',
  '    if ($null -eq $last -or $last.author -ne $each.Author -or $range.Start -gt $last.end) {',
  '      $last = @{ author = $each.Author; parts = [System.Collections.ArrayList]::new(); words = @() }',
  '      [void]$suggestions.Add($last)',
  '    }',
  '    [void]$last.parts.Add($each)',
  '    $last.words += Words $range.Text',
  '    $last.end = $range.End',
  '  }',
  '}',
  'function Suggestions {',
  '  $suggestions = [System.Collections.ArrayList]::new()',
  '  SuggestedIn $document.Content',
  '  try { EachOtherStory { SuggestedIn $story } } catch { }',
  '  $suggestions',
  '}',
  'function AuthorNamed($name, $all) {',
  '  $authors = @($all | ForEach-Object { $_.author } | Select-Object -Unique)',
  '  $words = Words $name',
  '  $exact = @($authors | Where-Object { (Words $_) -eq $words })',
  '  if ($exact.Count -gt 0) { return $exact[0] }',
  '  $found = @($authors | Where-Object { " $(Words $_) ".Contains(" $words ") })',
  `  if ($found.Count -eq 1) { return $found[0] }`,
  `  if ($found.Count -gt 1) { throw ('"{0}" may be {1}: say who' -f $name, ($found -join ' or ')) }`,
  `  throw ('nobody called "{0}" suggests anything there, only {1}' -f $name, ($authors -join ', '))`,
  '}',
  'function Meant {',
  '  $input | Where-Object {',
  `    ($null -eq $whose -or $_.author -eq $whose) -and @($_.words | Where-Object { " $_ ".Contains($find) }).Count -gt 0`,
  '  }',
  '}',
];

export function settleSteps({ accept, author, find }: SuggestionsToSettle): string[] {
  return [
    ...SUGGESTIONS,
    // Word lists only those that it shows.
    'if ($null -ne $markup) { $markup.Markup = 2 }',
    '$all = @(Suggestions)',
    `if ($all.Count -eq 0) { throw 'nobody suggests a change in that document' }`,
    `$whose = ${author ? `AuthorNamed ${psText(author)} $all` : '$null'}`,
    `$find = ${find ? `" $(Words ${psText(find)}) "` : "''"}`,
    '$meant = @($all | Meant)',
    `if ($meant.Count -eq 0) { throw 'no suggestion there has these words' }`,
    BEGIN_CHANGE,
    // From the end, since each is gone once it is settled. With one half of a move the other goes too.
    'for ($at = $meant.Count - 1; $at -ge 0; $at--) {',
    '  $parts = $meant[$at].parts',
    '  for ($part = $parts.Count - 1; $part -ge 0; $part--) {',
    `    try { [void]$parts[$part].${accept ? 'Accept' : 'Reject'}() } catch { }`,
    '  }',
    '}',
    'Keep',
    '$rest = @(Suggestions)',
    '$left = @($rest | Group-Object { $_.author } | ForEach-Object { , @($_.Name, $_.Count) })',
    '$extra = @{ settled = $meant.Count; unsettled = @($rest | Meant).Count; left = $left }',
    'if ($null -ne $markup) { $markup.Markup = 0 }',
  ];
}

/** `left` tells who still suggests how much. */
export function settledClaim(
  action: string,
  count: number,
  left: readonly (readonly [author: string, count: number])[],
): string {
  const rest = left.map(([author, own]) => `${own} by ${author || 'somebody'}`);
  const still = rest.length > 0 ? `, and still open are ${listInWords(rest)}` : ', and none is left';
  return `${counted(count, 'suggestion')} ${count === 1 ? 'was' : 'were'} ${action}ed${still}`;
}
