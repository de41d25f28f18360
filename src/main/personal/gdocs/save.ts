// Saves Markdown as a Google Doc, or at the end of one, and reads it back.
import { asRecord, asString, parseJson } from '../../../shared/basics/records.ts';
import { utcDayKey } from '../../../shared/basics/time.ts';
import { GDOCS_TEXT, type SaveOutcome } from '../../../shared/gdocs/outcome.ts';
import { isSameName } from '../../../shared/language/names.ts';
import { said } from '../../../shared/language/said.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import type { ServiceCallResult } from '../../abilities/connections/calls/service-call.ts';
import { holds } from '../../abilities/connections/services/texts.ts';
import { DOC_READ_FIELDS, docEndIndex, docText } from '../../abilities/services/formats/google-files.ts';
import { documentLink } from '../../abilities/services/google/docs.ts';
import { convertForDoc } from './convert.ts';
import { docNamed, linkedDoc, readDoc, UNTITLED } from './find.ts';
import { askGoogle, callGoogle, guarded, Refused } from './google-calls.ts';
import { DOC_CHECK_FIELDS, docOutline } from './outline.ts';

const MAX_TITLE = 300;

export interface DocSave {
  markdown: string;
  /** Taken from the text when it is left out. */
  title?: string;
  /** The link or the id of a document to add to. */
  document?: string;
  /** Adds to the document that has this very title, if there is one. */
  append?: boolean;
}

/** A document that is there already, which the text is added to. */
async function targetOf({ document, append }: DocSave, title: string, signal?: AbortSignal) {
  if (document) return linkedDoc(document);
  if (!append || !title) return undefined;
  const doc = await docNamed(title, signal);
  return doc && isSameName(doc.name, title) ? doc.id : undefined;
}

async function createDoc(title: string, signal?: AbortSignal): Promise<string> {
  const request = { api: 'docs', method: 'POST', path: '/documents', body: { title } } as const;
  const id = asString(asRecord((await askGoogle(request, GDOCS_TEXT.failed, signal)).body).documentId);
  if (id) return id;
  throw new Refused({ reason: 'failed', message: GDOCS_TEXT.failed });
}

/** The document as it is now; undefined when it cannot be had. With its formatting if that is not too much. */
async function readBack(id: string, signal?: AbortSignal): Promise<unknown> {
  const path = `/documents/${id}`;
  const isUsable = (answer: ServiceCallResult | null) => answer?.ok && !answer.truncated;
  for (const fields of [DOC_CHECK_FIELDS, DOC_READ_FIELDS]) {
    const answer = await callGoogle({ api: 'docs', path, query: { fields } }, signal).catch(
      (error: unknown) => {
        if (error instanceof Refused) throw error;
        return null;
      },
    );
    if (isUsable(answer)) return answer?.body;
  }
  return undefined;
}

export async function saveToGoogleDoc(save: DocSave, signal?: AbortSignal): Promise<SaveOutcome> {
  const markdown = save.markdown.trim();
  if (!markdown) return { ok: false, reason: 'empty', message: GDOCS_TEXT.empty };
  return guarded(async () => {
    const asked = collapseSpaces(save.title ?? '').slice(0, MAX_TITLE);
    const target = await targetOf(save, asked, signal);
    const before = target && (await readDoc(target, signal));
    const index = target ? docEndIndex(before) : 1;
    const conversion = await convertForDoc(markdown, index, Boolean(target && docText(before).trim()));
    // Before a document is made, so that none is left empty.
    if (!conversion.plain)
      throw new Refused(
        conversion.wasCut
          ? { reason: 'failed', message: GDOCS_TEXT.failed, detail: said('a paragraph is too long') }
          : { reason: 'empty', message: GDOCS_TEXT.empty },
      );

    const title = target
      ? asString(asRecord(before).title) || asked || UNTITLED
      : asked || conversion.title || `Dorvane — ${utcDayKey(Date.now())}`;
    const id = target ?? (await createDoc(title, signal));
    const url = documentLink(id);
    for (const batch of conversion.batches) {
      const body = { requests: parseJson(batch) };
      const request = { api: 'docs', method: 'POST', path: `/documents/${id}:batchUpdate`, body } as const;
      await askGoogle(request, GDOCS_TEXT.notOpened, signal, url);
    }

    const found = await readBack(id, signal);
    const confirmed = !conversion.wasCut && found !== undefined && holds(docText(found), conversion.plain);
    const done = target ? GDOCS_TEXT.added : GDOCS_TEXT.saved;
    return {
      ok: true,
      id,
      url,
      title,
      appended: target !== undefined,
      confirmed,
      ...(found !== undefined && { formatting: docOutline(found, conversion.start) }),
      message: confirmed ? done : GDOCS_TEXT.savedUnconfirmed,
      values: { title, url },
    };
  }, signal);
}
