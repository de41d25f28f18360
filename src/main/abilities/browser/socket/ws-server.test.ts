import { once } from 'node:events';
import { connect } from 'node:net';
import { buffer } from 'node:stream/consumers';
import { expect, onTestFinished, test, vi } from 'vitest';
import { WebSocket } from 'ws';
import { createWsServer, MAX_MESSAGE_BYTES } from './ws-server.ts';

const UPGRADE = 'GET / HTTP/1.1\r\nHost: x\r\nConnection: Upgrade\r\nUpgrade: websocket\r\n';
const SAMPLE_KEY = 'Sec-WebSocket-Key: dGhlIHNhbXBsZSBub25jZQ==\r\n';
const HANDSHAKE = `${UPGRADE}${SAMPLE_KEY}Sec-WebSocket-Version: 13\r\n\r\n`;
const LONG = 8 * 1024 * 1024;

/** It sends every message back, admits who says "hello", and throws at "throw". */
async function echoServer(strangerBytes = Infinity) {
  const onClose = vi.fn<() => void>();
  const server = await createWsServer({
    port: 0,
    strangerBytes,
    verify: ({ headers }) => headers.origin !== 'refused',
    onConnection() {},
    onMessage(connection, text) {
      if (text === 'throw') throw new Error('a faulty handler');
      if (text === 'hello') connection.admit();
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
  for (const length of [0, 125, 126, 65_535, 65_536, LONG]) {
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
  [
    'fragments without end',
    (socket) => {
      const fragment = 'x'.repeat(LONG);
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

test('hears nothing of a stranger who sends too much, and lets one that was admitted go on', async () => {
  const { client, onClose } = await echoServer(1000);
  const [stranger, admitted] = [await client(), await client()];
  const echoes = vi.fn<() => void>();
  stranger.on('message', echoes);
  stranger.send('x'.repeat(1000));
  await once(stranger, 'close');
  expect(echoes).not.toHaveBeenCalled();

  admitted.send('hello');
  await nextText(admitted);
  admitted.send('x'.repeat(1000));
  expect(await nextText(admitted)).toHaveLength(1000);
  expect(onClose).toHaveBeenCalledOnce();
});
