// Finds a Google Doc by its link, by words of its title or as the newest, and reads it out.
import { asList, asRecord, asString } from '../../../shared/basics/records.ts';
import { type FindOutcome, GDOCS_TEXT } from '../../../shared/gdocs/outcome.ts';
import { isSameName, meantBy } from '../../../shared/language/names.ts';
import { searchFor, searchForm } from '../../../shared/language/search.ts';
import { collapseSpaces } from '../../../shared/text/strings.ts';
import { DOC_READ_FIELDS, docText } from '../../abilities/services/formats/google-files.ts';
import { googleFileId } from '../../abilities/services/formats/ids.ts';
import { documentLink } from '../../abilities/services/google/docs.ts';
import { linesAsParagraphs } from '../reader/pages/reading-pages.ts';
import { openSelectionForReading } from '../reader/session/open.ts';
import { start, startIfAsked } from '../reader/session/session.ts';
import { askGoogle, guarded, Refused } from './google-calls.ts';

const MIME = 'application/vnd.google-apps.document';
const MAX_NAME = 120;
export const UNTITLED = 'Untitled document';

export interface DocLookup {
  /** A link or an id. */
  document?: string;
  /** Words of its title. */
  name?: string;
  /** The newest, which is also taken when nothing else is given. */
  latest?: boolean;
}

interface DriveDoc {
  id: string;
  name: string;
}

export function driveDocsQuery(name: string): string {
  const wanted = collapseSpaces(name).slice(0, MAX_NAME);
  const clauses = [`mimeType = '${MIME}'`, 'trashed = false'];
  if (wanted) clauses.push(`name contains '${wanted.replace(/[\\']/g, String.raw`\$&`)}'`);
  return clauses.join(' and ');
}

/** The newest first. */
async function searchDocs(name: string, pageSize: number, signal?: AbortSignal): Promise<DriveDoc[]> {
  const query = {
    q: driveDocsQuery(name),
    orderBy: 'modifiedTime desc',
    pageSize,
    fields: 'files(id,name,mimeType,modifiedTime)',
  };
  const { body } = await askGoogle({ api: 'drive', path: '/files', query }, GDOCS_TEXT.failed, signal);
  return asList(asRecord(body).files)
    .map(asRecord)
    .filter(({ id, mimeType }) => asString(id) && (!mimeType || mimeType === MIME))
    .map(({ id, name: title }) => ({ id: asString(id), name: asString(title) }));
}

/** The whole name before its beginning, and that before any part of it. */
export function pickDoc(docs: readonly DriveDoc[], name: string): DriveDoc | undefined {
  if (!name) return docs[0];
  const [wanted, words] = [searchForm(name), searchFor(name)];
  const [meant] = meantBy(docs, name, (doc) => [doc.name]);
  if (meant && isSameName(meant.name, name)) return meant;
  return (
    docs.find((doc) => searchForm(doc.name).startsWith(wanted)) ??
    docs.find((doc) => words.isIn(searchForm(doc.name)))
  );
}

const ALL_LOOKED_THROUGH = 1000;

/** Google finds a name only as it is spelt, so otherwise it is looked for among all of them. */
export async function docNamed(name: string, signal?: AbortSignal): Promise<DriveDoc | undefined> {
  const found = pickDoc(await searchDocs(name, 25, signal), name);
  return found ?? (name ? pickDoc(await searchDocs('', ALL_LOOKED_THROUGH, signal), name) : undefined);
}

/** The id in a link to a document. */
export function linkedDoc(document: string): string {
  const id = googleFileId(document);
  if (id) return id;
  throw new Refused({ reason: 'not-found', message: GDOCS_TEXT.notOpened });
}

export async function readDoc(id: string, signal?: AbortSignal): Promise<unknown> {
  const request = { api: 'docs', path: `/documents/${id}`, query: { fields: DOC_READ_FIELDS } } as const;
  return (await askGoogle(request, GDOCS_TEXT.notOpened, signal, documentLink(id))).body;
}

async function chooseDoc({ document, name = '' }: DocLookup, signal?: AbortSignal): Promise<string> {
  if (document) return linkedDoc(document);
  const wanted = collapseSpaces(name);
  const doc = await docNamed(wanted, signal);
  if (doc) return doc.id;
  throw new Refused(
    wanted
      ? { reason: 'not-found', message: GDOCS_TEXT.notFoundNamed, values: { name: wanted } }
      : { reason: 'not-found', message: GDOCS_TEXT.notFoundAny },
  );
}

export function findGoogleDoc(lookup: DocLookup, signal?: AbortSignal): Promise<FindOutcome> {
  return guarded(async () => {
    const id = await chooseDoc(lookup, signal);
    const document = await readDoc(id, signal);
    const title = asString(asRecord(document).title) || UNTITLED;
    const url = documentLink(id);
    const message = GDOCS_TEXT.readyToRead;
    return { ok: true, id, url, title, text: docText(document), message, values: { title, url } };
  }, signal);
}

/** "if-asked" starts only when the user set the reader to start by itself. */
export async function readGoogleDocAloud(
  lookup: DocLookup,
  mode: 'always' | 'if-asked',
  signal?: AbortSignal,
): Promise<FindOutcome> {
  const found = await findGoogleDoc(lookup, signal);
  if (!found.ok) return found;
  const { title, url, text } = found;
  if (!text.trim())
    return { ok: false, reason: 'empty', message: GDOCS_TEXT.docEmpty, values: { title }, url };
  await openSelectionForReading(linesAsParagraphs(text), title);
  const started = mode === 'always' ? await start().then(() => true) : await startIfAsked();
  return { ...found, started, message: started ? GDOCS_TEXT.reading : GDOCS_TEXT.readyToRead };
}
