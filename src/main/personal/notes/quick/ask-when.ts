// Asks a model when to remind, where the rules did not understand all that was said of it.
import { asList, asRecord, asTrimmed } from '../../../../shared/basics/records.ts';
import { midnightAfter, SECOND_MS } from '../../../../shared/basics/time.ts';
import { sentenceOf } from '../../../../shared/notes/spoken/sentence.ts';
import type { Thought } from '../../../../shared/notes/spoken/thought.ts';
import { logger } from '../../../core/log/logger.ts';
import { isIncognito } from '../../../core/store/incognito.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { askJson } from '../../../core/routes/ask-json.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { timeFromModel, writtenTime } from '../time-from-model.ts';

const log = logger('quick note');

const BRIEF = serverPrompt('note-times', 1);
/** The user waits to see what was saved. */
const DEADLINE_MS = 6 * SECOND_MS;
const ANSWER_TOKENS = 600;
const CALENDAR_DAYS = 14;

function question(part: string, said: string, now: number): string {
  const days = Array.from({ length: CALENDAR_DAYS }, (_, ahead) =>
    writtenTime(midnightAfter(new Date(now), ahead + 1).getTime()).replace(/ \S+$/, ''),
  );
  return [
    `CALENDAR: now it is ${writtenTime(now)}; then ${days.join(', ')}`,
    `SAID: ${said}`,
    `PART: ${part}`,
  ].join('\n');
}

/** Null when its time is none. */
function thoughtFrom(answer: unknown, text: string, now: number): Thought | null {
  const request = asRecord(answer);
  const time = timeFromModel(request, now);
  if (time === null || typeof time === 'string') return null;
  const kind = request.kind === 'alarm' ? 'alarm' : 'reminder';
  const onlyOnce = request.repeat === 'other' && { onlyOnce: true as const };
  return {
    kind,
    text,
    what: asTrimmed(request.what),
    times: [{ ...time, ...onlyOnce }],
    asked: true,
    sure: true,
  };
}

/** The thought as it was when there is no model, or when its answer cannot be right. */
async function askWhen(thought: Thought, said: string, now: number): Promise<readonly Thought[]> {
  const options = { label: 'note-times', maxTokens: ANSWER_TOKENS, deadlineMs: DEADLINE_MS };
  const answer = asRecord(await askJson(BRIEF, question(thought.text, said, now), options));
  const requests = asList(answer.requests);
  // The first one keeps the user's words.
  const read = requests.flatMap((request, place) => {
    const text = place === 0 ? thought.text : asTrimmed(asRecord(request).what) || thought.text;
    return thoughtFrom(request, text, now) ?? [];
  });
  log.info(`the model read ${read.length} of ${requests.length} time(s) in a request`);
  return read.length > 0 && read.length === requests.length ? read : [thought];
}

/** "Remind me to call Ben. No, wait, Sam. At nine tomorrow." */
const hasItsTimeElsewhere = ({ asked, times }: Thought, said: string) =>
  asked && times.length === 0 && sentenceOf(said).times.length > 0;

/** What the rules are not sure of is left to a model, where the user lets it work out what they meant. */
export async function understood(thought: Thought, said: string, now: number): Promise<readonly Thought[]> {
  const isSure = thought.sure && !hasItsTimeElsewhere(thought, said);
  const mayAsk = !isSure && getSettings().voiceActionsModelFallback && !isIncognito();
  return mayAsk ? askWhen(thought, said, now) : [thought];
}
