// Asks the run's model what is about to be done, in a call of its own.
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { logger } from '../../../core/log/logger.ts';
import { askAgent } from '../../model/ask-agent.ts';
import { type Deed, questionAbout, READER_PROMPT, type Reading, readingOf } from '../../safety/reader.ts';
import { shortId } from '../channels.ts';
import { countTokens } from '../count-tokens.ts';
import type { RunSession } from '../session.ts';
import { cardLanguageOf } from '../standing.ts';

const log = logger('agent');

/** Nobody waits longer for a card. */
const TIME_MS = 6 * SECOND_MS;

const answers = new WeakMap<RunSession, Map<string, Reading | null>>();

async function ask(run: RunSession, question: string): Promise<Reading | null> {
  const reply = await askAgent({
    label: `run ${shortId(run.task.id)} reader`,
    system: READER_PROMPT,
    turns: [{ role: 'user', text: question }],
    json: true,
    temperature: 0,
    signal: AbortSignal.any([run.task.signal, AbortSignal.timeout(TIME_MS)]),
  });
  countTokens(run, reply);
  return reply.ok ? readingOf(reply.text) : null;
}

/** Null where no answer came within a few seconds. The same deed is asked about once in a run, also then. */
export async function readDeed(run: RunSession, deed: Deed): Promise<Reading | null> {
  const question = questionAbout(deed, cardLanguageOf(run));
  const known = answers.get(run) ?? new Map<string, Reading | null>();
  answers.set(run, known);
  const before = known.get(question);
  if (before !== undefined) return before;
  const reading = await ask(run, question).catch(() => null);
  known.set(question, reading);
  if (!reading) log.info('nothing could say what this does, so the card has its facts only');
  return reading;
}
