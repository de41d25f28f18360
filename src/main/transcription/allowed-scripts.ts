// The scripts that a transcript may be written in. One that is mostly in any other was decoded wrongly.
import type { ScriptName } from '../../shared/language/languages.ts';

let allowed: ReadonlySet<ScriptName> = new Set(['Latin']);

export function setAllowedScripts(scripts: Iterable<ScriptName>): void {
  allowed = new Set(['Latin', ...scripts]);
}

export function currentAllowedScripts(): ReadonlySet<ScriptName> {
  return allowed;
}
