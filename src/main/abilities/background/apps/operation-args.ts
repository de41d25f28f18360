// Holds the model's arguments to what an operation declares.
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { ArgValue, OperationArg, OperationArgs } from './integration.ts';

export type Validated = { ok: true; args: OperationArgs } | { ok: false; refused: string };

/** A value, nothing when an optional one is left out, or why it is refused. */
type Read = { value?: ArgValue } | { refused: string };

function readNumber({ name, min, max }: OperationArg, given: unknown): Read {
  const value = typeof given === 'number' ? given : Number(given);
  if (!Number.isFinite(value)) return { refused: `"${name}" must be a number, not ${JSON.stringify(given)}` };
  if (min !== undefined && value < min) return { refused: `"${name}" must be at least ${min}` };
  if (max !== undefined && value > max) return { refused: `"${name}" must be at most ${max}` };
  return { value };
}

function readBoolean({ name }: OperationArg, given: unknown): Read {
  if (typeof given === 'boolean') return { value: given };
  if (given === 'true' || given === 'false') return { value: given === 'true' };
  return { refused: `"${name}" must be true or false, not ${JSON.stringify(given)}` };
}

const missing = ({ name, required, describe }: OperationArg): Read =>
  required ? { refused: `"${name}" is required — ${describe}` } : {};

function readText(arg: OperationArg, given: unknown): Read {
  const { name, oneOf, pattern, describe } = arg;
  if (typeof given !== 'string') return { refused: `"${name}" must be text, not ${JSON.stringify(given)}` };
  const value = given.trim();
  if (!value) return missing(arg);
  if (oneOf && !oneOf.includes(value))
    return { refused: `"${name}" must be one of ${oneOf.join(', ')} — got ${JSON.stringify(value)}` };
  if (pattern && !pattern.test(value))
    return { refused: `"${name}" is not in the form this operation accepts — ${describe}` };
  return { value };
}

function readArg(arg: OperationArg, given: unknown): Read {
  if (given === undefined || given === null || given === '') return missing(arg);
  if (arg.type === 'number') return readNumber(arg, given);
  return arg.type === 'boolean' ? readBoolean(arg, given) : readText(arg, given);
}

/** The first thing wrong ends the check. */
export function validateArgs(declared: readonly OperationArg[], given: UnknownRecord): Validated {
  const unknown = Object.keys(given).find((key) => !declared.some(({ name }) => name === key));
  if (unknown !== undefined) {
    const names = declared.map(({ name }) => name).join(', ') || 'no arguments';
    return { ok: false, refused: `"${unknown}" is not an argument of this operation (it takes ${names})` };
  }
  const args: OperationArgs = {};
  for (const arg of declared) {
    const read = readArg(arg, given[arg.name]);
    if ('refused' in read) return { ok: false, refused: read.refused };
    if (read.value !== undefined) args[arg.name] = read.value;
  }
  return { ok: true, args };
}
