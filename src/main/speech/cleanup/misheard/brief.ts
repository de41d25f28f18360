// What the misheard-word check asks the model, and how its answer is read.
import { asRecord, asTrimmed } from '../../../../shared/basics/records.ts';
import { embeddedJson } from '../../../../shared/text/embedded-json.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { stripThinking } from '../calls/reply.ts';

const MISHEARD_PROMPT = serverPrompt('dictation-misheard', 1);
const MAX_FIXES = 24;

export interface MisheardFix {
  /** The words as transcribed. */
  heard: string;
  meant: string;
}

/** `context` is the clean-up prompt's "Context:" block. */
export function misheardBrief(vocabulary: readonly string[], context = ''): string {
  const place = context.replace(/^\s*context:/i, '').trim();
  const blocks = [MISHEARD_PROMPT];
  if (vocabulary.length > 0) blocks.push(`VOCABULARY: ${vocabulary.join(', ')}`);
  if (place) blocks.push(`CONTEXT:\n${place}`);
  return blocks.join('\n\n');
}

/** Null when the reply holds no list. An empty list is an answer: nothing was misheard. */
export function parseMisheard(reply: string): MisheardFix[] | null {
  const { fixes } = asRecord(embeddedJson(stripThinking(reply)));
  if (!Array.isArray(fixes)) return null;
  return fixes
    .slice(0, MAX_FIXES)
    .map(asRecord)
    .map(({ heard, meant }) => ({ heard: asTrimmed(heard), meant: asTrimmed(meant) }))
    .filter(({ heard, meant }) => heard && meant && heard !== meant);
}
