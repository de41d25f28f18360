// A list item that people read, with its record behind it in a comment for the program.
import { isRecord, parseJson, type UnknownRecord } from '../../../../shared/basics/records.ts';

const OPENING = '<!-- ';
const CLOSING = ' -->';

/** The markers are escaped inside the JSON, so that no text of the record can end the comment or open another. */
export function commentFor(record: object): string {
  const json = JSON.stringify(record).replaceAll('-->', '--\\u003e').replaceAll('<!--', '\\u003c!--');
  return `${OPENING}${json}${CLOSING}`;
}

export function readComment(line: string): UnknownRecord | null {
  const start = line.lastIndexOf(OPENING);
  if (start < 0 || !line.endsWith(CLOSING)) return null;
  const record = parseJson(line.slice(start + OPENING.length, -CLOSING.length));
  return isRecord(record) ? record : null;
}
