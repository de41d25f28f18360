// The shape of a request: by the rules where they can tell, else by one word from the model within a short budget.
import { oneOf } from '../../../../shared/basics/records.ts';
import { within } from '../../../../shared/basics/time.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { FLAGS } from '../../../core/machine/flags.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { tidyRequest } from './fillers.ts';
import { classifyByRules, mayReachOutside, multi, type ShapeVerdict } from './rules.ts';

export const CLASSIFY_PROMPT = serverPrompt('agent-classify', 1);
const CLASSIFY_TIMEOUT_MS = 1200;
const QUOTED_ANSWER_CHARS = 24;

export interface RequestShape extends ShapeVerdict {
  askedModel: boolean;
  ms: number;
}

/** Puts one prompt to the model and gives its text. */
export type AskOneWord = (prompt: string, signal?: AbortSignal) => Promise<string>;

export interface ClassifyOptions {
  ask?: AskOneWord;
  timeoutMs?: number;
  signal?: AbortSignal;
}

function readShape(answer: string): 'question' | 'single' | 'multi' | null {
  const word = answer.toLowerCase().replace(/[^a-z]/g, '');
  return word === 'multistep' ? 'multi' : oneOf(word, ['question', 'single', 'multi'], null);
}

async function askModel(text: string, ask: AskOneWord, options: ClassifyOptions): Promise<string | null> {
  try {
    return await within(
      options.timeoutMs ?? CLASSIFY_TIMEOUT_MS,
      ask(`${CLASSIFY_PROMPT}\n${text}`, options.signal),
      null,
    );
  } catch {
    // The run goes on without the shortcut, and its own first call reports whatever is wrong.
    return null;
  }
}

function byAnswer(text: string, answer: string | null): ShapeVerdict {
  if (answer === null) return multi('model-unavailable', 'the classifier call did not answer in time');
  const shape = readShape(answer);
  if (!shape)
    return multi('model-unreadable', `the model answered "${cutText(answer.trim(), QUOTED_ANSWER_CHARS)}"`);
  if (shape !== 'multi' && mayReachOutside(text)) {
    return multi('model-vetoed', `the model said ${shape}, but the sentence reaches outside this app`);
  }
  return { shape, rule: 'model', why: `the model read it as ${shape}` };
}

export async function classify(request: string, options: ClassifyOptions = {}): Promise<RequestShape> {
  const { ask } = options;
  const started = Date.now();
  const finish = (verdict: ShapeVerdict, askedModel = false): RequestShape => ({
    ...verdict,
    askedModel,
    ms: Math.max(0, Date.now() - started),
  });
  if (!FLAGS.classifier) return finish(multi('flag-off', 'the classifier is off'));
  const ruled = classifyByRules(request);
  if (ruled) return finish(ruled);
  if (!ask)
    return finish(multi('model-unavailable', 'the rules could not tell and no model call was supplied'));
  const text = tidyRequest(request);
  return finish(byAnswer(text, await askModel(text, ask, options)), true);
}

export function formatClassification({ shape, ms, rule, askedModel, why }: RequestShape): string {
  return `classified as ${shape} in ${ms}ms (${rule}, ${askedModel ? 'model asked' : 'no model'}) — ${why}`;
}
