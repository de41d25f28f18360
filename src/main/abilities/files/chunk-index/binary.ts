// Tells text from binary data by its first bytes.
import { oldFormat } from '../../documents/formats/old-formats.ts';
import { binarySize } from '../operation.ts';

export const SNIFF_BYTES = 8192;
const MAX_CONTROL_SHARE = 0.1;

export function looksBinary(bytes: Uint8Array): boolean {
  const controls = bytes.filter((byte) => byte < 9 || (byte >= 14 && byte <= 31));
  return controls.includes(0) || controls.length > bytes.length * MAX_CONTROL_SHARE;
}

export function binaryReason(path: string, size: number): string {
  const old = oldFormat(path);
  if (old) return `${path} is ${old}`;
  return `${path} is ${binarySize(size)} of binary data, not text — reading it would return pages of nonsense`;
}
