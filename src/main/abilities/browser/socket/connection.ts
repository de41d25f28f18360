// One admitted WebSocket: whole text messages in and out, and one notice when it ends.
import type { Duplex } from 'node:stream';
import { logger } from '../../../core/log/logger.ts';
import { encodeFrame, type Frame, FrameReader, MAX_FRAME_BYTES, OPCODE } from './frames.ts';

const log = logger('bridge');

/** Browsers send a long message, such as a screenshot, in many fragments. */
export const MAX_MESSAGE_BYTES = 64 * 1024 * 1024;
/** How long a peer has to read our close frame and hang up. */
const LINGER_MS = 2000;

/** What the opening request said. A missing header is the empty text. */
export interface Peer {
  origin: string;
  userAgent: string;
  clientHints: string;
  peerPort: number | undefined;
}

export interface ConnectionEvents {
  onMessage(connection: WsConnection, text: string): void;
  onClose(connection: WsConnection): void;
}

export class WsConnection {
  readonly data: Peer;
  /** A peer whose message grows beyond this is dropped. */
  maxMessageBytes = MAX_MESSAGE_BYTES;
  readonly #socket: Duplex;
  readonly #events: ConnectionEvents;
  readonly #reader = new FrameReader();
  #message: { fragments: Buffer[]; bytes: number } | null = null;
  #open = true;

  constructor(socket: Duplex, data: Peer, events: ConnectionEvents) {
    this.data = data;
    this.#socket = socket;
    this.#events = events;
    socket.on('data', (chunk: Buffer) => this.#receive(chunk));
    // An HTTP server's sockets stay half open, so a peer that only hangs up would never be missed.
    socket.on('end', () => this.close());
    socket.on('error', () => this.#ended());
    socket.on('close', () => this.#ended());
  }

  get open(): boolean {
    return this.#open;
  }

  send(text: string): void {
    if (this.#open) this.#write(OPCODE.text, Buffer.from(text));
  }

  close(): void {
    if (!this.#open) return;
    this.#write(OPCODE.close);
    this.#socket.end();
    setTimeout(() => this.#socket.destroy(), LINGER_MS).unref();
    this.#ended();
  }

  #ended(): void {
    if (!this.#open) return;
    this.#open = false;
    this.#events.onClose(this);
  }

  #write(opcode: number, payload?: Buffer): void {
    try {
      this.#socket.write(encodeFrame(opcode, payload));
    } catch (error) {
      log.warn('socket write failed:', error);
    }
  }

  #receive(chunk: Buffer): void {
    if (!this.#open) return;
    for (const frame of this.#reader.read(chunk, Math.min(this.maxMessageBytes, MAX_FRAME_BYTES))) {
      if (frame === 'malformed') this.#drop('dropping a connection that sent a malformed frame');
      else this.#handle(frame);
      if (!this.#open) return;
    }
  }

  #drop(why: string): void {
    log.warn(why);
    this.close();
  }

  #handle({ final, opcode, payload }: Frame): void {
    if (opcode === OPCODE.close) return this.close();
    if (opcode === OPCODE.ping) return this.#write(OPCODE.pong, payload);
    if (opcode === OPCODE.text) this.#message = { fragments: [], bytes: 0 };
    else if (opcode !== OPCODE.continuation) return;

    const message = this.#message;
    if (!message) return;
    if (payload.length > 0) message.fragments.push(payload);
    message.bytes += payload.length;
    if (message.bytes > this.maxMessageBytes)
      return this.#drop('dropping a connection that sent an oversized message');
    if (!final) return;

    this.#message = null;
    try {
      this.#events.onMessage(this, Buffer.concat(message.fragments).toString());
    } catch (error) {
      log.error('message handler threw:', error);
    }
  }
}
