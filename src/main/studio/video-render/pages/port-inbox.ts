// Receives what the encoding page says: each message goes to whoever waits for its kind, or else to one listener.
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, asString, isOneOf } from '../../../../shared/basics/records.ts';
import type { FromEncoder } from '../../../../shared/video-render/port-messages.ts';
import type { PagePort } from '../../../../platform/studio.ts';

const KNOWN_TYPES = [
  'ready',
  'read',
  'started',
  'data',
  'ack',
  'drawn',
  'finished',
  'checking',
  'verified',
  'error',
] as const satisfies readonly FromEncoder['t'][];

type Answer<T extends FromEncoder['t']> = Extract<FromEncoder, { t: T }>;

const USUAL_WAIT_MS = 120_000;
const CLOSED = 'the encoder is closed';

interface Wait {
  type: string;
  /** None any more once it has run out. */
  silence: NodeJS.Timeout | undefined;
  settle(message: FromEncoder): void;
  reject(error: Error): void;
}

function isKnown(message: unknown): message is FromEncoder {
  return isOneOf(asRecord(message).t, KNOWN_TYPES);
}

function isAnswer<T extends FromEncoder['t']>(message: FromEncoder, type: T): message is Answer<T> {
  return message.t === type;
}

export class PortInbox {
  /** The first failure, or the empty text. */
  error = '';
  /** Messages that nobody could use. */
  dropped = 0;
  readonly #side: (message: FromEncoder) => void;
  readonly #stopListening: () => void;
  readonly #failure = Promise.withResolvers<never>();
  readonly #waits = new Set<Wait>();
  #isClosed = false;

  constructor(port: PagePort, side: (message: FromEncoder) => void) {
    this.#side = side;
    const stops = [
      port.onMessage((message) => this.#receive(message)),
      port.onLost(() => this.fail('the encoding page was lost')),
    ];
    this.#stopListening = () => stops.forEach((stop) => stop());
    this.#failure.promise.catch(() => {});
  }

  /**
   * The next message of a type, in the order in which they were asked for. The page may be slow: it is given up only
   * when it has said nothing at all for `silenceMs`.
   */
  next<T extends FromEncoder['t']>(type: T, silenceMs = USUAL_WAIT_MS): Promise<Answer<T>> {
    if (this.error || this.#isClosed) return Promise.reject(new Error(this.error || CLOSED));
    const { promise, resolve, reject } = Promise.withResolvers<Answer<T>>();
    const wait: Wait = {
      type,
      silence: setTimeout(() => reject(new Error(`the encoder did not answer (${type})`)), silenceMs),
      reject,
      settle: (message) => isAnswer(message, type) && resolve(message),
    };
    // One that ran out stays, and takes the late answer to itself.
    this.#waits.add(wait);
    return promise.finally(() => {
      clearTimeout(wait.silence);
      wait.silence = undefined;
    });
  }

  /** What `work` gives, unless the export fails first. */
  orFailure<T>(work: Promise<T>): Promise<T> {
    return Promise.race([work, this.#failure.promise]);
  }

  /** Only the first failure counts. It ends every wait at once. */
  fail(message: string): void {
    if (this.error || this.#isClosed) return;
    this.error = message;
    this.#rejectAll(message);
  }

  close(): void {
    if (this.#isClosed) return;
    this.#isClosed = true;
    this.#stopListening();
    this.#rejectAll(this.error || CLOSED);
  }

  #rejectAll(message: string): void {
    const error = new Error(message);
    for (const wait of this.#waits) wait.reject(error);
    this.#waits.clear();
    this.#failure.reject(error);
  }

  #receive(message: unknown): void {
    if (this.#isClosed || !isKnown(message)) {
      this.dropped++;
      return;
    }
    for (const { silence } of this.#waits) silence?.refresh();
    if (message.t === 'error') return this.fail(asString(message.message) || 'the encoder failed');
    try {
      const wait = Array.from(this.#waits).find(({ type }) => type === message.t);
      if (wait) this.#waits.delete(wait);
      if (wait) wait.settle(message);
      else this.#side(message);
    } catch (error) {
      this.fail(`a message from the encoder could not be handled: ${errorMessage(error)}`);
    }
  }
}
