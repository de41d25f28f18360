// How a feature reports that something happened.
import type { Unsubscribe } from '../../../shared/basics/emitter.ts';
import type { UnknownRecord } from '../../../shared/basics/records.ts';
import type { EventPayload, EventType } from '../../../shared/telemetry/event-schema.ts';
import { logger } from '../log/logger.ts';
import { isIncognito } from '../store/incognito.ts';
import { eventLine } from './event-line.ts';
import { bufferLine } from './outbox/batches.ts';
import { consent } from './outbox/connection.ts';
import { queueFeedback } from './outbox/feedback-queue.ts';

const log = logger('events');

type Listener = (type: EventType, payload: Readonly<UnknownRecord>) => void;

const listeners = new Set<Listener>();

/** A listener hears every event outside incognito, consent or not, with the content that is never stored. */
export function onEmitted(listener: Listener): Unsubscribe {
  listeners.add(listener);
  return () => void listeners.delete(listener);
}

function record(type: EventType, payload: object): void {
  if (!consent().events) return;
  if (type === 'feedback.sent') return void queueFeedback(payload);
  const line = eventLine(type, payload);
  if (line) bufferLine(line);
}

/** Never throws. */
export function emit<Type extends EventType>(type: Type, payload: EventPayload<Type>): void {
  if (isIncognito()) return;
  for (const listener of listeners) {
    try {
      listener(type, payload);
    } catch (error) {
      log.warn('a listener failed:', error);
    }
  }
  try {
    record(type, payload);
  } catch (error) {
    log.warn('could not record an event:', error);
  }
}
