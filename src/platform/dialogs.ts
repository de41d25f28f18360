// Message boxes and file choosers.
import type { AppWindow } from './windows.ts';

export interface MessageBox {
  type: 'info' | 'question' | 'warning' | 'error';
  title: string;
  message: string;
  detail?: string;
  buttons: string[];
  defaultId?: number;
  cancelId?: number;
  parent?: AppWindow;
  /** Takes the box away, which counts as cancelled. */
  signal?: AbortSignal;
}

export interface FileChoice {
  title?: string;
  defaultPath?: string;
  filters?: { name: string; extensions: string[] }[];
  parent?: AppWindow;
}

export interface Dialogs {
  /** Without it nobody can answer, and each counts as cancelled. */
  isSupported(): boolean;
  /** Resolves with the index of the chosen button. */
  message(box: MessageBox): Promise<number>;
  /** Resolves with no paths when the user cancels. */
  open(choice: FileChoice & { pick: 'file' | 'files' | 'folder' }): Promise<string[]>;
  save(choice: FileChoice): Promise<string | null>;
}
