// A small state that is read from its JSON file once, lives in memory, and is saved whole.
import { isRecord } from '../../../shared/basics/records.ts';
import { dataPath } from './data-folder.ts';
import { readStoredJson, type StoredJsonOptions, writeStoredJson } from './stored-json.ts';

export class KeptState<State> {
  readonly #name: string;
  readonly #clean: (stored: unknown) => State;
  readonly #onSaveFailed: (error: unknown) => void;
  readonly #format: StoredJsonOptions;
  #loaded: { file: string; state: State } | undefined;

  constructor(
    name: string,
    clean: (stored: unknown) => State,
    onSaveFailed: (error: unknown) => void,
    format: StoredJsonOptions = {},
  ) {
    this.#name = name;
    this.#clean = clean;
    this.#onSaveFailed = onSaveFailed;
    this.#format = format;
  }

  get current(): State {
    const file = dataPath(this.#name);
    if (this.#loaded?.file !== file)
      this.#loaded = { file, state: this.#clean(readStoredJson(file, isRecord)) };
    return this.#loaded.state;
  }

  change(next: (state: State) => State): void {
    this.#loaded = { state: next(this.current), file: dataPath(this.#name) };
    this.save();
  }

  /** For a state that was changed in place; `tidy` has the last word. When it cannot be saved, it goes on in memory. */
  save(tidy = (state: State) => state): void {
    try {
      if (this.#loaded) writeStoredJson(this.#loaded.file, tidy(this.#loaded.state), this.#format);
    } catch (error) {
      this.#onSaveFailed(error);
    }
  }

  /** The next reading goes to the file again. */
  forget(): void {
    this.#loaded = undefined;
  }
}
