// The commands and programs of Windows that only read, with the switches that keep them to it. What is not listed here
// may do anything, and asks.
import { environmentHoldsSecrets } from '../environment.ts';
import { gitReads } from '../git/reading.ts';
import { isElsewhere, mayLookAt, maySearch } from '../places.ts';
import { mayShowKey } from '../registry.ts';
import { asksVersion } from './versions.ts';
import type { Place, Word } from '../words.ts';

interface Program {
  /** Words that begin with a slash or a dash. */
  switches?: RegExp;
  /** What stands beside them: nothing, places on the disk, or words that mean something to the program only. */
  operands: 'none' | 'places' | 'words' | RegExp;
  /** The first operand is a text to look for, unless a switch gives that. */
  text?: true;
  /** It prints what is in the files, not only something about them. */
  prints?: true;
  /** The command prompt's own, which no other shell knows. */
  builtIn?: true;
}

const NONE: Program = { operands: 'none' };
const LISTS = /^\/(?:fo|nh|v|si)$/i;

const PROGRAMS = new Map(
  Object.entries<Program>({
    dir: { switches: /^(?:\/[abdlnopqrstwx4c][-:\w]*)+$/i, operands: 'places', builtIn: true },
    type: { operands: 'places', prints: true, builtIn: true },
    more: { switches: /^\/(?:[ecps]|t\d)$/i, operands: 'places', prints: true },
    findstr: {
      switches: /^\/(?:[belrsixvnmop]+|offline|c:[^]*|a:\w+)$/i,
      operands: 'places',
      text: true,
      prints: true,
    },
    find: {
      switches: /^\/(?:[vcni]|off(?:line)?)$/i,
      operands: 'places',
      text: true,
      prints: true,
      builtIn: true,
    },
    sort: { switches: /^\/(?:r|\+\d+|unique)$/i, operands: 'places', prints: true, builtIn: true },
    fc: { switches: /^\/(?:[abclntuw]|offline|lb\d+|\d+)$/i, operands: 'places', prints: true },
    certutil: { switches: /^-hashfile$/i, operands: 'places' },
    schtasks: { switches: /^\/(?:query|fo|nh|v|tn)$/i, operands: 'words' },
    tree: { switches: /^\/[fa]$/i, operands: 'places' },
    where: { switches: /^\/[qftr]$/i, operands: 'places', builtIn: true },
    whoami: { switches: /^\/(?:all|user|groups|priv|upn|fqdn|logonid|fo|nh)$/i, operands: 'words' },
    hostname: NONE,
    systeminfo: { switches: LISTS, operands: 'words' },
    driverquery: { switches: LISTS, operands: 'words' },
    getmac: { switches: LISTS, operands: 'words' },
    tasklist: { switches: /^\/(?:v|svc|m|fi|fo|nh|apps)$/i, operands: 'words' },
    ipconfig: { switches: /^\/(?:all|displaydns)$/i, operands: 'none' },
    netstat: { switches: /^[-/][abefnoqrstxyp]+$/i, operands: 'words' },
    // Alone, it takes its orders from a pipe; and a format can be a script from anywhere.
    wmic: {
      switches: /^\/(?:value|all|format:"?(?:csv|list|table|value|htable)"?)$/i,
      operands: /^(?!.*\b(?:call|delete|set|create|environment)\b)./i,
    },
    reg: { switches: /^\/(?:s|v|ve|f|t|k|d|c|e|se|z|reg:\d+)$/i, operands: /^query\b/i },
    sc: { operands: /^(?:query|queryex|qc|qdescription)\b/i },
    winget: {
      switches:
        /^(?:--(?:id|name|exact|source|count|query|upgrade-available|accept-source-agreements)|-[eqns])$/i,
      operands: /^(?:(?:list|search|show)\b|upgrade$)/i,
    },
    tar: { switches: /^-(?=\w*t)[tvzjf]+$/, operands: 'places' },
    // With a network's name and a key it would show the password.
    netsh: {
      operands: /^(?:wlan show (?:interfaces|networks|profiles|drivers)|interface (?:ip )?show \w+)$/i,
    },
    powercfg: {
      switches: /^[-/](?:l|list|getactivescheme|a|availablesleepstates|requests)$/i,
      operands: 'none',
    },
    fsutil: { operands: /^(?:volume diskfree [a-z]:|fsinfo drives)$/i },
    ping: { switches: /^[-/][n46w]$/i, operands: /^[\w. -]+$/ },
    tracert: { switches: /^[-/][dhw46]$/i, operands: /^[\w. -]+$/ },
    arp: { switches: /^[-/]a$/i, operands: 'none' },
    route: { operands: /^print\b/i },
    query: { operands: /^(?:user|session|process)$/i },
    w32tm: { switches: /^\/(?:query|status|source|tz)$/i, operands: 'none' },
    timeout: { switches: /^\/(?:t|nobreak)$/i, operands: /^\d+$/ },
    assoc: { operands: /^\.\w+$/, builtIn: true },
    date: { switches: /^\/t$/i, operands: 'none', builtIn: true },
    time: { switches: /^\/t$/i, operands: 'none', builtIn: true },
    ver: { ...NONE, builtIn: true },
    vol: { operands: 'places', builtIn: true },
    path: { ...NONE, builtIn: true },
    chcp: NONE,
    set: { operands: /^\w*$/, builtIn: true },
  }),
);
/** Alone, some of these ask for a new date or time. */
const NEEDS_SWITCH = /^(?:date|time|tar|powercfg)$/;

