// What a node is found by, and what it says. A change to the first changes what the index finds, and reaches a stored
// node only when it is stored again or the search rows are rebuilt.
import { asString, asStrings, type UnknownRecord } from '../../../../shared/basics/records.ts';
import type { NodeKind } from './vocabulary.ts';

const SEARCHED: Record<NodeKind, readonly string[]> = {
  dictation: ['text', 'raw', 'app'],
  run: ['request', 'answer'],
  note: ['title', 'text', 'tags'],
  reminder: ['text'],
  memory: ['title', 'text'],
  meeting: ['title', 'participants', 'summary', 'decisions', 'thoughts'],
  utterance: ['speaker', 'text', 'altText'],
  person: ['names', 'emails'],
  document: ['service', 'title', 'snippet', 'keywords'],
  commitment: ['text', 'ownerName', 'duePhrase'],
  context: ['app', 'domain', 'surface'],
  rollup: ['text'],
  attendance: ['name', 'email'],
};

function lines(parts: readonly string[]): string {
  return parts.filter(Boolean).join('\n');
}

function fieldText(value: unknown): string {
  return asString(value) || asStrings(value).join(' ');
}

export function indexTextFor(kind: NodeKind, body: UnknownRecord): string {
  const parts = SEARCHED[kind].map((field) => fieldText(body[field]));
  // A dictation that was not changed is found by its words once.
  return lines(kind === 'dictation' && body.raw === body.text ? parts.toSpliced(1, 1) : parts);
}

function meetingText(body: UnknownRecord): string {
  const decisions = asStrings(body.decisions).filter(Boolean).join('; ');
  const said = lines([asString(body.summary), decisions && `Decided: ${decisions}`, asString(body.thoughts)]);
  return said || asString(body.title);
}

/** What the node says: for snippets, and for comparing nodes. */
export function mainTextOf(kind: NodeKind, body: UnknownRecord): string {
  switch (kind) {
    case 'dictation':
      return asString(body.text) || asString(body.raw);
    case 'run':
      return lines([asString(body.request), asString(body.answer) && `→ ${asString(body.answer)}`]);
    case 'note':
    case 'memory':
    case 'reminder':
    case 'rollup':
    case 'commitment':
    case 'utterance':
      return asString(body.text);
    case 'meeting':
      return meetingText(body);
    case 'document':
      return asString(body.snippet) || asString(body.title);
    case 'person':
    case 'attendance':
    case 'context':
      return indexTextFor(kind, body);
  }
}
