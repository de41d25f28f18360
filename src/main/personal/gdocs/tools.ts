// The agent's two tools for Google Docs: one saves Markdown there, and one brings a document back.
import { inService } from '../../../shared/agent/step-words.ts';
import { asString, asTrimmed, type UnknownRecord } from '../../../shared/basics/records.ts';
import { SITES } from '../../../shared/connections/sites.ts';
import type { FormattingOutline, GoogleDocFailure } from '../../../shared/gdocs/outcome.ts';
import { fillPlaceholders, said } from '../../../shared/language/said.ts';
import { refuseUnknown } from '../../abilities/connections/services/arguments.ts';
import { clip } from '../../abilities/connections/services/texts.ts';
import { withGoogleAccount } from '../../abilities/connections/google/accounts.ts';
import { ONLY_READS } from '../../agent/reasoning/goal/coverage.ts';
import { unproved, verifiedBy } from '../../agent/tools/checked.ts';
import { str } from '../../agent/tools/arguments.ts';
import { failed, succeeded } from '../../agent/tools/failure.ts';
import type { CheckedResult, FailedResult, Tool, ToolContext, ToolResult } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { findNote, lastDictation } from './content.ts';
import { findGoogleDoc, readGoogleDocAloud } from './find.ts';
import { saveToGoogleDoc } from './save.ts';

const MAX_SHOWN = 20_000;

function explain({ reason, message, values, detail, url }: GoogleDocFailure): FailedResult {
  const told = fillPlaceholders(message, values);
  const why = detail ? ` (${fillPlaceholders(detail)})` : '';
  if (reason === 'not-connected')
    return {
      ok: false,
      text: `NOT CONNECTED: ${told}${why} Nothing was saved or read. Tell the user that in one plain sentence and end the run; do not type it into ${SITES.docs} yourself and do not call this again until they have allowed it.`,
    };
  if (reason === 'not-signed-in')
    return { ok: false, text: `NOT SIGNED IN: ${told} Tell the user exactly that and end the run.` };
  return failed(`${told}${why}${url ? ` — ${url}` : ''}`);
}

interface Content {
  markdown: string;
  title: string;
}

/** What is to be saved, or why there is nothing. */
async function contentOf(args: UnknownRecord): Promise<Content | string> {
  const markdown = asString(args.text);
  const title = asTrimmed(args.title);
  if (markdown.trim()) return { markdown, title };
  const from = asTrimmed(args.from)
    .toLowerCase()
    .replace(/[\s_]+/g, '-');
  if (from === 'dictation') {
    const said = lastDictation();
    if (!said) return 'there is no dictation to save yet.';
    return { markdown: said.text, title: title || `Dictation — ${said.at.slice(0, 'YYYY-MM-DD'.length)}` };
  }
  if (from === 'note' || from === 'meeting-notes') {
    const words = asTrimmed(args.note);
    const note = await findNote(words, from === 'meeting-notes');
    if (note) return { markdown: note.text, title: title || note.title };
    if (from === 'meeting-notes') return 'there are no meeting notes in Dorvane yet.';
    return words ? `no note in Dorvane matches "${words}".` : 'there are no notes in Dorvane yet.';
  }
  return from
    ? '"from" is "dictation", "note" or "meeting-notes"; or pass the content itself as "text".'
    : 'nothing to save. Pass the content as Markdown in "text" (for "this", read the selection with screen.selection first), or "from": "dictation".';
}

function formattingText(formatting: FormattingOutline | undefined): string {
  if (!formatting) return '';
  const { headings, listItems, bold, tables, highlights } = formatting;
  return ` It has ${headings} heading(s), ${listItems} list item(s), ${bold} bold run(s), ${tables} table(s) and ${highlights} highlighted run(s).`;
}

