// One admitted WebSocket: whole text messages in and out, and one notice when it ends.
import { WebSocket } from 'ws';
import { logger } from '../../../core/log/logger.ts';

const log = logger('bridge');

/** How long a peer has to answer our close frame. */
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
  readonly #socket: WebSocket;
  readonly #events: ConnectionEvents;
  readonly #admit: () => void;
  readonly #ended = new AbortController();

  constructor(socket: WebSocket, data: Peer, events: ConnectionEvents, admit: () => void) {
    this.data = data;
    this.#socket = socket;
    this.#events = events;
    this.#admit = admit;
    socket.on('message', (bytes: Buffer, isBinary: boolean) => {
      if (this.open && !isBinary) this.#deliver(bytes.toString());
    });
    socket.on('error', (error) => {
      log.warn('dropping a connection:', error.message);
      this.close();
    });
    socket.on('close', () => this.#end());
  }

  get open(): boolean {
    return !this.ended.aborted && this.#socket.readyState === WebSocket.OPEN;
  }

  get ended(): AbortSignal {
    return this.#ended.signal;
  }

  /** Lifts the limit on what a stranger may send. */
  admit(): void {
    this.#admit();
  }

  send(text: string): void {
    if (this.open) this.#socket.send(text);
  }

  close(): void {
    if (this.ended.aborted) return;
    this.#socket.close();
    setTimeout(() => this.#socket.terminate(), LINGER_MS).unref();
    this.#end();
  }

  /** Hangs up without a word, and delivers nothing more. */
  drop(): void {
    this.#socket.terminate();
    this.#end();
  }

  #end(): void {
    if (this.ended.aborted) return;
    this.#ended.abort();
    this.#events.onClose(this);
  }

  #deliver(text: string): void {
    try {
      this.#events.onMessage(this, text);
    } catch (error) {
      log.error('message handler threw:', error);
    }
  }
}
