// The records of Ask: chats, their turns, what an answer cites, and what the page sees of the work.
import type { Sayable } from '../language/said.ts';
import type { AskService } from './services.ts';

export const CITATION_KINDS = [
  'segment',
  'note',
  'memory',
  'dictation',
  'session',
  'document',
  'reminder',
  'commitment',
  'source',
] as const;
export type CitationKind = (typeof CITATION_KINDS)[number];

/** One source of an answer. */
export interface AskCitation {
  /** As it stands between square brackets in the answer. */
  key: string;
  /** "segment" is a moment of a meeting, "session" a run of the agent, "source" something in a connected app. */
  kind: CitationKind;
  meetingId: string | null;
  noteId: string | null;
  /** In ms after the meeting's start. */
  atMs: number;
  quote: string;
  /** When it was said or written. */
  ts?: number;
  label: string;
  service?: AskService;
  url?: string | null;
}

/** How much the user has of each kind. */
export interface AskInventory {
  meetings: number;
  notes: number;
  memory: number;
  /** These three are only known while the index can be asked. */
  said?: number;
  sessions?: number;
  files?: number;
  connected: AskService[];
  notConnected: AskService[];
}

/** The label is translated, and its placeholders are filled, where it is shown. */
export interface AskStep {
  label: string;
  params?: Record<string, string | number>;
  state: 'running' | 'done';
}

export type LocalSource = 'meetings' | 'notes' | 'memory' | 'said' | 'work' | 'files';

export interface AskStatus {
  phase: 'searching' | 'writing';
  sources: (LocalSource | AskService)[];
  steps: AskStep[];
}

export interface AskWork {
  ms: number;
  steps: AskStep[];
}

const AGENT_STATES = ['working', 'done', 'failed', 'scheduled'] as const;
export type AgentTurnState = (typeof AGENT_STATES)[number];

export function isAgentTurnState(value: unknown): value is AgentTurnState {
  return AGENT_STATES.some((state) => state === value);
}

export interface AskTurn {
  id: string;
  role: 'user' | 'assistant';
  text: string;
  citations: AskCitation[];
  at: string;
  /** How many citations pointed at nothing that the model was shown. */
  dropped?: number;
  /** The answer found nothing; this is what there was to look through. */
  nothing?: AskInventory;
  work?: AskWork;
  /** The turn stands for work of the agent. */
  agent?: { state: AgentTurnState; doneAt?: string };
}

export interface AskChat {
  id: string;
  title: string;
  createdAt: string;
  updatedAt: string;
  turns: AskTurn[];
}

/** A row of the list of chats. */
export interface AskChatSummary {
  id: string;
  title: string;
  createdAt: string;
  updatedAt: string;
  /** How many the user asked. */
  questions: number;
  preview: string;
}

/** What the page shows of a source that an answer cites. */
export interface AskSourceView {
  key: string;
  ts: number;
  kind: Exclude<CitationKind, 'segment' | 'source'>;
  title: string;
  text: string;
  /** Where a dictation went. */
  app?: string;
  /** What the agent answered. */
  answer?: string;
  dueMs?: number;
  /** How a document can be opened. */
  open?: 'link' | 'file' | null;
  location?: string;
}

/** `message` is a sentence for the user; empty when the question was stopped. */
export interface AskReply {
  ok: boolean;
  message: Sayable;
  answer: AskTurn | null;
}
