// What the reader and the writer of ZIP archives agree on.

export const LOCAL_HEADER = 0x04034b50;
export const CENTRAL_HEADER = 0x02014b50;
export const END_OF_CENTRAL = 0x06054b50;
/** Without their names and comments. */
export const LOCAL_HEADER_BYTES = 30;
export const CENTRAL_HEADER_BYTES = 46;
export const END_RECORD_BYTES = 22;
export const MAX_COMMENT_BYTES = 0xffff;

export const STORED = 0;
export const DEFLATED = 8;

export interface ArchivePart {
  /** With forward slashes, and none in front. */
  name: string;
  data: Buffer;
}
