// A list that is read from its JSON file once and saved whole. Only what reached the disk counts as saved.
import fs from 'node:fs';
import { isRecord, type UnknownRecord } from '../../../../shared/basics/records.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';

interface FileForm<State> {
  name: string;
  /** The field that holds the list. A file without it is damaged. */
  list: string;
  /** Undefined when there is no file that can be used. */
  read: (stored: UnknownRecord | undefined) => State;
  toJson: (state: State) => unknown;
}

export class LoadedFile<State> {
  readonly #form: FileForm<State>;
  #loaded: { file: string; state: State } | undefined;

  constructor(form: FileForm<State>) {
    this.#form = form;
  }

  get file(): string {
    return dataPath(this.#form.name);
  }

  get current(): State {
    const { file } = this;
    if (this.#loaded?.file === file) return this.#loaded.state;
    const holdsList = (value: unknown): value is UnknownRecord =>
      isRecord(value) && Array.isArray(value[this.#form.list]);
    const stored = readStoredJson(file, holdsList);
    const state = this.#form.read(stored);
    // A file that is still there could not be read at the moment, so the next reading tries again.
    if (stored || !fs.existsSync(file)) this.#loaded = { file, state };
    return state;
  }

  /** Throws when it could not be saved; the list is then as it was. */
  save(state: State): void {
    const { file } = this;
    writeStoredJson(file, this.#form.toJson(state), { indent: 2 });
    this.#loaded = { file, state };
  }

  /** For what has happened, whether it can be saved or not. The next change saves it too. */
  keep(state: State): void {
    this.#loaded = { file: this.file, state };
    writeStoredJson(this.file, this.#form.toJson(state), { indent: 2 });
  }

  forget(): void {
    this.#loaded = undefined;
  }
}
