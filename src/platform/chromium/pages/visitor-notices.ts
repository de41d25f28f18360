// Without a display, the pages in the user's own browser are the only place for notifications. Each stays until it is
// closed there, so one that comes while no page is open, or before a reload, is not lost.
import type { WebSocket } from 'ws';
import { asNumber, asRecord } from '../../../shared/basics/records.ts';
import type { Notice } from '../../notifications.ts';
import { encodeMessage } from './wire.ts';

const MOST_KEPT = 20;

function send(
  visitor: WebSocket,
  id: number,
  { title, body, silent = false, isPassing = false }: Notice,
  isOver = false,
): void {
  visitor.send(encodeMessage(['notice', { id, title, body, silent, isPassing, isOver }]));
}

export class VisitorNotices {
  readonly #kept = new Map<number, Notice>();
  readonly #visitors = new Set<WebSocket>();
  #lastId = 0;

  show(notice: Notice): () => void {
    const id = ++this.#lastId;
    this.#kept.set(id, notice);
    this.#kept.delete(id - MOST_KEPT);
    for (const visitor of this.#visitors) send(visitor, id, notice);
    return () => {
      if (!this.#kept.delete(id)) return;
      for (const visitor of this.#visitors) send(visitor, id, notice, true);
    };
  }

  /** A page that shows notices from now on. It gets those that are still open, of which each has sounded before. */
  welcome(visitor: WebSocket): void {
    this.#visitors.add(visitor);
    visitor.once('close', () => this.#visitors.delete(visitor));
    for (const [id, notice] of this.#kept) send(visitor, id, { ...notice, silent: true });
  }

  /** It comes from a page, so it can be anything. */
  takeAnswer(answer: unknown): void {
    const { id, isPressed } = asRecord(answer);
    const notice = this.#kept.get(asNumber(id));
    this.#kept.delete(asNumber(id));
    if (isPressed === true) notice?.onClick?.();
  }
}
