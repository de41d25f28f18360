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
  /** The media types on offer, also those that `read` does not know, and the marks by which password managers tell a secret. */
  formats(): Promise<string[]>;
  /**
   * Makes what was written last ready to be pasted into the window in front, and names the keys that do so. Absent where
   * Ctrl+V pastes in every program.
   */
  pasteKeys?(): Promise<'ctrl+v' | 'shift+insert'>;
  /**
   * What is selected in the terminal in front, where Ctrl+C would end what runs there. Null in front of another program, and
   * absent where Ctrl+C copies in every program.
   */
  selectedInTerminal?(): Promise<string | null>;
  /** Whether a program fetches the text from now on. Nobody does where a paste went nowhere. Absent where that is not told. */
  nextFetch?(): Promise<boolean>;
}
