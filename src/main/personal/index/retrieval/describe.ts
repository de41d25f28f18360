// What the evidence shows of a node.
import { asString, asStrings, isFiniteNumber, oneOf } from '../../../../shared/basics/records.ts';
import { hourMinute } from '../../../../shared/basics/time.ts';
import { shortenText } from '../../../../shared/text/cut.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { mainTextOf } from '../graph/index-text.ts';
import type { GraphNode, NodeKind } from '../graph/vocabulary.ts';
import type { GraphService } from '../store/graph-service.ts';
import { meetingTitle, type MeetingTitles } from '../store/lookups.ts';

export const KIND_LABELS: Record<NodeKind, string> = {
  person: 'Person',
  meeting: 'Meeting',
  utterance: 'In a meeting',
  attendance: 'Attendance',
  note: 'Note',
  dictation: 'What you said',
  run: "Dorvane's work",
  document: 'Document',
  reminder: 'Reminder',
  commitment: 'Promise',
  memory: 'Memory',
  context: 'App',
  rollup: 'Summary',
};

const WEEKDAYS = ['Sun', 'Mon', 'Tue', 'Wed', 'Thu', 'Fri', 'Sat'];
const MONTHS = ['Jan', 'Feb', 'Mar', 'Apr', 'May', 'Jun', 'Jul', 'Aug', 'Sep', 'Oct', 'Nov', 'Dec'];

/** "Tue 3 Mar 2026"; the empty text when there is no time. */
export function formatDay(ms: unknown): string {
  if (!isFiniteNumber(ms) || ms <= 0) return '';
  const time = new Date(ms);
  return `${WEEKDAYS[time.getDay()]} ${time.getDate()} ${MONTHS[time.getMonth()]} ${time.getFullYear()}`;
}

/** "Tue 3 Mar 2026 09:05"; the empty text when there is no time. */
export function formatWhen(ms: unknown): string {
  const day = formatDay(ms);
  if (!day) return '';
  return `${day} ${hourMinute(Number(ms))}`;
}

export function joinParts(parts: readonly string[]): string {
  return parts.filter(Boolean).join(' · ');
}

interface NodeDescription {
  title: string;
  who?: string;
  text: string;
}

const MAX_SHOWN_PARTICIPANTS = 5;

function lead(word: string, rest: string): string {
  return rest && `${word} ${rest}`;
}

/** How a reminder or a promise came to its end; the empty text while it is open. */
function closedAs({ status }: GraphNode['body']): string {
  return oneOf(status, ['done', 'cancelled', 'dismissed'], '');
}

export function describe(
  service: GraphService,
  { kind, parent, body }: GraphNode,
  titles: MeetingTitles,
): NodeDescription {
  const field = (name: string) => asString(body[name]);
  const text = mainTextOf(kind, body);
  switch (kind) {
    case 'dictation':
      return { title: lead('in', field('app')), text };
    case 'utterance':
      return { title: meetingTitle(service, titles, parent), who: field('speaker'), text };
    case 'meeting': {
      const shown = asStrings(body.participants).slice(0, MAX_SHOWN_PARTICIPANTS);
      return { title: field('title'), who: shown.join(', '), text };
    }
    case 'note':
    case 'memory':
      return { title: field('title'), text };
    case 'document': {
      const said = ['title', 'url', 'snippet'].map(field).filter(Boolean);
      return { title: `${field('service')} ${field('verb')}`.trim(), text: said.join(' — ') };
    }
    case 'reminder':
      return { title: joinParts([lead('due', formatWhen(body.dueMs)), closedAs(body)]), text };
    case 'commitment': {
      const due = field('duePhrase') || lead('by', formatWhen(body.dueMs));
      return { title: joinParts([due, closedAs(body)]), who: field('ownerName'), text };
    }
    default:
      return { title: '', text };
  }
}

const MAX_LINE = 90;

/** The node in a line, for lists of linked nodes. */
export function oneLine(service: GraphService, node: GraphNode, titles: MeetingTitles): string {
  const { title, who = '', text } = describe(service, node, titles);
  const label = (node.kind === 'document' && title) || KIND_LABELS[node.kind];
  const line = collapseSpaces(lineOf(node, { title, who, text }));
  return joinParts([label, formatWhen(node.ts), shortenText(line, MAX_LINE)]);
}

function lineOf({ kind, body }: GraphNode, { title, who, text }: Required<NodeDescription>): string {
  if (kind === 'document') return asString(body.title);
  if (kind === 'utterance') return who ? `${who}: ${text}` : text;
  // Their titles only say where or by when.
  if (kind === 'dictation' || kind === 'reminder' || kind === 'commitment') return text;
  return title || text;
}
