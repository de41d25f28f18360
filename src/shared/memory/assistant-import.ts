// What an import from the user's other assistants comes to.
import type { ChatSite } from '../browser/chat.ts';
import { type Sayable } from '../language/said.ts';

/** What has to be true for an assistant's import to count as done. */
export interface ImportCriterion {
  source: ChatSite;
  kind: 'file' | 'provenance';
  text: string;
  /** The import file's path, or what the facts are marked with. */
  target: string;
  met: boolean;
}

export interface SourceImportReport {
  source: ChatSite;
  status: 'imported' | 'failed' | 'cancelled' | 'no-browser' | 'not-signed-in';
  /** Written or not. */
  file: string;
  /** New and updated facts. */
  saved: number;
  criteria: ImportCriterion[];
  /** For the user. */
  message: Sayable;
}

export interface AssistantImportResult {
  /** At least one assistant's facts came in. */
  ok: boolean;
  /** In the order in which they were asked. */
  sources: SourceImportReport[];
  summary: Sayable;
  /** The browser helper lacks a command. */
  helperOutdated?: true;
}
