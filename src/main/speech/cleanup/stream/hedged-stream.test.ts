import { expect, it, vi } from 'vitest';
import { hedgedStream, type StreamRequest } from './hedged-stream.ts';

const event = (content: string, reason: string | null = null) =>
  `data: ${JSON.stringify({ choices: [{ delta: { content }, finish_reason: reason }] })}\n\n`;
const DONE = 'data: [DONE]\n\n';
const NEVER = new AbortController().signal;

/** Sends the body byte by byte, so that every line and every Arabic letter is split. */
function streaming(label: string, body: string, init?: ResponseInit): StreamRequest {
  const bytes = new ReadableStream<Uint8Array>({
    start(stream) {
      for (const byte of new TextEncoder().encode(body)) stream.enqueue(Uint8Array.of(byte));
      stream.close();
    },
  });
  return { label, open: () => Promise.resolve(new Response(bytes, init)) };
}

it.each([
  [`: hi\nevent: x\ndata: {bad\n\n${event('أهلا')}${DONE}${event('!')}`, true],
  [event('أهلا', 'stop'), true],
  [event('أهلا', 'length') + DONE, false],
  [`${event('أهلا')}data: [DONE]`, false],
])('reads a stream and knows whether it finished (%#)', async (body, complete) => {
  const outcome = await hedgedStream(streaming('a', body), null, 0, NEVER, () => {});
  expect(outcome).toMatchObject({ kind: 'text', text: 'أهلا', complete, hedged: false });
});

it.each([
  [
    streaming('a', 'busy', { status: 503, headers: { 'retry-after': '2' } }),
    { kind: 'http', status: 503, body: 'busy', outcome: { kind: 'failed', status: 503, retryAfterMs: 2000 } },
  ],
  [
    streaming('a', event('x'), { headers: { 'x-dorvane-prompts-missing': 'p@1' } }),
    { kind: 'prompts-missing', missing: 'p@1' },
  ],
  [streaming('a', DONE), { kind: 'empty' }],
  [{ label: 'a', open: () => Promise.reject(new Error('down')) }, { kind: 'network' }],
])('reports an early failure without starting the second request (%#)', async (primary, failure) => {
  const open = vi.fn<StreamRequest['open']>();
  expect(await hedgedStream(primary, { label: 'b', open }, 30_000, NEVER, () => {})).toMatchObject(failure);
  expect(open).not.toHaveBeenCalled();
});

it.each([
  [event('Hi', 'stop'), { kind: 'text', label: 'b', backupWon: true }],
  [DONE, { kind: 'http', label: 'a', status: 503 }],
])('waits for a second request that is under way when the first fails (%#)', async (body, outcome) => {
  const first = Promise.withResolvers<Response>();
  const open: StreamRequest['open'] = (signal) => {
    first.resolve(new Response('', { status: 503 }));
    return streaming('b', body).open(signal);
  };
  expect(
    await hedgedStream({ label: 'a', open: () => first.promise }, { label: 'b', open }, 1, NEVER, () => {}),
  ).toMatchObject(outcome);
});
