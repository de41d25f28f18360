// One window's end of the bridge: the sockets that may speak for it, and its pushes.
import { randomBytes } from 'node:crypto';
import type { WebSocket } from 'ws';
import { errorMessage } from '../../../shared/basics/errors.ts';
import { asList } from '../../../shared/basics/records.ts';
import { joinBytes } from '../../../shared/basics/typed-arrays.ts';
import type { BridgeReceiver, BridgeSender } from '../../bridge-transport.ts';
import { REPLACED_CODE } from './page-protocol.ts';
import type { SocketLine } from './page-server.ts';
import type { VisitorNotices } from './visitor-notices.ts';
import { decodeMessage, encodeMessage, type HostMessage, messageParts } from './wire.ts';

/** Pushes wait for the socket of a page that has just loaded, but not without end. */
const MOST_WAITING = 1000;

/** Copying a larger answer, such as a video, would hold the event loop. */
const LARGE_BYTES = 1024 ** 2;

function sendAnswer(socket: WebSocket, answer: HostMessage): void {
  const parts = messageParts(answer);
  if (parts.every(({ length }) => length < LARGE_BYTES)) return socket.send(joinBytes(parts));
  for (const [at, part] of parts.entries()) socket.send(part, { binary: true, fin: at === parts.length - 1 });
}

export function newSecret(): string {
  return randomBytes(24).toString('base64url');
}

export class BridgeLine implements SocketLine {
  /** Known only to the window's own page. */
  readonly secret = newSecret();
  /** Known only to a visitor: the same page in the user's own browser. */
  readonly visitorSecret = newSecret();
  readonly secrets = [this.secret, this.visitorSecret];
  readonly #receiver: () => BridgeReceiver | undefined;
  readonly #senderAt: (pageUrl: string) => BridgeSender;
  readonly #notices: VisitorNotices | undefined;
  readonly #sockets = new Map<string, WebSocket>();
  #waiting: Uint8Array[] = [];

  constructor(
    receiver: () => BridgeReceiver | undefined,
    senderAt: (pageUrl: string) => BridgeSender,
    notices?: VisitorNotices,
  ) {
    this.#receiver = receiver;
    this.#senderAt = senderAt;
    this.#notices = notices;
  }

  get hasVisitor(): boolean {
    return this.#sockets.has(this.visitorSecret);
  }

  accept(socket: WebSocket, secret: string, pageUrl: string): void {
    const sender = this.#senderAt(pageUrl);
    this.#sockets.get(secret)?.close(REPLACED_CODE);
    this.#sockets.set(secret, socket);
    socket.on('error', () => socket.terminate());
    socket.on('close', () => this.#sockets.get(secret) === socket && this.#sockets.delete(secret));
    socket.on('message', (frame: Buffer) => this.#receive(socket, sender, frame));
    for (const frame of this.#waiting.splice(0)) socket.send(frame);
  }

  /** A visitor stands in for the unseen page, so that what a push sets off happens once. */
  push(channel: string, payload: unknown[]): void {
    const frame = encodeMessage(['push', channel, payload]);
    const socket = this.#sockets.get(this.visitorSecret) ?? this.#sockets.get(this.secret);
    if (socket) socket.send(frame);
    else if (this.#waiting.push(frame) > MOST_WAITING) this.#waiting.shift();
  }

  /** The window's page is being replaced: nothing more is pushed to the old one. */
  forgetPage(): void {
    this.#waiting = [];
    this.#sockets.delete(this.secret);
  }

  close(): void {
    for (const socket of this.#sockets.values()) socket.terminate();
  }

  #receive(socket: WebSocket, sender: BridgeSender, frame: Buffer): void {
    try {
      const [kind, ...rest] = asList(decodeMessage(frame));
      if (kind === 'call') void this.#answer(socket, sender, rest);
      if (kind === 'shows-notices') this.#notices?.welcome(socket);
      if (kind === 'notice-answer') this.#notices?.takeAnswer(rest[0]);
      if (kind === 'send') this.#receiver()?.send(sender, String(rest[0]), asList(rest[1]));
    } catch (error) {
      console.error('[chromium] a message from a page failed:', error);
    }
  }

  async #answer(socket: WebSocket, sender: BridgeSender, [id, channel, args]: unknown[]): Promise<void> {
    if (typeof id !== 'number') return;
    try {
      const receiver = this.#receiver();
      if (!receiver) throw new Error('The program is still starting.');
      sendAnswer(socket, ['result', id, await receiver.call(sender, String(channel), asList(args))]);
    } catch (error) {
      socket.send(encodeMessage(['error', id, errorMessage(error)]));
    }
  }
}