async function save(args: UnknownRecord, { signal, progress }: ToolContext): Promise<CheckedResult> {
  const unknown = refuseUnknown('gdocs.save', args, ['text', 'from', 'note', 'title', 'document', 'append']);
  if (unknown) return failed(unknown.refused);
  const content = await contentOf(args);
  if (typeof content === 'string') return failed(content);
  const document = asTrimmed(args.document);
  const append = args.append === true;
  if (append && !content.title && !document)
    return failed('"append" needs "title" (the doc to add to) or "document" (its link).');

  progress(said('Saving to Google Docs'));
  const outcome = await saveToGoogleDoc({ ...content, document, append }, signal);
  if (!outcome.ok) return explain(outcome);
  const { title, url, appended, confirmed, formatting } = outcome;
  const opening = appended ? `Added to the end of "${title}"` : `Created the Google Doc "${title}"`;
  if (!confirmed)
    return unproved(
      `${opening} — ${url}\nNOT CONFIRMED: reading it back by its id did not show all of the text. Tell the user to open the link and check it.`,
    );
  const claim = appended
    ? `the text is at the end of the Google Doc "${title}", read back by its id`
    : `the Google Doc "${title}" holds the text, read back by its id`;
  return {
    ok: true,
    text: `${opening} and read it back by its id.${formattingText(formatting)} Link: ${url} — give the user this link.`,
    readBack: { claim, detail: url, proves: 'doc' },
  };
}

async function read(args: UnknownRecord, { signal, progress }: ToolContext): Promise<ToolResult> {
  const unknown = refuseUnknown('gdocs.read', args, ['document', 'name', 'latest', 'aloud']);
  if (unknown) return failed(unknown.refused);
  const lookup = { document: asTrimmed(args.document), name: asTrimmed(args.name) };
  if (!lookup.document && !lookup.name && args.latest !== true)
    return failed('say which doc — "name" (words from its title), "latest": true, or "document" (its link).');

  progress(said('Opening the Google Doc'));
  if (args.aloud === false) {
    const found = await findGoogleDoc(lookup, signal);
    if (!found.ok) return explain(found);
    const text = clip(found.text, MAX_SHOWN) || '(the document is empty)';
    return succeeded(`"${found.title}" — ${found.url}\n\n${text}`);
  }
  const found = await readGoogleDocAloud(lookup, 'if-asked', signal);
  if (!found.ok) return explain(found);
  const { title, url, started } = found;
  return succeeded(
    started
      ? `Reading "${title}" aloud in Dorvane's reader (${url}). The reader has pause and Stop; read.control {"do":"stop"} stops it.`
      : `"${title}" is open in Dorvane's reader, ready (${url}). The user presses play or says "read it" to start; Stop is on the reader.`,
  );
}

const FACTS = {
  step: inService('docs'),
  lane: 'no-screen-in-background',
  paths: 'none',
  lock: 'none',
  app: 'google',
  sends: 'none',
  integration: true,
} as const;

export const googleDocTools: readonly Tool[] = withGoogleAccount<Tool>([
  {
    ...FACTS,
    name: 'gdocs.save',
    summary: serverPrompt('tool.gdocs.save', 2),
    args: String.raw`{ "text"?: "# Plan\n- **Buy** ==yellow== and =={red}red==\n\n| Item | Price |\n|---|---|\n| Tea | 3 |", "from"?: "dictation" | "note" | "meeting-notes", "note"?: "words from its title", "title"?: "…", "document"?: "link of a Google Doc to add to", "append"?: true }`,
    words: 'written',
    counts: 'filesWritten',
    actionClass: 'write',
    // Whoever else can open that document reads what is added to it.
    asks: ({ document }) => str(document).trim() !== '',
    ...verifiedBy('the document is read back by its id', save),
  },
  {
    ...FACTS,
    name: 'gdocs.read',
    summary: serverPrompt('tool.gdocs.read', 1),
    args: `{ "name"?: "words from its title", "latest"?: true, "document"?: "a Google Doc's link or id", "aloud"?: false }`,
    answers: 'content',
    words: 'read',
    counts: 'pagesRead',
    actionClass: 'read',
    verifier: ONLY_READS,
    run: read,
  },
]);
