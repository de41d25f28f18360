// The system clipboard.

export interface ClipboardContent {
  text?: string;
  html?: string;
  rtf?: string;
  png?: Uint8Array;
}

export interface Clipboard {
  readText(): Promise<string>;
  /** With the line breaks of the system. */
  writeText(text: string): Promise<void>;
  /** Every format that we know and that the clipboard holds now. */
  read(): Promise<ClipboardContent>;
  /** Replaces the clipboard with all the given formats at once; with none, empties it. */
  write(content: ClipboardContent): Promise<void>;
  /** The media types on offer, also those that `read` does not know. */
  formats(): Promise<string[]>;
}
