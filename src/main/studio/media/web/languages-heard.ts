// Which language a recording is in, by what the speech service says of its pieces.

export class LanguageCount {
  readonly #counts = new Map<string, number>();

  add(language: string | undefined): void {
    if (language) this.#counts.set(language, (this.#counts.get(language) ?? 0) + 1);
  }

  /** On a tie, the one that was heard first. */
  most(): string | undefined {
    return [...this.#counts].toSorted(([, one], [, other]) => other - one)[0]?.[0];
  }
}
