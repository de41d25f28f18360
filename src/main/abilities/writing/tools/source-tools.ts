// docs.read, docs.page, docs.find and docs.check: a folder of documents as sources that can be cited exactly.
import { readFile } from 'node:fs/promises';
import { clamp, sum } from '../../../../shared/basics/numbers.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { said } from '../../../../shared/language/said.ts';
import { counted } from '../../../../shared/text/strings.ts';
import { num, str } from '../../../agent/tools/arguments.ts';
import type { CitedSource } from '../../../agent/tools/cited-sources.ts';
import { failed, succeeded } from '../../../agent/tools/failure.ts';
import { clip } from '../../../agent/tools/observation.ts';
import type { ToolContext, ToolResult } from '../../../agent/tools/tool.ts';
import { resolvePath } from '../../../core/files/resolve-path.ts';
import { checkDraft, describeReport } from '../../documents/corpus/check-draft.ts';
import { describeCorpus, describeUnread } from '../../documents/corpus/describe-corpus.ts';
import {
  buildCorpus,
  type Corpus,
  type CorpusSource,
  type SourceNumbers,
} from '../../documents/corpus/corpus.ts';
import { findInCorpus, prepareSearch } from '../../documents/corpus/find.ts';
import { measure } from '../../files/operation.ts';
import { onFile } from './gate.ts';

const MAX_CORPORA = 3;
const LONG_ANSWER = 14_000;
/** A folder with no more than this is read in one go. */
const SHOWN_AT_ONCE = 6000;
const MAX_PAGES = 5;
const HITS = { usual: 8, most: 12 };
const SKIPPED_SHOWN = 5;

const HOW_TO_CITE =
  'Cite as [S1 p4] what its reader may want to look up in these documents, as in a report on them: they read the name of the file there. An answer that just settles a question needs no such marks, and neither does a text for people who do not have the files. Quote exactly when the words matter.';
const NOT_ALL_SHOWN =
  'Use docs.find to locate a fact rather than recalling it, and where your text quotes them, run docs.check on it before you finish.';
const NOT_THERE =
  'does not appear in any of these documents. If you were about to write it, do not — either it is not in the sources or your wording differs from theirs. Try a shorter, distinctive part of it.';
const NOT_READ =
  'does not appear in what could be read of these documents. Try a shorter, distinctive part of it.';
const FIX_THESE =
  'Fix these in the draft and write it again. Do not finish while a quotation is marked NOT IN ANY SOURCE — that text was not in the documents, so it cannot be in the answer.';

/** By folder, the one read last at the end. They stay for later runs. */
const corpora = new Map<string, Corpus>();

export function clearCorpora(): void {
  corpora.clear();
}

/** A run that reads several folders calls no two files S1, and a file that it reads again what it called it. `cited` is what it has been shown. */
function numbersFor(path: string, cited: readonly CitedSource[]): SourceNumbers {
  const shown = cited.filter(({ folder }) => !folder);
  const own = (corpora.get(path)?.sources ?? []).filter((source) =>
    shown.some(({ id, name }) => id === source.id && name === source.name),
  );
  return {
    known: new Map(own.map((source) => [source.path, source.id])),
    next: Math.max(0, ...shown.map(({ id }) => Number(id.slice(1)))) + 1,
  };
}

const citedIn = ({ sources }: Corpus): CitedSource[] =>
  sources.map(({ id, name, paged = false }) => ({ id, name, paged }));

function rememberCorpus(corpus: Corpus): void {
  corpora.delete(corpus.folder);
  corpora.set(corpus.folder, corpus);
  for (const folder of [...corpora.keys()].slice(0, -MAX_CORPORA)) corpora.delete(folder);
}

async function onCorpus(
  { folder }: UnknownRecord,
  operate: (corpus: Corpus) => ToolResult | Promise<ToolResult>,
): Promise<ToolResult> {
  const named = str(folder);
  const corpus = named
    ? (corpora.get(resolvePath(named)) ?? corpora.get(named))
    : [...corpora.values()].at(-1);
  if (!corpus) return failed('no folder has been read yet — call docs.read first');
  return { ...(await operate(corpus)), cited: citedIn(corpus) };
}

