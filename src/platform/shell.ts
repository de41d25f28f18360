// Handing addresses and files to the rest of the desktop. Each rejects when the desktop refuses.

export interface Shell {
  openExternal(url: string): Promise<void>;
  openPath(path: string): Promise<void>;
  showInFolder(path: string): Promise<void>;
  trash(path: string): Promise<void>;
}
