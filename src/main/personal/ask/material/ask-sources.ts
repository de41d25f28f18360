// What a question can be answered from.
import type { AskCitation } from '../../../../shared/ask/records.ts';
import type { Meeting } from '../../../../shared/meetings/records.ts';
import type { Wrap } from '../../../../shared/meetings/wrap.ts';
import type { Note } from '../../../../shared/notes/note.ts';

export interface MemoryPassage {
  id: string;
  title: string;
  text: string;
}

export interface MaterialRequest {
  question: string;
  now: Date;
  /** It needs much material. */
  hard: boolean;
  /** The question before, when this one may need it. */
  context?: string;
  /** Further words of the extra look. */
  extraQuery?: string;
  /** Read that meeting alone. */
  meetingId?: string;
}

/** What the index found. */
export interface AskMaterial {
  page: string;
  /** All that the page lets an answer cite, by key. */
  passages: Map<string, AskCitation>;
  packTokens: number;
  /** How many candidates were ranked. */
  scanned: number;
  ms: number;
}

export interface AskSources {
  meetings(): readonly Meeting[];
  wrap(meetingId: string): Wrap | null;
  notes(): readonly Note[];
  memory?(query: string): MemoryPassage[];
  memoryCount?(): number;
  /** Null when it has nothing, or cannot be asked. */
  graph?(request: MaterialRequest): Promise<AskMaterial | null>;
  graphCounts?(): Promise<{ said: number; sessions: number; files: number } | null>;
}
