// Building blocks of MP4 boxes. Every number is unsigned and big-endian.
import { joinBytes } from '../../../shared/basics/typed-arrays.ts';

function written(bytes: number, count: number, write: (view: DataView) => void): Uint8Array {
  const data = new Uint8Array(bytes * count);
  write(new DataView(data.buffer));
  return data;
}

export function u8(...values: number[]): Uint8Array {
  return Uint8Array.from(values);
}

export function u16(...values: number[]): Uint8Array {
  return written(2, values.length, (view) => values.forEach((value, at) => view.setUint16(at * 2, value)));
}

/** Negative numbers come out as signed ones are written. */
export function u32(...values: number[]): Uint8Array {
  return u32List(values);
}

/** For a table, which is too long for arguments. */
export function u32List(values: readonly number[]): Uint8Array {
  return written(4, values.length, (view) => values.forEach((value, at) => view.setUint32(at * 4, value)));
}

export function u64List(values: readonly number[]): Uint8Array {
  return written(8, values.length, (view) =>
    values.forEach((value, at) => view.setBigUint64(at * 8, BigInt(value))),
  );
}

export function zeros(count: number): Uint8Array {
  return new Uint8Array(count);
}

export function text(value: string): Uint8Array {
  return new TextEncoder().encode(value);
}

export function box(type: string, ...parts: Uint8Array[]): Uint8Array<ArrayBuffer> {
  const size = parts.reduce((sum, part) => sum + part.length, 8);
  return joinBytes([u32(size), text(type), ...parts]);
}

/** A box that begins with its version, always 0 here, and flags. */
export function fullBox(type: string, flags: number, ...parts: Uint8Array[]): Uint8Array<ArrayBuffer> {
  return box(type, u32(flags), ...parts);
}
