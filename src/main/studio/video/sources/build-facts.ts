// Reads whatever a video is to be made from into facts and pictures. Its failures are sentences for the user.
import { existsSync } from 'node:fs';
import { readFile } from 'node:fs/promises';
import { basename, extname, parse, resolve } from 'node:path';
import { SaidError } from '../../../../shared/basics/failures.ts';
import { parseJson } from '../../../../shared/basics/records.ts';
import { eitherSignal } from '../../../../shared/basics/signals.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { said } from '../../../../shared/language/said.ts';
import { collapseSpaces, splitWords } from '../../../../shared/text/strings.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { VideoAsset, VideoSource } from '../../../../shared/video/project.ts';
import { canExtract, extractText } from '../../../abilities/documents/extract.ts';
import { fromHtml } from '../../../abilities/documents/formats/web-page.ts';
import { pdfTextByOcr } from '../../../abilities/documents/ocr/windows-ocr.ts';
import { readUpTo } from '../../../core/net/read-body.ts';
import { dedupeFacts, renderFacts, renumber, TOLD } from '../facts/fact-lists.ts';
import { factsFromText } from '../facts/from-text.ts';
import { detectLang } from '../facts/language.ts';
import type { DigestOptions } from '../reading/digest.ts';
import { readTableAside } from '../reading/facts-worker.ts';
import { DIGEST_WORD_THRESHOLD } from '../reading/read-text.ts';
import { textToFacts } from '../reading/text-to-facts.ts';
import { assetKind, assetsFrom } from './assets.ts';
import {
  findSidecar,
  isSidecar,
  readSidecar,
  sidecarFromResearch,
  sidecarToFacts,
  type ResearchSidecar,
} from './sidecar.ts';
import { decodeHtml } from '../../../core/net/decode-html.ts';

const PAGE_TIMEOUT_MS = 15 * SECOND_MS;
/** What follows is left out. A page can have no end, or unpack to more than memory holds. */
const MAX_PAGE_BYTES = 8 * 1024 ** 2;
const PAGE_TITLE = /<title\b[^<>]*>([^<]{1,120})<\/title/i;

const TABLES: Readonly<Record<string, 'csv' | 'xlsx'>> = { '.csv': 'csv', '.tsv': 'csv', '.xlsx': 'xlsx' };
const TEXT_FILES: Readonly<Record<string, 'txt' | 'md'>> = {
  '.txt': 'txt',
  '.text': 'txt',
  '.md': 'md',
  '.markdown': 'md',
  '.log': 'md',
  '.rst': 'md',
};

interface WithAssets {
  /** Paths of pictures and clips that may be shown beside the facts. */
  assets?: readonly string[];
}

export type VideoInput =
  | ({ kind: 'file' | 'sidecar'; path: string } & WithAssets)
  | ({ kind: 'text'; text: string; title?: string; as?: string } & WithAssets)
  /** What a look-up on the web gave. */
  | ({ kind: 'research'; topic: string; text: string; sources: string[] } & WithAssets)
  | ({ kind: 'web'; text?: string; html?: string; url?: string; title?: string } & WithAssets)
  /** Nothing but the user's own words. */
  | { kind: 'prompt'; request: string }
  | { kind: 'media'; paths: readonly string[]; request: string };

export interface FactsResult {
  facts: Fact[];
  /** Those of files, tables and pages that fit a model's prompt, one a line. */
  factsText: string;
  assets: VideoAsset[];
  source: VideoSource;
  title?: string;
  lang: string;
}

/** What one kind of input gives. `spoken` is what its language is guessed from, when that is not its facts. */
interface Material {
  facts: Fact[];
  source: VideoSource;
  title?: string;
  spoken?: string;
  /** Pictures and clips that are themselves the input. */
  media?: readonly string[];
}

function fromSidecar(path: string, sidecar: ResearchSidecar | null): Material {
  if (!sidecar) throw new Error('that research file could not be read');
  const { title } = sidecar;
  return {
    facts: sidecarToFacts(sidecar),
    source: { kind: 'sidecar', ref: path, title, digested: false },
    title,
  };
}

async function documentText(path: string): Promise<string> {
  const extracted = await extractText(path);
  if (extracted?.text.trim()) return extracted.text;
  const scanned = extname(path).toLowerCase() === '.pdf' ? await pdfTextByOcr(path).catch(() => null) : null;
  if (scanned?.text.trim()) return scanned.text;
  throw new SaidError(extracted?.empty || said('there is no text in this file'));
}

function documentKind(extension: string): VideoSource['kind'] {
  if (extension === '.pdf') return 'pdf';
  if (extension === '.docx') return 'docx';
  return extension.startsWith('.htm') ? 'web' : 'txt';
}

