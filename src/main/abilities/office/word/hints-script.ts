// Fills the fields of a form in an open Word document that still show their hint. They take a text as if somebody typed
// there; written over like other text, it would keep the look of the hint. In a document's own file
// `documents/formats/word-leftovers.ts` does the same.

const WD = {
  /** It also takes what its list does not have. */
  comboBox: 3,
  dropDownList: 4,
} as const;

export const HINTS = [
  // Word has no such fields in the oldest documents.
  'function HintsIn($range) {',
  '  try { $range.ContentControls | Where-Object { $_.ShowingPlaceholderText } } catch { }',
  '}',
  'function FillField($field, $text) {',
  "  if ($text.Trim() -eq '') { $field.Delete($true); return }",
  `  if ($field.Type -eq ${WD.dropDownList}) {`,
  '    $choice = @($field.DropdownListEntries | Where-Object { $_.Text -eq $text })',
  '    if ($choice.Count -gt 0) { $choice[0].Select(); return }',
  `    $field.Type = ${WD.comboBox}`,
  '  }',
  '  $field.Range.Text = $text',
  '}',
  // For a whole cell.
  'function TypeInto($range, $text) {',
  '  $words = $range.Text.TrimEnd("`r", "`a")',
  '  $fields = @(HintsIn $range | Where-Object { $_.Range.Text -eq $words })',
  '  if ($fields.Count -eq 1) { FillField $fields[0] $text } else { $range.Text = $text }',
  '}',
  // For some words of a hint. Says whether they are that.
  'function FillsHint($hit, $text) {',
  '  $field = $hit.ParentContentControl',
  '  if ($null -eq $field -or -not $field.ShowingPlaceholderText) { return $false }',
  '  $hint = $field.Range.Text',
  '  $from = $hit.Start - $field.Range.Start',
  '  $behind = $hint.Substring($from + $hit.End - $hit.Start)',
  '  FillField $field ($hint.Substring(0, $from) + $text + $behind)',
  // The search goes on behind it.
  '  try { $hit.Start = $field.Range.End } catch { }',
  '  $true',
  '}',
];
