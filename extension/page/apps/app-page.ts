// What a web app needs to be asked for operations of its own.

/** Flat, as the program reads it. */
export type AppState = Record<string, string | undefined>;

export interface AppPage {
  integration: string;
  hosts: readonly string[];
  state(): AppState;
  /** Each starts what it is called, or throws a sentence that says why it cannot. "looked" changes nothing. */
  operations: Partial<Record<string, (args: Record<string, unknown>) => 'looked' | void>>;
  /** Operations that the site asks about once more, with the names of the button that says yes. */
  confirmedBy?: Partial<Record<string, RegExp>>;
}
