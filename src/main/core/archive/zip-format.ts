// What the reader and the writer of ZIP archives agree on.

export const LOCAL_HEADER = 0x04034b50;
export const CENTRAL_HEADER = 0x02014b50;
export const END_OF_CENTRAL = 0x06054b50;
export const STORED = 0;
export const DEFLATED = 8;

export interface ArchivePart {
  /** With forward slashes, and none in front. */
  name: string;
  data: Buffer;
}
