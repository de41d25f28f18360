// What crosses the bridge's socket, and its binary form: the length of a JSON text, the text, then the bytes of
// every buffer in it. JSON alone would lose bytes, and the difference between absent and null. Runs on both sides.
import { joinBytes } from '../../../shared/basics/typed-arrays.ts';
import type { NoticeAnswer, VisitorNotice } from '../../../shared/bridge/visitor.ts';

export type PageMessage =
  | [kind: 'call', id: number, channel: string, args: unknown[]]
  | [kind: 'send', channel: string, args: unknown[]]
  | [kind: 'shows-notices']
  | [kind: 'notice-answer', answer: NoticeAnswer];

export type HostMessage =
  | [kind: 'result', id: number, value: unknown]
  | [kind: 'error', id: number, message: string]
  | [kind: 'push', channel: string, payload: unknown[]]
  | [kind: 'notice', notice: VisitorNotice];

const LENGTH_BYTES = 4;

const VIEWS = new Map<string, new (buffer: ArrayBuffer) => ArrayBufferView>(
  Object.entries({
    Uint8Array,
    Uint8ClampedArray,
    Int8Array,
    Uint16Array,
    Int16Array,
    Uint32Array,
    Int32Array,
    Float32Array,
    Float64Array,
    BigInt64Array,
    BigUint64Array,
    DataView,
  }),
);

/** Copying first is several times faster than building from entries, and keeps "__proto__" an ordinary key. */
function mapValues(record: object, change: (value: unknown) => unknown): object {
  const copy: Record<string, unknown> = { ...record };
  for (const key of Object.keys(copy)) copy[key] = change(copy[key]);
  return copy;
}

/** In the JSON, every list starts with a tag that says what it stands for. */
function pack(value: unknown, buffers: Uint8Array[]): unknown {
  if (value === undefined) return ['absent'];
  if (Object.is(value, -0)) return ['number', '-0'];
  if (typeof value === 'number') return Number.isFinite(value) ? value : ['number', String(value)];
  if (typeof value === 'string' || typeof value === 'boolean' || value === null) return value;
  if (typeof value !== 'object') throw new TypeError(`A ${typeof value} cannot cross the bridge.`);
  return packObject(value, buffers);
}

function packObject(value: object, buffers: Uint8Array[]): unknown {
  const packEach = (items: Iterable<unknown>) => Array.from(items, (item) => pack(item, buffers));
  const attach = (type: string, bytes: Uint8Array) => {
    buffers.push(bytes);
    return ['bytes', type, bytes.length];
  };
  if (Array.isArray(value)) return ['list', packEach(value)];
  if (value instanceof Set) return ['set', packEach(value)];
  if (value instanceof Map) return ['map', packEach(value)];
  if (value instanceof Date) return ['date', value.getTime()];
  if (value instanceof Error) return ['error', value.message];
  if (value instanceof ArrayBuffer) return attach('ArrayBuffer', new Uint8Array(value));
  if (!ArrayBuffer.isView(value)) return mapValues(value, (item) => pack(item, buffers));
  const type = String(Reflect.get(value, Symbol.toStringTag));
  if (!VIEWS.has(type)) throw new TypeError(`A ${type} cannot cross the bridge.`);
  return attach(type, new Uint8Array(value.buffer, value.byteOffset, value.byteLength));
}

function unpack(packed: unknown, take: (length: number) => ArrayBuffer): unknown {
  if (typeof packed !== 'object' || packed === null) return packed;
  if (!Array.isArray(packed)) return mapValues(packed, (item) => unpack(item, take));
  const [tag, content, length] = packed;
  const items = () => content.map((item: unknown) => unpack(item, take));
  switch (tag) {
    case 'json':
      return content;
    case 'absent':
      return undefined;
    case 'number':
      return Number(content);
    case 'list':
      return items();
    case 'set':
      return new Set(items());
    case 'map':
      return new Map(items());
    case 'date':
      return new Date(content ?? NaN);
    case 'error':
      return new Error(content);
    case 'bytes': {
      const View = VIEWS.get(content);
      return View ? new View(take(length)) : take(length);
    }
    default:
      throw new TypeError('The message holds a value of an unknown kind.');
  }
}

/** Whether JSON carries the value as it is. Most answers are records out of JSON files, and some hold thousands. */
function isPlainJson(value: unknown): boolean {
  if (typeof value === 'string' || typeof value === 'boolean' || value === null) return true;
  if (typeof value === 'number') return Number.isFinite(value) && !Object.is(value, -0);
  if (typeof value !== 'object') return false;
  if (Array.isArray(value)) {
    // A gap is found here too, where `every` would pass over it.
    for (const item of value) if (!isPlainJson(item)) return false;
    return true;
  }
  if (Object.getPrototypeOf(value) !== Object.prototype) return false;
  for (const key in value) if (!isPlainJson(Reflect.get(value, key))) return false;
  return true;
}

/** The pieces of a message in their order. Its buffers are not copied. Throws for what is not plain data. */
export function messageParts(message: PageMessage | HostMessage): Uint8Array[] {
  const buffers: Uint8Array[] = [];
  const packed = isPlainJson(message) ? ['json', message] : pack(message, buffers);
  const json = new TextEncoder().encode(JSON.stringify(packed));
  const length = new Uint8Array(LENGTH_BYTES);
  new DataView(length.buffer).setUint32(0, json.length);
  return [length, json, ...buffers];
}

/** Throws for what is not plain data. */
export function encodeMessage(message: PageMessage | HostMessage): Uint8Array<ArrayBuffer> {
  return joinBytes(messageParts(message));
}

/** Throws for bytes that `encodeMessage` did not make. */
export function decodeMessage(frame: Uint8Array): unknown {
  let offset = LENGTH_BYTES;
  function take(length: number): ArrayBuffer {
    if (!(length >= 0 && offset + length <= frame.length)) throw new RangeError('The message is cut short.');
    offset += length;
    return new Uint8Array(frame.subarray(offset - length, offset)).buffer;
  }
  const json = take(new DataView(frame.buffer, frame.byteOffset, frame.byteLength).getUint32(0));
  return unpack(JSON.parse(new TextDecoder().decode(json)), take);
}
