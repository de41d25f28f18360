// Refuses a command that would walk a whole drive or the user's whole profile.

const MAX_QUICK_DEPTH = 3;

const RECURSIVE_LISTING = /\b(?:get-childitem|gci|ls|dir)\b[^|;]*(?:-recurse|\s\/s)\b/i;
const DEPTH_LIMIT = /-depth\s+(\d+)/i;
const BROAD_ROOTS = [
  '[a-z]:',
  String.raw`[a-z]:\\users`,
  String.raw`\$env:userprofile|~|%userprofile%`,
  String.raw`c:\\users\\[^\\\s'",)]+`,
];
const BROAD_ROOT = new RegExp(String.raw`(?:^|[\s'"(,=])(?:${BROAD_ROOTS.join('|')})\\?(?:['"\s,)]|$)`, 'i');

const REFUSAL =
  "FAILED [SLOW_SCAN]: this walks every folder under a whole drive or the user's profile, which does not finish inside the time limit (it has timed out at 60 s every time). Nothing was run. Use files.search (by name or words, from the index, in seconds) or files.find, or add -Depth 2 and start from the folder that is likely.";

export function slowScanRefusal(command: string): string | null {
  const shallow = Number(DEPTH_LIMIT.exec(command)?.[1]) <= MAX_QUICK_DEPTH;
  return RECURSIVE_LISTING.test(command) && !shallow && BROAD_ROOT.test(command) ? REFUSAL : null;
}
