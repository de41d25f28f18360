// Commands that only read what anybody may see, unless their arguments say otherwise.

export interface ShellWord {
  /** With its quoting taken off, as the program receives it. */
  text: string;
  /** The shell puts something else in its place (a variable, a pattern), which could be any option. */
  opaque?: boolean;
}

type Rule = (args: string[]) => boolean;

const holds =
  (pattern: RegExp): Rule =>
  (args) =>
    args.some((arg) => pattern.test(arg));
const firstIsNot =
  (pattern: RegExp): Rule =>
  ([first]) =>
    first !== undefined && !pattern.test(first);
const anythingBut =
  (pattern: RegExp): Rule =>
  (args) =>
    args.length > 0 && !pattern.test(args.join(' '));
/** Every argument is known to do no more than shape what is read. */
const allBut =
  (known: RegExp): Rule =>
  (args) =>
    args.some((arg) => !known.test(arg));
const hasArguments: Rule = (args) => args.length > 0;

/** What is left of the arguments without the options, and without the values of those that take one. */
function operands(args: string[], takesValue?: RegExp): string[] {
  const end = args.includes('--') ? args.indexOf('--') : args.length;
  const isOperand = (arg: string, at: number) => !/^-./.test(arg) && !takesValue?.test(args[at - 1] ?? '');
  return [...args.slice(0, end).filter(isOperand), ...args.slice(end + 1)];
}

const GIT_READS = /^(?:status|log|diff|show|rev-parse|ls-files)$/i;
const GIT_BRANCH_LISTS = /^(?:-a|-r|--list)$/i;
const GIT_BRANCH_CHANGES = /^-[a-z]*[dmcfut]|^--(?:de|mo|cop|fo|set|uns|ed|tr|cr)/i;

function gitChanges([command, ...rest]: string[]): boolean {
  if (command === undefined) return false;
  if (/^remote$/i.test(command)) return rest.join(' ') !== '-v';
  if (/^branch$/i.test(command)) return firstIsNot(GIT_BRANCH_LISTS)(rest) || holds(GIT_BRANCH_CHANGES)(rest);
  return !GIT_READS.test(command) || holds(/^--(?:out(?!put-indicator)|ext-diff)/)(rest);
}

function dateChanges(args: string[]): boolean {
  const newTimes = operands(args, /^(?:-[dr]|--date)$/).filter((arg) => !/^(?:\+|\/t$)/i.test(arg));
  return newTimes.length > 0 || holds(/^-[uR]*s|^--s/)(args);
}

/** ip takes any shortening of a verb ("ip a a" adds an address), so its reading verbs are listed too. */
function ipChanges(args: string[]): boolean {
  return (
    holds(/\b(?:add|del|delete|set|flush|change|replace)\b|^--?b(?!r)/)(args) ||
    firstIsNot(/^(?:show|sh|list|ls|get)$/)(operands(args).slice(1))
  );
}

const APT_KNOWN =
  /^(?!-)|^(?:-[afnqv]+|--(?:installed|upgrad(?:e)?able|all-versions|names-only|full|quiet))$/;
/** Not -E, which runs what it expands, nor -p, which may fetch. */
const RPM_KNOWN = /^(?!-)|^(?:-q[acdfilsR]*|--(?:all|list|info|changelog|requires|provides|last))$/;

/** nmcli takes any shortening of its words ("con del"), so those that read are listed. */
function nmcliChanges(args: string[]): boolean {
  const options = /^(?:-[tp]|--(?:terse|pretty|active|colors))$/;
  const takesValue = /^(?:-[fgm]|--(?:fields|get-values|mode))$/;
  const [object = 'general', verb = 'show', ...rest] = operands(args, takesValue);
  const known = args.every((arg) => !arg.startsWith('-') || options.test(arg) || takesValue.test(arg));
  const reads = /^(?:general|connection|con|device|dev|networking|radio)$/.test(object);
  return !known || !reads || !/^(?:show|status|hostname|connectivity|list)$/.test(verb) || rest.length > 1;
}

