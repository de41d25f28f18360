// What the model gave one call. Whatever does not fit ends the tool with a refusal that it can act on.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import {
  type Cell,
  emailsArg,
  idArg,
  limitArg,
  refuseUnknown,
  rowsArg,
  str,
  textArg,
} from '../../connections/services/arguments.ts';
import type { Refusal } from '../../connections/services/refusal.ts';
import { need, refused } from './outcomes.ts';

export class CallArguments {
  readonly values: UnknownRecord;
  readonly #tool: string;
  readonly #choice: string;

  /** `choice` is the argument that names the action. */
  constructor(tool: string, choice: string, values: UnknownRecord) {
    this.#tool = tool;
    this.#choice = choice;
    this.values = values;
  }

  /** Refuses every other argument. */
  takes(...keys: string[]): void {
    need(refuseUnknown(this.#tool, this.values, [this.#choice, ...keys]));
  }

  /** The empty text when it was left out. */
  text(key: string, max?: number): string {
    return need(textArg(this.values, key, { max })) ?? '';
  }

  requiredText(key: string, max?: number): string {
    return need(textArg(this.values, key, { required: true, max })) ?? '';
  }

  limit(fallback: number, max: number): number {
    return need(limitArg(this.values, fallback, max));
  }

  id(key: string, what: string): string {
    return need(idArg(this.values, key, what));
  }

  emails(key: string, isRequired = false): string[] {
    return need(emailsArg(this.values, key, isRequired));
  }

  rows(): Cell[][] {
    return need(rowsArg(this.values));
  }

  /** An argument that a reader of ids understands. */
  read(key: string, reader: (value: unknown) => string | null | Refusal, reason: string): string {
    return need(reader(this.values[key])) ?? refused(reason);
  }

  /** An argument of a form. */
  matching(key: string, form: RegExp, reason: string): string {
    const text = str(this.values[key]).trim();
    return form.test(text) ? text : refused(reason);
  }

  isTrue(key: string): boolean {
    return this.values[key] === true;
  }

  isGiven(key: string): boolean {
    return (this.values[key] ?? '') !== '';
  }
}
