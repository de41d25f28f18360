// A small state of the chat: read from its sealed file once, and written whole. What cannot be sealed stays in memory.
import { parseJson } from '../../../../shared/basics/records.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { readSealedText, writeSealedFile } from '../../../core/store/sealed.ts';
import { removeQuietly } from '../../../core/store/upkeep.ts';

export class SealedState<State> {
  readonly #name: string;
  readonly #read: (stored: unknown) => State;
  #loaded: { file: string; state: State } | undefined;

  constructor(name: string, read: (stored: unknown) => State) {
    this.#name = name;
    this.#read = read;
  }

  get current(): State {
    const file = dataPath(this.#name);
    if (this.#loaded?.file !== file)
      this.#loaded = { file, state: this.#read(parseJson(readSealedText(file) ?? '')) };
    return this.#loaded.state;
  }

  set current(state: State) {
    this.#loaded = { file: dataPath(this.#name), state };
  }

  /** Goes back to the state of a chat that is new. */
  forget(): void {
    const file = dataPath(this.#name);
    removeQuietly(file);
    this.#loaded = { file, state: this.#read(undefined) };
  }

  save(stored: unknown): void {
    writeSealedFile(dataPath(this.#name), JSON.stringify(stored));
  }
}
