// What the page shows of something in the index that an answer cites, and what opening it opens.
import type { AskSourceView } from '../../../../shared/ask/records.ts';
import { asString, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { isWebLink } from '../../../../shared/text/web-link.ts';
import type { GraphNode } from '../../index/graph/vocabulary.ts';

const MAX_TEXT = 20_000;
const MAX_TITLE = 200;
const MAX_DOCUMENT_TITLE = 300;
const MAX_SNIPPET = 2000;
const MAX_ADDRESS = 2000;
const LOCAL_PATH = /^(?:[a-z]:[\\/]|\\\\|\/)/i;

/** The path of a document that is a file of this computer. */
export function localPathOf({ kind, body }: Pick<GraphNode, 'kind' | 'body'>): string | null {
  const url = asString(body.url);
  return kind === 'document' && body.service === 'file' && LOCAL_PATH.test(url) ? url : null;
}

export function sourceView(node: GraphNode | null): AskSourceView | null {
  if (!node) return null;
  const { key, kind, body } = node;
  const field = (name: string, max = MAX_TEXT) => cutText(asString(body[name]), max);
  const common = { key, ts: isFiniteNumber(node.ts) ? node.ts : 0, title: '', text: field('text') };
  const due = isFiniteNumber(body.dueMs) && { dueMs: body.dueMs };
  switch (kind) {
    case 'note':
    case 'memory':
      return { ...common, kind, title: field('title', MAX_TITLE) };
    case 'dictation': {
      const app = field('app', MAX_TITLE);
      return { ...common, kind, text: common.text || field('raw'), ...(app && { app }) };
    }
    case 'run': {
      const answer = field('answer');
      return { ...common, kind: 'session', text: field('request'), ...(answer && { answer }) };
    }
    case 'reminder':
      return { ...common, kind, ...due };
    case 'commitment':
      return { ...common, kind, title: field('ownerName', MAX_TITLE), ...due };
    case 'document': {
      const location = field('url', MAX_ADDRESS);
      return {
        ...common,
        kind,
        title: field('title', MAX_DOCUMENT_TITLE),
        text: field('snippet', MAX_SNIPPET),
        open: isWebLink(location) ? 'link' : localPathOf(node) ? 'file' : null,
        ...(location && { location }),
      };
    }
    default:
      return null;
  }
}

export interface AskOpenTarget {
  kind: 'link' | 'file';
  target: string;
}

export function openTarget(node: GraphNode | null): AskOpenTarget | null {
  if (node?.kind !== 'document') return null;
  const url = asString(node.body.url);
  if (isWebLink(url)) return { kind: 'link', target: url };
  const path = localPathOf(node);
  return path ? { kind: 'file', target: path } : null;
}
