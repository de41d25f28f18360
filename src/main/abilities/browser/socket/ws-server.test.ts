import { once } from 'node:events';
import { connect } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { MAX_MESSAGE_BYTES } from './connection.ts';
import { FrameReader, MAX_FRAME_BYTES } from './frames.ts';
import { createWsServer } from './ws-server.ts';

const UPGRADE = 'GET / HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n';
const SAMPLE_KEY = 'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n';
const HANDSHAKE = `${UPGRADE}${SAMPLE_KEY}Sec-WebSocket-Version: 13\r\n\r\n`;

/** It sends every message back, and throws at "throw". */
async function echoServer() {
  const onClose = vi.fn<() => void>();
  const server = await createWsServer({
    port: 0,
    verify: ({ headers }) => headers.origin !== 'refused',
    onConnection() {},
    onMessage(connection, text) {
      if (text === 'throw') throw new Error('a faulty handler');
      connection.send(text);
    },
    onClose,
  });
  onTestFinished(() => server.close());
  async function client() {
    const socket = new WebSocket(`ws://127.0.0.1:${server.port}`).on('error', () => {});
    await once(socket, 'open');
    return socket;
  }
  return { server, onClose, client };
}

async function nextText(socket: WebSocket): Promise<string> {
  return String((await once(socket, 'message'))[0]);
}

test.each([
  ['a plain request', 'GET /x HTTP/1.1\r\nHost: x\r\n\r\n', /^HTTP\/1.1 426 .*only speaks WebSocket\.\n/s],
  ['no key', `${UPGRADE}Sec-WebSocket-Version: 13\r\n\r\n`, /^HTTP\/1.1 400 /],
  ['an old version', HANDSHAKE.replace('13', '8'), /^HTTP\/1.1 400 /],
  ['a refused peer', HANDSHAKE.replace('Host', 'Origin: refused\r\nHost'), /^HTTP\/1.1 400 /],
  ["the standard's sample", HANDSHAKE, /^HTTP\/1.1 101 .*Accept: s3pPLMBiTxaQ9kYGzzhZRbK\+xOo=/s],
])('answers %s, and lets go of a peer that only hangs up', async (_, request, answer) => {
  const { server } = await echoServer();
  expect(String(await buffer(connect(server.port, '127.0.0.1').end(request)))).toMatch(answer);
  expect(server.connections).toEqual([]);
});

test('carries text of every length, in fragments, and past what it ignores', async () => {
  const socket = await (await echoServer()).client();
  for (const length of [0, 125, 126, 65_535, 65_536, MAX_FRAME_BYTES]) {
    socket.send('x'.repeat(length));
    expect(await nextText(socket)).toHaveLength(length);
  }
  socket.send('throw');
  socket.send(Buffer.of(1), { fin: false });
  socket.send(Buffer.of(2));
  const letters = Buffer.from('سلام');
  socket.send(letters.subarray(0, 3), { binary: false, fin: false });
  socket.ping('abc');
  expect(String((await once(socket, 'pong'))[0])).toBe('abc');
  socket.send(letters.subarray(3), { binary: false });
  expect(await nextText(socket)).toBe('سلام');
});

test.each<[string, (socket: WebSocket) => void]>([
  ['an unmasked frame', (socket) => socket.send('x', { mask: false })],
  ['a frame of one byte too many', (socket) => socket.send('x'.repeat(MAX_FRAME_BYTES + 1))],
  [
    'fragments without end',
    (socket) => {
      const fragment = 'x'.repeat(MAX_FRAME_BYTES);
      for (let sent = 0; sent <= MAX_MESSAGE_BYTES; sent += fragment.length)
        socket.send(fragment, { fin: false });
    },
  ],
  ['nothing more, having vanished', (socket) => socket.terminate()],
])('drops a client that sends %s, and serves the others', async (_, misbehave) => {
  const { client, onClose } = await echoServer();
  const [bad, good] = [await client(), await client()];
  misbehave(bad);
  await expect.poll(() => onClose).toHaveBeenCalledOnce();
  good.send('still here');
  expect(await nextText(good)).toBe('still here');
  expect(onClose).toHaveBeenCalledOnce();
});

test('reads the same frames however the bytes are cut, up to a length beyond 32 bits', () => {
  const mask = [1, 2, 3, 4];
  const masked = (text: string) => [...mask, ...Buffer.from(text).map((byte, at) => byte ^ mask[at % 4]!)];
  const bytes = [
    [0x81, 0x85, ...masked('first')],
    [0x81, 0xfe, 0, 6, ...masked('second')],
    [0x81, 0xff, 0, 0, 0, 0, 0, 0, 0, 5, ...masked('third')],
    [0x81, 0xff, 0, 0, 0, 1, 0, 0, 0, 0],
  ].flat();
  for (let size = 1; size <= bytes.length; size++) {
    const reader = new FrameReader();
    const read = [];
    for (let at = 0; at < bytes.length; at += size)
      read.push(...reader.read(Buffer.from(bytes.slice(at, at + size))));
    expect(read.map((frame) => (typeof frame === 'string' ? frame : String(frame.payload)))).toEqual([
      'first',
      'second',
      'third',
      'malformed',
    ]);
  }
});
