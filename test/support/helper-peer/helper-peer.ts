// A scripted Windows helper. The program starts a real process and speaks the real line protocol to it; the
// answers are decided here, in the test's own process.
import { once } from 'node:events';
import { createServer, type Socket } from 'node:net';
import path from 'node:path';
import { createInterface } from 'node:readline';
import type { HelperCommand } from '../../../src/main/core/win32/commands.ts';
import type { HelperLaunch } from '../../../src/main/core/win32/helper-process.ts';
import { asNumber, asRecord, type UnknownRecord } from '../../../src/shared/basics/records.ts';
import { USUAL_REPLIES } from './usual-replies.ts';

export interface PeerRequest {
  id: string;
  command: string;
  argument: string;
}

/** A record is sent as JSON and a text as it stands; null is never answered; "CRASH" ends the process. */
type Reply = UnknownRecord | string | null;
export type PeerAnswer = Reply | ((request: PeerRequest) => Reply | Promise<Reply>);

/** No reply will come, and the caller learns so at once instead of at its time-out. The helper stays up. */
export const GARBLED = '{"cut off';
export const CRASH = 'CRASH';

/** The text in an argument's first field. */
export function decodeHelperArg(argument: string): string {
  return Buffer.from(argument.replace(/\|.*/, ''), 'base64').toString('utf16le');
}

export class HelperPeer {
  readonly requests: PeerRequest[] = [];
  /** What each new process prints first. */
  greeting = '\uFEFFready\r\n';
  starts = 0;

  readonly #always = new Map<string, PeerAnswer>(Object.entries(USUAL_REPLIES));
  readonly #queued = new Map<string, PeerAnswer[]>();
  readonly #server = createServer({ noDelay: true }, (socket) => this.#serve(socket));
  #socket: Socket | undefined;

  /** Resolves with the command that starts a process of this peer. */
  async listen(): Promise<HelperLaunch> {
    await once(this.#server.listen(0, '127.0.0.1'), 'listening');
    const port = asNumber(asRecord(this.#server.address()).port);
    return { program: process.execPath, args: [path.join(import.meta.dirname, 'relay.ts'), String(port)] };
  }

  always(command: HelperCommand, answer: PeerAnswer): void {
    this.#always.set(command, answer);
  }

  /** Answers for the next requests of that command, one each. */
  next(command: HelperCommand, ...answers: PeerAnswer[]): void {
    this.#queued.set(command, [...(this.#queued.get(command) ?? []), ...answers]);
  }

  /** The arguments of the requests of that command so far. */
  sent(command: HelperCommand): string[] {
    return this.requests.filter((request) => request.command === command).map(({ argument }) => argument);
  }

  typed(): string[] {
    return this.sent('type').map(decodeHelperArg);
  }

  /** Prints anything at all on the helper's output. */
  print(output: string | Uint8Array): void {
    this.#socket?.write(output);
  }

  crash(): void {
    this.#socket?.destroy();
  }

  close(): void {
    this.crash();
    this.#server.close();
  }

  #serve(socket: Socket): void {
    this.starts++;
    this.#socket = socket.on('error', () => {});
    socket.write(this.greeting);
    createInterface({ input: socket })
      .on('error', () => {})
      .on('line', (line) => void this.#answer(socket, line));
  }

  async #answer(socket: Socket, line: string): Promise<void> {
    const [id = '', command = '', argument = ''] = line.split('\t');
    const request = { id, command, argument };
    this.requests.push(request);
    const queue = this.#queued.get(command);
    const answer = queue?.length ? queue.shift() : this.#always.get(command);
    const reply = typeof answer === 'function' ? await answer(request) : answer;
    if (reply === CRASH) socket.destroy();
    else if (reply) socket.write(`${id}\t${typeof reply === 'string' ? reply : JSON.stringify(reply)}\r\n`);
  }
}
