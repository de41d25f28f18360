// A small state that lives in memory and is saved whole after every change.
import { isRecord } from '../../shared/basics/records.ts';
import { dataPath } from '../core/store/data-folder.ts';
import { readStoredJson, writeStoredJson } from '../core/store/stored-json.ts';

export class KeptState<State> {
  readonly #name: string;
  readonly #clean: (stored: unknown) => State;
  readonly #onSaveFailed: (error: unknown) => void;
  #loaded: { file: string; state: State } | undefined;

  constructor(name: string, clean: (stored: unknown) => State, onSaveFailed: (error: unknown) => void) {
    this.#name = name;
    this.#clean = clean;
    this.#onSaveFailed = onSaveFailed;
  }

  get current(): State {
    const file = dataPath(this.#name);
    if (this.#loaded?.file !== file)
      this.#loaded = { file, state: this.#clean(readStoredJson(file, isRecord)) };
    return this.#loaded.state;
  }

  /** When it cannot be saved, the state in memory goes on. */
  change(next: (state: State) => State): void {
    this.#loaded = { state: next(this.current), file: dataPath(this.#name) };
    try {
      writeStoredJson(this.#loaded.file, this.#loaded.state);
    } catch (error) {
      this.#onSaveFailed(error);
    }
  }
}