/** Without a dash, "e" adds the environment that each process was started with, and the keys in it. */
const PS_TAKES_VALUE = /^(?:-[a-zA-Z]*[CGgOopqstuU]|[a-zA-Z]*[kOopqtU])$/;

function psShowsKeys(args: string[]): boolean {
  return operands(args, PS_TAKES_VALUE).some((arg) => /^[a-zA-Z]*e/.test(arg)) || holds(/environ/)(args);
}

/** "/s host": another computer, as somebody there. */
const asksElsewhere = holds(/^[/-][sup]$/i);
/** With these, systemctl and its like ask another computer, or a container. */
const ELSEWHERE = /^-[a-zA-Z]*[HM]|^--(?:ho|mac)/;

const systemctlVerbChanges = firstIsNot(/^(?:status|list-units|list-unit-files|is-active|is-enabled|show)$/);

/** Each rule says whether the command changes something. */
const RULES = new Map<string, Rule>(
  Object.entries<Rule>({
    ipconfig: holds(/[/-](?:release|renew|flushdns|registerdns|setclassid)/i),
    // Alone, wmic takes its orders from a pipe; and a format can be a script from anywhere.
    wmic: (args) =>
      args.length === 0 ||
      holds(/\b(?:call|delete|set|create)\b/i)(args) ||
      allBut(/^(?![/-])|^\/(?:value|all|format:"?(?:csv|list|table|value|htable)"?)$/i)(args),
    tasklist: asksElsewhere,
    systeminfo: asksElsewhere,
    driverquery: asksElsewhere,
    getmac: asksElsewhere,
    reg: firstIsNot(/^query$/i),
    sc: firstIsNot(/^(?:query|queryex|qc|qdescription)$/i),
    winget: firstIsNot(/^(?:list|search|show)$/i),
    set: holds(/=/),
    path: hasArguments,
    date: dateChanges,
    time: anythingBut(/^\/t$/i),
    git: gitChanges,
    find: holds(/^-(?:delete|exec|execdir|ok|okdir|fls|fprint.*)$/),
    sort: holds(/^-[a-zA-Z]*o|^--(?:o|co)|^(?:\/\w+)*\/[oO](?:utput|UTPUT)?\b/),
    uniq: (args) => operands(args, /^-[fsw]$/).length > 1,
    // -v and %n assign to a shell variable, and a subscript in its name is run.
    printf: holds(/^-v|%n/),
    file: holds(/^-[a-zA-Z]*C|^--co/),
    ps: psShowsKeys,
    hostname: (args) => operands(args).length > 0 || holds(/^-[a-z]*[Fb]|^--(?:fi|b)/)(args),
    apt: (args) => firstIsNot(/^(?:list|show|search|policy)$/)(args) || allBut(APT_KNOWN)(args),
    dpkg: holds(/^-(?!(?:[lLsS]|-list|-listfiles|-status|-search)$)/),
    rpm: (args) => firstIsNot(/^-q/)(args) || allBut(RPM_KNOWN)(args),
    flatpak: firstIsNot(/^(?:list|info|search)$/),
    snap: firstIsNot(/^(?:list|info|find)$/),
    systemctl: (args) =>
      holds(ELSEWHERE)(args) || systemctlVerbChanges(args[0] === '--user' ? args.slice(1) : args),
    gsettings: firstIsNot(/^(?:get|list-keys|list-schemas|list-recursively|range|describe)$/),
    'xdg-mime': firstIsNot(/^query$/),
    timedatectl: anythingBut(/^(?:status|show|list-timezones)$/),
    hostnamectl: anythingBut(/^status$/),
    nmcli: nmcliChanges,
    ip: ipChanges,
    env: hasArguments,
  }),
);

/** The name under which a command word is looked up. */
export function commandName(word: string): string {
  return word.toLowerCase().replace(/\.exe$/, '');
}

export function argumentsChange(command: string, args: readonly ShellWord[]): boolean {
  const rule = RULES.get(command);
  if (!rule) return false;
  return args.some((arg) => arg.opaque) || rule(args.map((arg) => arg.text));
}
