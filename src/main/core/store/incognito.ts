// The privacy switch. While it is on nothing new is stored and nothing of the user's is queued for upload.
// Work outlives the moment it began, so each piece of work carries a scope through its awaited steps:
// once incognito has touched it, it stays private to its end.
import { AsyncLocalStorage } from 'node:async_hooks';
import { Emitter } from '../../../shared/basics/emitter.ts';
import { logger } from '../log/logger.ts';

const log = logger('incognito');

interface PrivacyScope {
  readonly private: boolean;
  /** How often the switch had moved when the work began. */
  readonly generation: number;
}

/** Runs work, and all that it starts, inside a captured scope. */
export type ScopeRunner = <Result>(work: () => Result) => Result;

const scopes = new AsyncLocalStorage<PrivacyScope | undefined>();
const switched = new Emitter<[on: boolean]>();
let switchedOn = false;
let generation = 0;
let recordingPrivacy: ScopeRunner | undefined;

/** Whether the work that is running now is private. Ask this before storing or uploading. */
export function isIncognito(): boolean {
  const scope = scopes.getStore();
  return switchedOn || (scope !== undefined && (scope.private || scope.generation !== generation));
}

/** The bare switch, for showing its state. */
export function incognitoOn(): boolean {
  return switchedOn;
}

export const onIncognito = switched.on;

export function setIncognito(on: boolean): boolean {
  if (on === switchedOn) return switchedOn;
  switchedOn = on;
  generation++;
  log.info(on ? 'on — nothing is saved, memory is read-only' : 'off');
  // Listeners belong to no piece of work, whoever moved the switch.
  outsidePrivacyScope(() => switched.emit(on));
  return switchedOn;
}

export function capturePrivacyScope(): ScopeRunner {
  const scope = { private: isIncognito(), generation };
  return (work) => scopes.run(scope, work);
}

/** For later steps of work that began in private. */
export const privately: ScopeRunner = (work) => scopes.run({ private: true, generation }, work);

/** For what outlives the work that sets it off, such as a schedule: it must not inherit that work's privacy. */
export const outsidePrivacyScope: ScopeRunner = (work) => scopes.run(undefined, work);

/** Each call of the result is a piece of work with a scope of its own. */
export function privacyScoped<This, Args extends unknown[], Result>(
  work: (this: This, ...args: Args) => Result,
): (this: This, ...args: Args) => Result {
  return function (...args) {
    return capturePrivacyScope()(() => work.apply(this, args));
  };
}

/**
 * For what a page asks to change in a store that incognito only reads. The user is told, and the page takes nothing for
 * saved or deleted that is not.
 */
export function readOnlyInIncognito<Args extends unknown[], Result>(
  refusal: string,
  change: (...args: Args) => Result,
): (...args: Args) => Result {
  return (...args) => {
    if (isIncognito()) throw new Error(refusal);
    return change(...args);
  };
}

/** Called when a recording becomes active: every later step of that dictation shares the scope of its start. */
export function captureRecordingPrivacy(): void {
  recordingPrivacy = capturePrivacyScope();
}

/** For a recording whose words turn out to be a secret. */
export function keepRecordingPrivate(): void {
  recordingPrivacy = privately;
}

export function dictationScoped<Args extends unknown[], Result>(
  handler: (...args: Args) => Result,
): (...args: Args) => Result {
  return (...args) => (recordingPrivacy ?? capturePrivacyScope())(() => handler(...args));
}
