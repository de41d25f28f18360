// Refuses a command that would walk a whole drive or the user's whole profile.
import { homeFolder } from '../../../core/files/known-folders.ts';
import { normalisePath } from '../../../core/files/normalise-path.ts';
import { isRemovable } from '../../../core/machine/owner.ts';

const MAX_QUICK_DEPTH = 3;

const RECURSIVE_LISTING = /\b(?:get-childitem|gci|ls|dir)\b[^|;]*(?:-recurse|\s\/s)\b/i;
const DEPTH_LIMIT = /-depth\s+(\d+)/i;
/** A name in quotes can have blanks in it. */
const WORD = /"([^"]*)"|'([^']*)'|[^\s'",;|()=]+/g;
const HOME = /^(?:~|\$home|\$env:userprofile|%userprofile%)(?=$|[\\/])/i;
const SYSTEM_DRIVE = /^(?:\$env:systemdrive|%systemdrive%)(?=$|[\\/])/i;
const BROAD_ROOT = /^[a-z]:(?:\\users(?:\\[^\\]+)?)?$/;

const REFUSAL =
  'FAILED [SLOW_SCAN]: this walks every folder under a whole drive or the user\'s profile, which does not finish inside the time limit (it has timed out at 60 s every time). Nothing was run. Use files.search (by name, or with "inside" by what files say), or add -Depth 2 and start from the folder that is likely.';

/** A stick or a card is walked in a moment. */
function isBroad(word: string): boolean {
  const home = normalisePath(homeFolder()).full;
  const { full } = normalisePath(word.replace(HOME, homeFolder).replace(SYSTEM_DRIVE, 'C:'));
  return full === home || (BROAD_ROOT.test(full) && !isRemovable(full));
}

export function slowScanRefusal(command: string): string | null {
  const shallow = Number(DEPTH_LIMIT.exec(command)?.[1]) <= MAX_QUICK_DEPTH;
  if (shallow || !RECURSIVE_LISTING.test(command)) return null;
  const words = Array.from(command.matchAll(WORD), ([whole, double, single]) => double ?? single ?? whole);
  return words.some(isBroad) ? REFUSAL : null;
}