export function readSources(
  args: UnknownRecord,
  { progress, note, cited }: ToolContext,
): Promise<ToolResult> {
  return onFile(args.folder, async (path) => {
    const stats = await measure(path);
    if (!stats) return failed(`there is no folder at ${path}`);
    if (!stats.isDirectory()) return failed(`${path} is a file, not a folder — use files.read for one file`);
    progress(said('reading the documents'));
    const corpus = await buildCorpus(path, { recursive: args.recursive, numbers: numbersFor(path, cited) });
    const { sources, skipped } = corpus;
    if (sources.length === 0) {
      const reasons = skipped.slice(0, SKIPPED_SHOWN).map(({ name, why }) => `${name} (${why})`);
      const why = reasons.length > 0 ? `nothing in it could be read — ${reasons.join(', ')}` : 'it is empty';
      return failed(`${path} has no documents in it — ${why}`);
    }
    await prepareSearch(corpus);
    rememberCorpus(corpus);
    const pages = sum(sources.map((source) => source.pages.length));
    note(`corpus: ${sources.length} sources, ${pages} pages, from ${path}`);
    const all = sources.flatMap((source) => pagesOf(source)).join('\n\n');
    const told = all.length <= SHOWN_AT_ONCE ? [all, HOW_TO_CITE] : [`${HOW_TO_CITE} ${NOT_ALL_SHOWN}`];
    const text = clip([describeCorpus(corpus), ...told].join('\n\n'), LONG_ANSWER);
    return { ...succeeded(text), cited: citedIn(corpus) };
  });
}

function pagesOf({ id, pages }: CorpusSource, from = 0, to = pages.length): string[] {
  return pages.slice(from, to).map((text, index) => `--- ${id} p${from + index + 1} ---\n${text}`);
}

export function showPages(args: UnknownRecord): Promise<ToolResult> {
  return onCorpus(args, ({ sources }) => {
    const id = str(args.source ?? args.id)
      .trim()
      .toUpperCase();
    const source = sources.find((each) => each.id.toUpperCase() === id);
    if (!source) {
      const ids = sources.map((each) => each.id).join(', ');
      return failed(`there is no source "${id}" — this folder has ${ids}`);
    }
    const { name, pages } = source;
    const first = Math.max(1, Math.round(num(args.page, 1)));
    if (first > pages.length)
      return failed(`${source.id} (${name}) has ${pages.length} pages — there is no page ${first}`);
    const count = clamp(Math.round(num(args.pages, 1)), 1, MAX_PAGES);
    const shown = pagesOf(source, first - 1, first - 1 + count);
    const heading = `${source.id} — ${name} (${pages.length} pages)`;
    return succeeded(clip([heading, ...shown].join('\n\n'), LONG_ANSWER));
  });
}

export function findPhrase(args: UnknownRecord): Promise<ToolResult> {
  return onCorpus(args, (corpus) => {
    const phrase = str(args.phrase ?? args.query ?? args.text).trim();
    if (!phrase) return failed('what should I look for?');
    const limit = clamp(Math.round(num(args.limit, HITS.usual)), 1, HITS.most);
    const hits = findInCorpus(corpus, phrase, limit);
    if (hits.length === 0) {
      const unread = describeUnread(corpus);
      return succeeded(clip(`"${phrase}" ${unread ? `${NOT_READ} ${unread}` : NOT_THERE}`));
    }
    const places = hits.map(({ source, page, name, text }) => `[${source} p${page}] ${name}\n${text}`);
    return succeeded(clip([`${counted(hits.length, 'place')} it appears:`, ...places].join('\n\n')));
  });
}

function judge(draft: string, corpus: Corpus, { progress }: ToolContext): ToolResult {
  if (!draft.trim()) return failed('there is no draft to check');
  progress(said('checking it against the sources'));
  const report = checkDraft(draft, corpus);
  if (report.ok && report.quotes.every(({ verdict }) => verdict === 'verified'))
    return succeeded(`Checked against ${corpus.sources.length} sources. ${report.summary}`);
  return succeeded(clip(`${describeReport(report, corpus)}\n\n${FIX_THESE}`));
}

export function checkAgainstSources(args: UnknownRecord, context: ToolContext): Promise<ToolResult> {
  return onCorpus(args, (corpus) => {
    const draft = str(args.markdown ?? args.draft ?? args.text);
    if (draft || !args.path) return judge(draft, corpus, context);
    return onFile(args.path, async (path) => judge(await readFile(path, 'utf8'), corpus, context));
  });
}