async function fromDocument(path: string, options: DigestOptions): Promise<Material> {
  const extension = extname(path).toLowerCase();
  const title = parse(path).name.replace(/[_-]+/g, ' ');
  const table = TABLES[extension];
  if (table) {
    const facts = await readTableAside({ file: path, title });
    return { facts, source: { kind: table, ref: path, title: basename(path), digested: false } };
  }
  const isDocument = !TEXT_FILES[extension] && canExtract(path);
  const text = isDocument ? await documentText(path) : await readFile(path, 'utf8');
  const { facts, digested } = await textToFacts(text, { ...options, title });
  const kind = isDocument ? documentKind(extension) : (TEXT_FILES[extension] ?? 'txt');
  return { facts, source: { kind, ref: path, title, digested }, title };
}

async function fromFile(given: string, options: DigestOptions): Promise<Material> {
  const path = resolve(given);
  if (!existsSync(path)) throw new Error(`there is no file at ${path}`);
  // A picture is shown for itself, whatever research lies beside it.
  if (assetKind(path)) return fromMedia([path], '');
  if (extname(path).toLowerCase() === '.json') {
    const value = parseJson((await readFile(path, 'utf8')).replace(/^\uFEFF/, ''));
    if (isSidecar(value)) return fromSidecar(path, value);
  } else {
    const sidecar = findSidecar(path);
    if (sidecar) return fromSidecar(sidecar, readSidecar(sidecar));
  }
  return fromDocument(path, options);
}

/** The plan has these words whole. The checks, and later changes of the video, know them as facts. */
const factsTold = (words: string): Fact[] =>
  factsFromText(words).map((fact) => ({ ...fact, tags: [...(fact.tags ?? []), TOLD] }));

function fromMedia(media: readonly string[], request: string): Material {
  const source: VideoSource = { kind: 'media', ref: media[0], digested: false };
  return { facts: factsTold(request), source, spoken: request, media };
}

async function fetchPage(url: string, signal?: AbortSignal): Promise<string> {
  const response = await fetch(url, { signal: eitherSignal(AbortSignal.timeout(PAGE_TIMEOUT_MS), signal) });
  if (!response.ok) throw new Error(`the page answered ${response.status}`);
  return new TextDecoder().decode(await readUpTo(response, MAX_PAGE_BYTES));
}

async function fromWeb(input: VideoInput & { kind: 'web' }, options: DigestOptions): Promise<Material> {
  const { url } = input;
  let { text = '', title } = input;
  if (!text && (input.html || url)) {
    const html = input.html || (await fetchPage(url ?? '', options.signal));
    title ??= collapseSpaces(decodeHtml(PAGE_TITLE.exec(html)?.[1] ?? '')) || undefined;
    ({ text } = fromHtml(html, 'html'));
  }
  const { facts, digested } = await textToFacts(text, { ...options, title });
  return { facts, source: { kind: 'web', ref: url, title, digested }, title };
}

async function fromResearch(
  { topic, text, sources }: VideoInput & { kind: 'research' },
  options: DigestOptions,
): Promise<Material> {
  const sidecar = await sidecarFromResearch(topic, text, sources, options);
  const digested = splitWords(text).length > DIGEST_WORD_THRESHOLD;
  const source: VideoSource = { kind: 'sidecar', title: topic, digested };
  return { facts: sidecarToFacts(sidecar), source, title: topic, spoken: topic };
}

async function readInput(input: VideoInput, options: DigestOptions): Promise<Material> {
  switch (input.kind) {
    case 'sidecar':
      return fromSidecar(input.path, readSidecar(input.path));
    case 'file':
      return fromFile(input.path, options);
    case 'text': {
      const { text, title, as } = input;
      const { facts, digested } = await textToFacts(text, { ...options, title });
      const kind = as === 'meeting' || as === 'notes' || as === 'web' ? as : 'txt';
      return { facts, source: { kind, title, digested }, title };
    }
    case 'research':
      return fromResearch(input, options);
    case 'web':
      return fromWeb(input, options);
    case 'prompt': {
      const { request } = input;
      return { facts: factsTold(request), source: { kind: 'prompt', digested: false }, spoken: request };
    }
    case 'media':
      return fromMedia(input.paths, input.request);
  }
}

export interface FactsOptions extends DigestOptions {
  /** What else was handed over. It gives facts and pictures as well. */
  beside?: readonly VideoInput[];
}

export async function buildFacts(
  input: VideoInput,
  { beside = [], ...options }: FactsOptions = {},
): Promise<FactsResult> {
  const main = await readInput(input, options);
  const read = [main];
  for (const other of beside) read.push(await readInput(other, options));
  const all = read.flatMap((each) => each.facts);
  const facts = beside.length > 0 ? renumber(dedupeFacts(all)) : all;
  const media = read.flatMap((each) => each.media ?? []);
  const assets = [input, ...beside].flatMap((each) => ('assets' in each ? (each.assets ?? []) : []));
  const title = read.find((each) => each.title)?.title;
  const texts = read.map((each) => each.spoken ?? each.facts.map(({ text }) => text).join(' '));
  return {
    facts,
    factsText: renderFacts(facts.filter(({ tags }) => !tags?.includes(TOLD))),
    assets: await assetsFrom([...media, ...assets]),
    source: main.source,
    ...(title && { title }),
    lang: detectLang(texts.join(' ')),
  };
}
