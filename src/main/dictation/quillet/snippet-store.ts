// The user's named code snippets, newest first.
import { asList, asString, isRecord } from '../../../shared/basics/records.ts';
import { cutText } from '../../../shared/text/cut.ts';
import { logger } from '../../core/log/logger.ts';
import { readStoredJson, writeStoredJson } from '../../core/store/stored-json.ts';
import { nameWords } from './project/name-entry.ts';

const MAX_SNIPPETS = 200;
const MAX_SNIPPET_CHARS = 20_000;
const MAX_REQUEST_CHARS = 500;

export interface CodeSnippet {
  /** As it was spoken. */
  name: string;
  key: string;
  code: string;
  /** A language's id, or empty. */
  language: string;
  request: string;
  createdAt: string;
}

function snippetKey(name: string): string {
  return nameWords(name).join(' ');
}

function readSnippet(stored: unknown): CodeSnippet[] {
  if (!isRecord(stored) || typeof stored.name !== 'string' || typeof stored.code !== 'string') return [];
  const { name, code, language, request, createdAt } = stored;
  return [
    {
      name,
      key: snippetKey(name),
      code,
      language: asString(language),
      request: asString(request),
      createdAt: asString(createdAt),
    },
  ];
}

export class SnippetStore {
  readonly #file: () => string;

  constructor(file: () => string) {
    this.#file = file;
  }

  list(): CodeSnippet[] {
    return asList(readStoredJson(this.#file(), isRecord)?.snippets).flatMap(readSnippet);
  }

  find(name: string): CodeSnippet | undefined {
    const key = snippetKey(name);
    return key ? this.list().find((snippet) => snippet.key === key) : undefined;
  }

  /** Replaces a snippet of the same name. False when it was not stored. */
  put(name: string, code: string, language: string, request: string): boolean {
    const key = snippetKey(name);
    if (!key || !code.trim() || code.length > MAX_SNIPPET_CHARS) return false;
    const snippet = {
      name: name.trim(),
      key,
      code,
      language,
      request: cutText(request, MAX_REQUEST_CHARS),
      createdAt: new Date().toISOString(),
    };
    return this.#change((others) => [snippet, ...others].slice(0, MAX_SNIPPETS), key);
  }

  remove(name: string): boolean {
    const snippet = this.find(name);
    return snippet !== undefined && this.#change((others) => others, snippet.key);
  }

  /** Gives `change` all snippets but that of `key`. */
  #change(change: (others: CodeSnippet[]) => CodeSnippet[], key: string): boolean {
    try {
      const snippets = change(this.list().filter((snippet) => snippet.key !== key));
      writeStoredJson(this.#file(), { version: 1, snippets }, { indent: 2 });
      return true;
    } catch (error) {
      logger('quillet').warn('could not save the code snippets:', error);
      return false;
    }
  }
}
