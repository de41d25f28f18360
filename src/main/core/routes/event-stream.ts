// Reading an answer that a model route streams as events.
import {
  asRecord,
  asString,
  isRecord,
  parseJson,
  type UnknownRecord,
} from '../../../shared/basics/records.ts';
import { providerWords } from '../account/local-api/provider-address.ts';
import { type Completion, firstChoice, isCutOff } from './chat-answer.ts';

const EVENT_LEAD = 'data:';

/** The provider broke off an answer that it had begun. The message is its own words. */
export class BrokenOff extends Error {
  override readonly name = 'BrokenOff';
}

async function* streamLines(body: ReadableStream<Uint8Array>, onPiece: () => void): AsyncGenerator<string> {
  const decoder = new TextDecoder();
  let unfinished = '';
  for await (const piece of body) {
    onPiece();
    const lines = (unfinished + decoder.decode(piece, { stream: true })).split('\n');
    unfinished = lines.pop() ?? '';
    yield* lines;
  }
  yield unfinished;
}

/** The JSON of each event. `onPiece` is told of whatever arrives, readable or not. */
export async function* streamEvents(
  body: ReadableStream<Uint8Array>,
  onPiece: () => void,
): AsyncGenerator<UnknownRecord> {
  for await (const untrimmed of streamLines(body, onPiece)) {
    const line = untrimmed.trim();
    const event = line.startsWith(EVENT_LEAD) ? parseJson(line.slice(EVENT_LEAD.length)) : undefined;
    if (!isRecord(event)) continue;
    if (event.error) throw new BrokenOff(providerWords(JSON.stringify(event)));
    yield event;
  }
}

/** A listener's fault is its own, and must not cost the reply. */
export function tellText(listener: ((text: string) => void) | undefined, text: string): void {
  try {
    listener?.(text);
  } catch {
    // The whole text is returned at the end in any case.
  }
}

/** The whole text of a streamed reply. `onText` gets all that there is of it, whenever more has come. */
export async function readStreamedText(
  { body }: Response,
  onText: (text: string) => void,
  onPiece: () => void,
): Promise<Completion> {
  let text = '';
  let cutOff = false;
  for await (const event of body ? streamEvents(body, onPiece) : []) {
    cutOff ||= isCutOff(event);
    const more = asString(asRecord(firstChoice(event).delta).content);
    if (!more) continue;
    text += more;
    tellText(onText, text);
  }
  return { content: text, cutOff };
}
