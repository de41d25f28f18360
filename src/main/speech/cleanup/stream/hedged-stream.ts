// One streamed request, and a second that joins when the first stays silent. The first to say a word wins.
import { abortError } from '../../../../shared/basics/errors.ts';
import { bodyExcerpt, type Refusal, refusalOutcome } from '../../../core/routes/retry-rules.ts';
import { promptsMissing } from '../../../core/routes/server-prompts.ts';
import { discard } from '../../../core/routes/chat.ts';
import { AnswerStream } from './read-stream.ts';

export interface StreamRequest {
  open(signal: AbortSignal): Promise<Response>;
  /** The model's id. */
  label: string;
}

export interface StreamedText {
  kind: 'text';
  label: string;
  text: string;
  complete: boolean;
  /** From the start of the call, whichever request won. */
  firstTokenMs: number;
  /** The second request was started. */
  hedged: boolean;
  backupWon: boolean;
}

export type StreamFailure = { label: string } & (
  | { kind: 'http'; status: number; body: string; outcome: Refusal }
  | { kind: 'network'; error: unknown }
  | { kind: 'prompts-missing'; missing: string }
  | { kind: 'empty' }
);

export type StreamOutcome = StreamedText | StreamFailure;

async function openStream(
  request: StreamRequest,
  signal: AbortSignal,
): Promise<ReadableStream<Uint8Array> | StreamFailure> {
  const { label } = request;
  try {
    const response = await request.open(signal);
    // Read before the status: one server sends this header with a success, another with a 422.
    const missing = promptsMissing(response.headers);
    if (missing) {
      discard(response);
      return { kind: 'prompts-missing', label, missing };
    }
    if (response.ok && response.body) return response.body;
    const body = await bodyExcerpt(response);
    return { kind: 'http', label, status: response.status, body, outcome: refusalOutcome(response) };
  } catch (error) {
    return { kind: 'network', label, error };
  }
}

/** Only the winner's pieces reach `onToken`. Rejects with an abort error when the caller cancels. */
export async function hedgedStream(
  primary: StreamRequest,
  backup: StreamRequest | null,
  hedgeAfterMs: number,
  signal: AbortSignal,
  onToken: (piece: string) => void,
  clock: () => number = Date.now,
): Promise<StreamOutcome> {
  if (signal.aborted) throw abortError();
  const startedAt = clock();
  const { promise: outcome, resolve, reject } = Promise.withResolvers<StreamOutcome>();
  const started: AbortController[] = [];
  const failures: StreamFailure[] = [];
  let winner: AbortController | undefined;
  let firstTokenMs = 0;

  /** Whether this request is the winner, which it becomes by being the first to ask. */
  function claim(own: AbortController): boolean {
    if (!winner) {
      winner = own;
      firstTokenMs = clock() - startedAt;
      for (const other of started) if (other !== own) other.abort();
    }
    return winner === own;
  }

  async function run(request: StreamRequest, own: AbortController): Promise<StreamOutcome> {
    const opened = await openStream(request, own.signal);
    if ('kind' in opened) return opened;
    const stream = new AnswerStream();
    let text = '';
    for await (const piece of stream.pieces(opened)) {
      if (own.signal.aborted || !claim(own)) break;
      text += piece;
      onToken(piece);
    }
    const { label } = request;
    if (winner !== own) return { kind: 'empty', label };
    const hedged = started.length > 1;
    return {
      kind: 'text',
      label,
      text,
      complete: stream.complete,
      firstTokenMs,
      hedged,
      backupWon: own !== started[0],
    };
  }

  function settle(result: StreamOutcome): void {
    if (result.kind === 'text') return resolve(result);
    failures.push(result);
    if (failures.length === started.length) resolve(failures[0] ?? result);
  }

  function start(request: StreamRequest): void {
    const own = new AbortController();
    started.push(own);
    run(request, own).then(settle, reject);
  }

  const onAbort = () => reject(abortError());
  signal.addEventListener('abort', onAbort);
  start(primary);
  const hedge =
    backup && hedgeAfterMs > 0 ? setTimeout(() => !winner && start(backup), hedgeAfterMs) : undefined;
  try {
    return await outcome;
  } finally {
    clearTimeout(hedge);
    signal.removeEventListener('abort', onAbort);
    for (const request of started) if (request !== winner || signal.aborted) request.abort();
  }
}
