// Lists that a server hands out page by page.
import { asRecord, asString, isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';

const MAX_PAGES = 20;

/** All entries under `key`. `ask` gets the cursor of the page, which the first has not. */
export async function readPages(
  key: string,
  ask: (cursor: string | undefined) => Promise<unknown>,
): Promise<UnknownRecord[]> {
  const entries: UnknownRecord[] = [];
  let cursor: string | undefined;
  for (let page = 0; page < MAX_PAGES; page++) {
    const answer = asRecord(await ask(cursor));
    const listed = answer[key];
    if (Array.isArray(listed)) entries.push(...listed.filter(isRecord));
    cursor = asString(answer.nextCursor) || undefined;
    if (!cursor) break;
  }
  return entries;
}
