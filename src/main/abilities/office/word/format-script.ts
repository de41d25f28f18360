// Changes the look of some words of an open Word document, or of all of them.
import type { TextFormat } from '../../documents/formats/word-letters.ts';
import { excelColor, indented, psText, psValue } from '../script/frame.ts';
import { BEGIN_CHANGE } from '../script/open-document.ts';
import { FIND_CHARS, SEARCH, searched } from './search-script.ts';
import { bothScripts, MIXED, NORMAL } from './text-script.ts';
import type { PlaceToFormat, RequestFor } from './word-actions.ts';

export const MAX_FORMATTED = 500;
const SIZE = { least: 4, most: 200 };
const HIGHLIGHT_YELLOW = 7;

export function refuseNoPlace({ find, all }: PlaceToFormat): void {
  if (!find && !all) throw new Error('give the text to "find" and format');
}

/** Throws for a look that is none. */
export function refuseNoFormat({ bold, italic, size, font, color, highlight }: TextFormat): void {
  if (size !== undefined && !(size >= SIZE.least && size <= SIZE.most))
    throw new Error(`size is a point size between ${SIZE.least} and ${SIZE.most}`);
  if (color && excelColor(color) === null) throw new Error(`"${color}" is not a colour like #C00000`);
  if (bold === undefined && italic === undefined && size === undefined && !font && !color && !highlight)
    throw new Error('say what to change: bold, italic, size, font, color or highlight');
}

function formatChanges(format: TextFormat): string[] {
  refuseNoFormat(format);
  const { bold, italic, size, font, color, highlight } = format;
  const changes: string[] = [];
  const change = (property: string, value: string) =>
    changes.push(...bothScripts('$hit.Font', property, value));
  if (bold !== undefined) change('Bold', String(Number(bold)));
  if (italic !== undefined) change('Italic', String(Number(italic)));
  if (size !== undefined) change('Size', psValue(size));
  if (font) change('Name', psText(font));
  if (color) changes.push(`$hit.Font.Color = LikeIn $hit.Font.Color ${excelColor(color)}`);
  if (highlight) changes.push(`$hit.HighlightColorIndex = ${HIGHLIGHT_YELLOW}`);
  return changes;
}

/** The size is that of most of the text, and titles stay larger by as much as they were. */
function formatAllSteps({ size, ...others }: TextFormat): string[] {
  refuseNoFormat({ size, ...others });
  const { bold, italic, font, color, highlight } = others;
  const hasOthers = [bold, italic].some((each) => each !== undefined) || font || color || highlight;
  const own = [
    `$usual = $document.Styles.Item(${NORMAL}).Font.Size`,
    'foreach ($each in $document.Paragraphs) {',
    '  $hit = $each.Range',
    '  $old = $hit.Font.Size',
    `  if ($old -eq ${MIXED}) { $old = $usual }`,
    `  $new = if ($old -gt $usual) { ${size} + $old - $usual } else { ${size} * $old / $usual }`,
    '  $new = [math]::Round($new * 2) / 2',
    ...indented(bothScripts('$hit.Font', 'Size', '$new')),
    '}',
  ];
  return [
    BEGIN_CHANGE,
    '$hit = $document.Content',
    ...(hasOthers ? formatChanges(others) : []),
    ...(size === undefined ? [] : own),
    'Keep',
    '$extra = @{ found = 1; missed = 0 }',
  ];
}

export function formatSteps({ find, all, ...format }: RequestFor<'format'>): string[] {
  refuseNoPlace({ find, all });
  if (!find) return formatAllSteps(format);
  const text = searched(find, `Word finds at most ${FIND_CHARS} characters at a time`);
  return [
    ...SEARCH,
    BEGIN_CHANGE,
    `$found = EachHit ${text} $false {`,
    `  if ($script:hits -gt ${MAX_FORMATTED}) { return }`,
    ...indented(formatChanges(format)),
    '}',
    'if ($found -gt 0) { Keep }',
    '$extra = @{ found = $found; missed = $missed }',
  ];
}
