// Where the pointer is, and how long the user has been away. Our callers cannot wait for a reply, so both are read
// ahead: often while there is input, and seldom while there is none.
import type { Extensions } from 'x11';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { SECOND_MS, type Timer } from '../../../shared/basics/time.ts';
import type { Point } from '../../../shared/geometry/rect.ts';
import type { XConnection } from './connection.ts';

const BUSY_POLL_MS = 30;
const QUIET_POLL_MS = SECOND_MS;
/** The alarm rings for the first input after a pause of this length. */
const PAUSE_MS = 500;
/** Well past a pause, so that no input falls between the quick polls and the alarm. */
const QUIET_AFTER_MS = 2 * PAUSE_MS;

/**
 * X tells nobody of a pointer that was warped, but its count of idle time starts afresh, as it does for any input.
 * False on a server that keeps no such count.
 */
async function setInputAlarm(x: XConnection, ring: () => void): Promise<boolean> {
  const sync = await x.extension('sync').catch(() => undefined);
  if (!sync) return false;
  const counters = await x.ask<{ counter: number; name: string }[]>((reply) =>
    sync.ListSystemCounters(reply),
  );
  const counter = counters.find(({ name }) => name === 'IDLETIME')?.counter;
  if (counter === undefined) return false;
  x.onEvent(({ name }) => name === 'AlarmNotify' && ring());
  const testType = sync.TestType.NegativeTransition;
  sync.CreateAlarm(x.client.AllocID(), { counter, value: PAUSE_MS, testType, delta: 0, events: true });
  return true;
}

export class InputWatch {
  readonly #x: XConnection;
  readonly #saver: Extensions['screen-saver'] | undefined;
  readonly #moves = new Emitter<[Point]>();
  #pointer: Point = { x: 0, y: 0 };
  #idleMs = 0;
  #hasAlarm = false;
  #isStopped = false;
  #timer: Timer | undefined;

  readonly onPointerMoved = this.#moves.on;

  static async start(x: XConnection): Promise<InputWatch> {
    const watch = new InputWatch(x, await x.extension('screen-saver').catch(() => undefined));
    watch.#hasAlarm = await setInputAlarm(x, () => watch.#poll());
    await watch.#read();
    return watch;
  }

  private constructor(x: XConnection, saver: Extensions['screen-saver'] | undefined) {
    this.#x = x;
    this.#saver = saver;
  }

  pointer = () => ({ ...this.#pointer });
  idleSeconds = () => Math.floor(this.#idleMs / SECOND_MS);

  stop(): void {
    this.#isStopped = true;
    clearTimeout(this.#timer);
  }

  #poll(): void {
    // A read fails only when the display has gone, and then the program quits.
    if (!this.#isStopped) this.#read().catch(() => this.stop());
  }

  async #read(): Promise<void> {
    const [pointer, idleMs] = await Promise.all([this.#askPointer(), this.#askIdleTime()]);
    const hasMoved = pointer.x !== this.#pointer.x || pointer.y !== this.#pointer.y;
    this.#pointer = pointer;
    this.#idleMs = idleMs;
    const isQuiet = this.#hasAlarm && idleMs >= QUIET_AFTER_MS;
    clearTimeout(this.#timer);
    this.#timer = setTimeout(() => this.#poll(), isQuiet ? QUIET_POLL_MS : BUSY_POLL_MS).unref();
    if (hasMoved) this.#moves.emit(this.pointer());
  }

  async #askPointer(): Promise<Point> {
    const { client, root } = this.#x;
    const { rootX, rootY } = await this.#x.ask<{ rootX: number; rootY: number }>((reply) =>
      client.QueryPointer(root, reply),
    );
    return { x: rootX, y: rootY };
  }

  async #askIdleTime(): Promise<number> {
    const saver = this.#saver;
    if (!saver) return 0;
    return (await this.#x.ask<{ idle: number }>((reply) => saver.QueryInfo(this.#x.root, reply))).idle;
  }
}
