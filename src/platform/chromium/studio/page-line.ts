// The main process's end of a port, over a socket that only the window's page can open.
import type { WebSocket } from 'ws';
import { Emitter, type Unsubscribe } from '../../../shared/basics/emitter.ts';
import { asList } from '../../../shared/basics/records.ts';
import type { PagePort } from '../../studio.ts';
import { newSecret } from '../pages/bridge-line.ts';
import { PORT_CHANNEL } from '../pages/page-protocol.ts';
import type { SocketLine } from '../pages/page-server.ts';
import { decodeMessage, encodeMessage } from '../pages/wire.ts';

export class PageLine implements SocketLine, PagePort {
  readonly secrets = [newSecret()];
  readonly #messages = new Emitter<[unknown]>();
  readonly #losses = new Emitter();
  readonly #socket = Promise.withResolvers<WebSocket>();
  readonly #unheard: unknown[] = [];
  #isHeard = false;
  #isLost = false;

  /** The page speaks as soon as it has its end, which may be before anybody listens. */
  onMessage(listener: (message: unknown) => void): Unsubscribe {
    const stop = this.#messages.on(listener);
    this.#isHeard = true;
    // Not before the listener has been told how to stop.
    queueMicrotask(() => this.#unheard.splice(0).forEach((message) => this.#messages.emit(message)));
    return stop;
  }

  onLost(listener: () => void): Unsubscribe {
    if (this.#isLost) queueMicrotask(listener);
    return this.#losses.on(listener);
  }

  accept(socket: WebSocket): void {
    socket.on('error', () => socket.terminate());
    socket.on('close', () => this.lose());
    socket.on('message', (frame: Buffer) => this.#receive(frame));
    this.#socket.resolve(socket);
  }

  async post(message: object): Promise<void> {
    const frame = encodeMessage(['push', PORT_CHANNEL, [message]]);
    const socket = await this.#socket.promise;
    await new Promise<void>((resolve) => socket.send(frame, () => resolve()));
  }

  close(): void {
    void this.#socket.promise.then((socket) => socket.terminate());
    this.lose();
  }

  lose(): void {
    if (this.#isLost) return;
    this.#isLost = true;
    this.#losses.emit();
  }

  #receive(frame: Buffer): void {
    const [, , payload] = asList(decodeMessage(frame));
    const [message] = asList(payload);
    if (this.#isHeard) this.#messages.emit(message);
    else this.#unheard.push(message);
  }
}
