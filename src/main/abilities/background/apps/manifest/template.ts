// Texts of a manifest that name an operation's arguments: "type {move}".
import { asString } from '../../../../../shared/basics/records.ts';
import type { OperationArgs } from '../integration.ts';

/** A name without an argument stays as it is written. */
export function template(text: unknown, args: OperationArgs): string {
  return asString(text).replace(/\{([a-z]\w*)\}/gi, (placeholder, name: string) =>
    Object.hasOwn(args, name) ? String(args[name]) : placeholder,
  );
}
