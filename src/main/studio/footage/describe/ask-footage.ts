// One question to a model about a recording, whose answer is a JSON object. Counted in the edit's telemetry.
import { asString, isRecord, parseJson, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { collapseSpaces } from '../../../../shared/text/strings.ts';
import { type Ask, type AskRequest, defaultAsk } from '../../video/model/ask.ts';
import { meter, startEdit, type Telemetry } from '../../video/model/telemetry.ts';

/** Room for the longest answer in any script: many models take a token for each Arabic letter or two. */
const ANSWER_TOKENS = 2000;

export interface FootageAskOptions {
  telemetry?: Telemetry;
  ask?: Ask;
  signal?: AbortSignal;
}

/** Null when there is no answer, or none that can be read: whoever asks can do without. */
export async function askFootage(
  request: Pick<AskRequest, 'system' | 'user' | 'label'>,
  { telemetry, ask = defaultAsk, signal }: FootageAskOptions,
): Promise<UnknownRecord | null> {
  startEdit(telemetry);
  try {
    const { ok, text } = await meter(telemetry, 'footage', () =>
      ask({ ...request, json: true, maxTokens: ANSWER_TOKENS, signal }),
    );
    const value = ok ? parseJson(text.slice(text.indexOf('{'), text.lastIndexOf('}') + 1)) : null;
    return isRecord(value) ? value : null;
  } catch {
    return null;
  }
}

/** A text from a model's answer, on one line and within its limit. */
export function answerText(value: unknown, longest: number): string {
  return collapseSpaces(asString(value)).slice(0, longest).trim();
}
