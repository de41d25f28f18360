// Adds paragraphs to an open Word document, each with a look of its own or that of its neighbours.
import { indented, psText } from '../script/frame.ts';
import { BEGIN_CHANGE } from '../script/open-document.ts';
import { paragraphWith } from './places-script.ts';
import {
  atCursor,
  bothScripts,
  COLLAPSE_END,
  directionOf,
  inOneParagraph,
  MIXED,
  NORMAL,
  partOf,
  wordStyle,
} from './text-script.ts';
import type { RequestFor, WordParagraph } from './word-actions.ts';

export const WHICH_PARAGRAPHS = 'give "paragraphs": [{ "text": "…", "style"?: "Heading 1" }]';

/** The usual format of a Word document. */
const DOCUMENT_DEFAULT = 16;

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
  `    ${partOf('$model.start', '$model.end')}.Select()`,
  '    $selection.CopyFormat()',
  `    ${partOf('$parts[$number].start', '$parts[$number].end')}.Select()`,
  '    $selection.PasteFormat()',
  '  }',
  '}',
];

/** Without a style, the text goes on as when a person presses Enter: a list goes on, and a heading is followed by text. */
export const APPEND = [
  ...LIKE_PARTS,
  // Where new paragraphs begin. Without it, that is the end.
  '$at = $null',
  '$new = [System.Collections.ArrayList]::new()',
  'function Append($text, $style, $like, $bold, $direction) {',
  '  $end = $document.Content',
  `  if ($end.Text.Trim() -ne '') {`,
  '    $above = $document.Paragraphs.Last',
  `    if ($null -ne $at) { $above = ${partOf('$at', '$at')}.Paragraphs.Item(1) }`,
  '    if ($null -eq $style -and $null -eq $like) {',
  '      $next = $above.Style.NextParagraphStyle.NameLocal',
  '      if ($next -ne $above.Style.NameLocal) { $style = $next }',
  '      elseif ($text.Contains("`t") -and $above.Range.Text.Contains("`t")) { $like = @{ range = $above.Range } }',
  `      if ($null -eq $like -and $null -eq $bold -and $above.Range.Font.Bold -eq ${MIXED}) { $bold = 0 }`,
  '    }',
  '    Release $above',
  '    if ($null -eq $at) {',
  `      $end.Collapse(${COLLAPSE_END})`,
  '      $end.InsertParagraphAfter()',
  '      $end = $document.Content',
  '    } else {',
  `      $end = ${partOf('$at', '$at')}`,
  // The range then goes on to where the new paragraph begins.
  '      $end.InsertParagraphAfter()',
  '    }',
  '  }',
  `  $end.Collapse(${COLLAPSE_END})`,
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
  // The style of text below a heading that is new as well: a list above does not go on there.
  'function BelowHeading {',
  `  if (${partOf('$at', '$at')}.ListFormat.ListString -ne '') { ${NORMAL} }`,
  '}',
];

const HEADING = /^\s*(?:heading|title|subtitle)/i;

function appendParagraphs(given: readonly WordParagraph[], after?: string): string[] {
  const paragraphs = given.filter(({ text }) => text);
  if (paragraphs.length === 0) throw new Error(WHICH_PARAGRAPHS);
  // They are found before anything is added that may say the same.
  const places = paragraphs.flatMap(({ like }, index) =>
    like ? [`$like${index} = ${paragraphWith(like)}`] : [],
  );
  const lookOf = ({ style, like }: WordParagraph, index: number) => {
    if (like) return '$null';
    if (style) return String(wordStyle(style));
    const before = paragraphs.slice(0, index).findLast((each) => each.style)?.style ?? '';
    return after && HEADING.test(before) ? 'BelowHeading' : '$null';
  };
  const added = paragraphs.map((each, index) => {
    const { text, like, bold } = each;
    const model = like ? `$like${index}` : '$null';
    const weight = bold === undefined ? '$null' : `(${Number(bold)})`;
    return `Append ${psText(inOneParagraph(text))} (${lookOf(each, index)}) ${model} ${weight} (${directionOf(text)})`;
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
export function appendSteps({ action, path, paragraphs, after }: RequestFor<'append' | 'create'>): string[] {
  return [
    ...appendParagraphs(paragraphs, after),
    ...(action === 'create'
      ? [
          `[void](Call $document 'SaveAs2' @(${psText(path)}, ${DOCUMENT_DEFAULT}))`,
          '$mayHaveChanged = $true',
        ]
      : ['Keep']),
    '$added = [System.Collections.ArrayList]::new()',
    'foreach ($each in $new) { [void]$added.Add($each.Text) }',
    '$extra = @{ added = $added }',
  ];
}
