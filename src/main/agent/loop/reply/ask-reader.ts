// Asks the run's model what is about to be done, in a call of its own.
import type { ToolCall } from '../../../../shared/agent/action.ts';
import { toText } from '../../../../shared/basics/records.ts';
import { SECOND_MS } from '../../../../shared/basics/time.ts';
import { uiLanguageOf } from '../../../../shared/settings/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { askAgent } from '../../model/ask-agent.ts';
import { type Deed, questionAbout, READER_PROMPT, type Reading, readingOf } from '../../safety/reader.ts';
import { linesOfCall, readCall } from '../../safety/shell/command.ts';
import { shortId } from '../channels.ts';
import { countTokens } from '../count-tokens.ts';
import type { RunSession } from '../session.ts';
import { type OwnScript, scriptRunBy, withScriptsIn } from './own-scripts.ts';
import { isUntold } from './plain-words.ts';

const log = logger('agent');

/** Nobody waits longer for a card. */
const TIME_MS = 6 * SECOND_MS;
const MOST_TOKENS = 300;

const answers = new WeakMap<RunSession, Map<string, Reading>>();

async function ask(run: RunSession, question: string): Promise<Reading | null> {
  const reply = await askAgent({
    label: `run ${shortId(run.task.id)} reader`,
    system: READER_PROMPT,
    turns: [{ role: 'user', text: question }],
    json: true,
    maxTokens: MOST_TOKENS,
    temperature: 0,
    signal: AbortSignal.any([run.task.signal, AbortSignal.timeout(TIME_MS)]),
  });
  countTokens(run, reply);
  return reply.ok ? readingOf(reply.text) : null;
}

/** Null where no answer came within a few seconds. The same deed is asked about once in a run. */
export async function readDeed(run: RunSession, deed: Deed): Promise<Reading | null> {
  const question = questionAbout(deed, uiLanguageOf(run.settings));
  const known = answers.get(run) ?? new Map<string, Reading>();
  answers.set(run, known);
  const reading = known.get(question) ?? (await ask(run, question).catch(() => null));
  if (reading) known.set(question, reading);
  else log.info('nothing could say what this does, so the card has its facts only');
  return reading;
}

/** What becomes of each command of which the program's own facts do not tell it. */
export async function readCommands(
  run: RunSession,
  steps: readonly ToolCall[],
  earlier: readonly OwnScript[],
): Promise<ReadonlyMap<ToolCall, string>> {
  const scripts = withScriptsIn(steps, earlier);
  const told = await Promise.all(
    steps.map(async (step) => {
      const { args } = step;
      const untold = args.command === undefined ? [] : readCall(args).filter(isUntold);
      if (untold.length === 0) return [];
      const own = untold.flatMap((act) => scriptRunBy(act, toText(args.command), scripts)?.text ?? []);
      const reading = await readDeed(run, {
        command: linesOfCall(args),
        ...(own.length > 0 && { scripts: own }),
      });
      return reading ? [[step, reading.sentence] as const] : [];
    }),
  );
  return new Map(told.flat());
}
