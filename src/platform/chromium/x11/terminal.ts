// Telling terminals from other programs: they run another program on a pseudo-terminal of theirs.
import { readdir, readFile } from 'node:fs/promises';

/** Linux numbers pseudo-terminals from here, in the upper byte of the device. */
const PSEUDO_TERMINALS = { first: 136, last: 143 };

interface Running {
  pid: number;
  parent: number;
  /** The device of its terminal; 0 without one. */
  terminal: number;
}

/** Behind the name, which may hold anything, come the state, the parent, the group, the session and the terminal. */
async function read(pid: string): Promise<Running | undefined> {
  const stat = await readFile(`/proc/${pid}/stat`, 'utf8').catch(() => '');
  const [, parent, , , terminal] = stat.slice(stat.lastIndexOf(')') + 2).split(' ');
  return terminal ? { pid: Number(pid), parent: Number(parent), terminal: Number(terminal) } : undefined;
}

const isPseudo = (terminal: number) => {
  const major = (terminal >> 8) & 0xff;
  return major >= PSEUDO_TERMINALS.first && major <= PSEUDO_TERMINALS.last;
};

export async function isTerminal(pid: number): Promise<boolean> {
  const pids = (await readdir('/proc')).filter((name) => /^\d+$/.test(name));
  const running = (await Promise.all(pids.map(read))).filter((found) => found !== undefined);
  const own = running.find((program) => program.pid === pid)?.terminal;
  return running.some(({ parent, terminal }) => parent === pid && isPseudo(terminal) && terminal !== own);
}
