// What PowerShell makes of the scripts in the tests, so that these run where there is none. It is kept in trees.jsonl, a line for
// each script. What a new test lacks there is added by running it with DORVANE_POWERSHELL=pwsh, or the path of another PowerShell.
import { readFileSync, writeFileSync } from 'node:fs';
import { dirname, normalize } from 'node:path';
import { afterAll, afterEach, beforeEach } from 'vitest';
import { keepTree, unread } from '../../../src/main/agent/safety/shell/read/trees.ts';
import { homeFolder } from '../../../src/main/core/files/known-folders.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { parseScripts } from './parse-scripts.ts';

const FILE = new URL('trees.jsonl', import.meta.url);
/** In place of the folder that each test has for itself. */
const FOLDER = '/place';
const IN_FOLDER = new RegExp(String.raw`${FOLDER}(/[^"'\\]*)`, 'g');

const inJson = (text: string) => JSON.stringify(text).slice(1, -1);
const linesOf = () => readFileSync(FILE, 'utf8').split('\n').filter(Boolean);

/** What the Windows helper answers to "script" for those that are kept, where no folder stands in them. */
export const keptReplies = (): ReadonlyMap<string, UnknownRecord> =>
  new Map(linesOf().map((line) => JSON.parse(line)));

/** For each file of tests that judges PowerShell, behind its `useFakeHost`. */
export function usePowershell(): void {
  const missing = new Set<string>();
  const lines = linesOf();
  const folder = () => dirname(homeFolder());
  beforeEach(() => {
    unread.clear();
    for (const line of lines) {
      const [script, reply] = JSON.parse(
        line
          .replaceAll(`${FOLDER}/home`, () => inJson(homeFolder()))
          .replace(IN_FOLDER, (_, rest: string) => inJson(normalize(folder() + rest))),
      );
      keepTree(script, reply);
    }
  });
  afterEach(() => {
    for (const script of unread) missing.add(script.replaceAll(folder(), FOLDER));
  });
  afterAll(() => {
    if (missing.size === 0) return;
    if (!process.env.DORVANE_POWERSHELL)
      throw new Error(`${missing.size} scripts are not in trees.jsonl, such as: ${[...missing][0]}`);
    const scripts = [...missing];
    const added = parseScripts(scripts).map((reply, at) => `[${JSON.stringify(scripts[at])},${reply}]`);
    writeFileSync(FILE, `${[...new Set([...linesOf(), ...added])].sort().join('\n')}\n`);
  });
}