/** Whether a program only reads when it is called like this, and reads nothing that the file guard keeps back. */
export function windowsProgramReads(
  name: string,
  given: readonly Word[],
  place: Place,
  { builtIns = false } = {},
): boolean {
  if (builtIns && name === 'echo') return true;
  if (given.some(({ unknown, text }) => unknown || isElsewhere(text))) return false;
  if (name === 'git') return gitReads(given, place);
  if (asksVersion(name, given)) return true;
  const program = PROGRAMS.get(name);
  if (!program || (program.builtIn && !builtIns)) return false;
  if (name === 'set' && environmentHoldsSecrets()) return false;

  const isSwitch = ({ text }: Word) => /^[/-]./.test(text);
  const switches = given.filter(isSwitch);
  if (!switches.every(({ text }) => program.switches?.test(text))) return false;
  if (NEEDS_SWITCH.test(name) && switches.length === 0) return false;
  const operands = given.filter((word) => !isSwitch(word));
  if (name === 'reg') {
    const levels = switches.some(({ text }) => /^\/s$/i.test(text)) ? Infinity : 0;
    if (!operands.every(({ text }) => mayShowKey(text, levels))) return false;
  }
  return operandsRead(program, switches, operands, place);
}

function operandsRead(program: Program, switches: readonly Word[], operands: Word[], place: Place): boolean {
  if (program.operands === 'none') return operands.length === 0;
  if (program.operands === 'words') return true;
  if (program.operands instanceof RegExp)
    return program.operands.test(operands.map(({ text }) => text).join(' '));

  const hasText = switches.some(({ text }) => /^\/c:/i.test(text));
  const places = program.text && !hasText ? operands.slice(1) : operands;
  if (![...places, { text: '.' }].every((word) => mayLookAt(word, place))) return false;
  // With /s a search goes through all folders below, for files with the names that it was given.
  const isSearch = program.text && switches.some(({ text }) => /^\/[a-z]*s[a-z]*$/i.test(text));
  if (!isSearch) return true;
  return places.every(({ text }) => {
    const [, folder = '', name = ''] = /^(.*[\\/])?([^\\/]*)$/s.exec(text) ?? [];
    return maySearch({ folders: [folder || '.'], names: [name] }, place);
  });
}
