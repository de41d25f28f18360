// Where words that were said or typed to the agent go on its desk.
import { anyOf } from '../../text/word-sets.ts';
import type { AgentRun } from '../run.ts';
import { continuesConversation, type Conversation } from './continuation.ts';

export type SpokenRoute = { kind: 'answer' | 'follow' | 'steer'; runId: string } | { kind: 'new' };

export interface SpokenCue {
  followUp: boolean;
  /** The words without the cue. */
  text: string;
}

type RoutedRun = Pick<AgentRun, 'id' | 'phase' | 'task' | 'result' | 'error' | 'taskId'>;

const FILLER = anyOf('hey, ok, okay, so, and, also, um, uh, yeah, right');
const FOLLOW_UP_CUE = new RegExp(
  String.raw`^(?:${FILLER}[,\s]+){0,2}(?:as\s+a\s+)?follow[-\s]?up\b(?:\s+(?:on|to|about|for|with)\b)?[,:\s-]*`,
  'i',
);

export function readSpokenCue(words: string): SpokenCue {
  const text = words.trim();
  const rest = text.replace(FOLLOW_UP_CUE, '');
  return rest && rest !== text ? { followUp: true, text: rest } : { followUp: false, text };
}

function routeTo({ id: runId, phase }: RoutedRun, whenAsking: 'answer' | 'follow' = 'answer'): SpokenRoute {
  if (phase === 'ask') return { kind: whenAsking, runId };
  return { kind: phase === 'done' || phase === 'error' ? 'follow' : 'steer', runId };
}

/** `runs` are in the desk's order. `recent` is the conversation that ended last, while it is still remembered. */
export function routeSpoken(
  runs: readonly RoutedRun[],
  runId: string | null = null,
  followUp = false,
  { sentence = '', recent }: { sentence?: string; recent?: (Conversation & { id: string }) | null } = {},
): SpokenRoute {
  const asking = runs.filter(({ phase }) => phase === 'ask');
  const aimedAt = runs.find(({ id }) => id === runId) ?? (asking.length === 1 ? asking[0] : undefined);
  if (aimedAt) return routeTo(aimedAt);

  const [first] = runs;
  if (!first)
    return recent && continuesConversation(sentence, recent)
      ? { kind: 'follow', runId: recent.id }
      : { kind: 'new' };
  if (followUp) return routeTo(first, 'follow');
  const context = {
    task: first.task,
    result: first.result || first.error || '',
    scheduled: first.taskId !== null,
  };
  return first.phase !== 'idle' && continuesConversation(sentence, context)
    ? routeTo(first)
    : { kind: 'new' };
}
