// The pictures that a document shows.

export interface Picture {
  bytes: Uint8Array;
  type: 'png' | 'jpeg' | 'gif';
  /** In pixels. */
  width: number;
  height: number;
}

/** By their addresses in the text. */
export type Pictures = Readonly<Record<string, Picture>>;
