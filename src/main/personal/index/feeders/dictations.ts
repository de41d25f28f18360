// A dictation as nodes: what was said, and the program that it was said into.
import type { TranscriptEntry } from '../../../../shared/data/transcript.ts';
import type { FocusContext } from '../../../../shared/focus/focus-context.ts';
import { splitWords } from '../../../../shared/text/strings.ts';
import { asNumber, asString } from '../../../../shared/basics/records.ts';
import { dictationNodeId, NODE_FLAGS, type GraphBatch } from '../graph/vocabulary.ts';
import { blindRef, parseTime, text } from './common.ts';

/** What the focused window says of where the words went. */
interface AppLabel {
  app: string;
  /** A web page's or a document's short name. */
  site: string;
}

type Focus = Pick<FocusContext, 'process' | 'title'>;

const BETWEEN_PARTS = /\s+[-–—|]\s+/;
const BROWSER =
  /^(?:google chrome|chrome|microsoft edge|edge|msedge|firefox|mozilla firefox|brave|opera|arc|vivaldi)$/i;
const MAX_SITE = 32;
const MAX_SITE_WORDS = 3;
const MAX_APP = 80;

/** The last part of a window's title, unless it may be an address, a path or a sentence. */
function siteOf(title: string): string {
  const parts = title
    .split(BETWEEN_PARTS)
    .map((part) => part.trim())
    .filter(Boolean);
  while (BROWSER.test(parts.at(-1) ?? '')) parts.pop();
  const site = parts.length >= 2 ? (parts.at(-1) ?? '') : '';
  const isName =
    site.length <= MAX_SITE && !/[@/\\:]/.test(site) && splitWords(site).length <= MAX_SITE_WORDS;
  return isName ? site : '';
}

function appLabel(focus: Focus | null): AppLabel {
  return {
    app: asString(focus?.process)
      .replace(/\.exe$/i, '')
      .trim()
      .toLowerCase(),
    site: siteOf(asString(focus?.title)),
  };
}

export function dictationBatch(entry: TranscriptEntry, focus: Focus | null): GraphBatch {
  const id = dictationNodeId(entry.id);
  const ts = parseTime(entry.timestamp);
  const { app, site } = appLabel(focus);
  const kind = entry.appContext === 'other' ? '' : text(entry.appContext, MAX_APP);
  const named = [app, site].filter(Boolean).join(' ') || kind;
  const { surface } = entry;
  const dictation = {
    id,
    kind: 'dictation',
    ts,
    src: 'dictation',
    flags: NODE_FLAGS.mine,
    body: {
      ts,
      text: text(entry.correctedText),
      raw: text(entry.rawText),
      app: site || app || named,
      ...(surface && { surface }),
      ...(entry.intent && { intent: entry.intent }),
      ...(entry.action?.label && { action: text(entry.action.label, 200) }),
      words: asNumber(entry.wordCount),
    },
  } as const;
  if (!named) return { nodes: [dictation] };
  const context = blindRef('ctx', named.toLowerCase());
  return {
    nodes: [
      dictation,
      {
        id: context,
        kind: 'context',
        ts: 0,
        src: 'app',
        body: { ts: 0, app: named, ...(surface && { surface }), ...(site && { domain: site }) },
      },
    ],
    edges: [{ a: id, rel: 'in_context', b: context, conf: 1, via: 'focus' }],
  };
}
