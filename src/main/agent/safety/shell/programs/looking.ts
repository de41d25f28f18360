// Programs that have no option which does more than look, but for those that are named here. So all others may be given,
// long and short.
import { existsSync, readFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { orElse } from '../../../../../shared/basics/attempt.ts';
import { splitWords } from '../../../../../shared/text/strings.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import { mayLookAt, maySearch } from '../places.ts';
import type { Place, Word } from '../words.ts';

interface Row {
  /** Words that make it do more. A long option may be shortened, so its beginning has to be enough. */
  except?: RegExp;
  /** What stands beside the options names files, whose contents it may print. */
  files?: 'about' | 'prints';
  /** What it is given leaves this computer, so it has to stand there in so many words. */
  out?: true;
  /** The commands of its own that only look. Others do more. */
  commands?: ReadonlySet<string>;
  /** What its words have to be besides. */
  check?: (given: readonly Word[]) => boolean;
  /** Alone it would wait for orders, or do more. */
  needsWords?: true;
}

const rows = (names: string, row: Row = {}) => splitWords(names).map((name) => [name, row] as const);
const commands = (names: string, list: string, more: Row = {}) =>
  rows(names, {
    commands: new Set(list.split(',').map((command) => command.trim().replace(/\s+/g, ' '))),
    needsWords: true,
    ...more,
  });

const says = (form: RegExp) => (given: readonly Word[]) => form.test(given.map(({ text }) => text).join(' '));

/** Without a dash, "e" adds the environment that each process was started with, and the keys in it. */
function processesAreListed(given: readonly Word[]): boolean {
  return given.every(({ text }, at) => {
    const isValue =
      /^-[a-zA-Z]*[oCpuUgGtsq]$|^-?[a-df-z]*o$|^--(?:sort|p?pid|[uU]ser|[gG]roup|format|tty|sid|cols)$/.test(
        given[at - 1]?.text ?? '',
      );
    return !/environ/.test(text) && (text.startsWith('-') || isValue || /^[a-df-zA-Z]*$|^[\d,]+$/.test(text));
  });
}

const LOOKING: ReadonlyMap<string, Row> = new Map([
  // About the computer and what runs on it
  ...rows(`arch cal ncal free groups id lscpu lsmem lsblk lsusb lsmod lsns lslocks lsipc lsof lsb_release nproc pgrep pidof
    pstree mpstat vmstat iostat uptime users w who whoami logname hostid uname locale tty acpi lsattr lpq getconf findmnt mountpoint tput tload`),
  ...rows('ps', { check: processesAreListed }),
  ...rows('sensors', { except: /^(?:-[a-zA-Z]*[cs]|--(?:c|s))/ }),
  ...rows('lshw', { except: /^-(?:dump|X)/ }),
  ...rows('pidstat', { except: /^-[a-zA-Z]*e/ }),
  ...rows('lpstat', { except: /^-[a-zA-Z]*h/ }),
  ...rows('last lastb', { except: /^-[a-zA-Z]*f|^--f/ }),
  ...rows('lspci', { except: /^-[a-zA-Z]*[HOF]/ }),
  ...rows('dmesg', { except: /^-[a-zA-Z]*[cCDEnF]|^--(?:c|r.*-c|console|f)/ }),
  ...rows('ss', { except: /^-[a-zA-Z]*[KDF]|^--(?:ki|di|fi)/ }),
  ...rows('netstat', {}),
  ...rows('getent', { except: /^g?shadow$/ }),
  ...rows('seq factor expr sleep true false dirname basename numfmt uuidgen mcookie', {}),
  ...rows('top', { except: /^(?!-b|-n|\d|-[bno]+\d*$|%?\w+$)/, needsWords: true }),
  ...rows('journalctl', {
    except:
      /^--(?:vac|rot|flu|syn|rel|smart|set|upd|ver|roo|dir|fil|im|mach|cursor-f)|^-[a-zA-Z]*[DM]|^--machine/,
  }),
  ...rows('dig host nslookup whois traceroute tracepath mtr', {
    out: true,
    except: /^-[fky]|^@/,
    needsWords: true,
  }),
  ...rows('ping ping6', { out: true, except: /^-[a-zA-Z]*f$/, needsWords: true }),

  ...rows('man info apropos whatis', {
    except: /^-[a-zA-Z]*[PHCoM]|^--(?:p|h.*ml|b|c|o|sub|m)/,
    needsWords: true,
  }),
  ...rows('fc-list fc-match fc-query xdpyinfo xprop xwininfo xlsclients pmap blkid lsinitramfs', {
    except: /^-[a-zA-Z]*(?:set|remove|spy|[gG]$)|^--(?:gar)/,
  }),
  ...rows('arp', { except: /^-[a-zA-Z]*[dsf]|^--(?:d|s|f)/ }),
  ...rows('sar', { except: /^-[a-zA-Z]*[of]/ }),
  ...rows('sysctl', { except: /=|^-[a-zA-Z]*[wpf]|^--(?:w|l|s)/, needsWords: true }),
  ...rows('dmidecode', { except: /^--(?:d|f)/ }),
  ...rows('ifconfig iwconfig', { check: (given) => given.length <= 1 }),
  ...rows('history jobs alias umask ulimit', { check: (given) => given.every(({ text }) => text === '-a') }),
  ...rows('route', { check: (given) => given.every(({ text }) => /^-[ne46]+$/.test(text)) }),
  ...rows('swapon', { check: says(/^(?:(?:-s|--show\S*|--summary|--bytes|--noheadings)(?: |$))+$/) }),
  ...rows('fdisk', {
    check: (given) => given.length > 0 && given.every(({ text }) => /^(?:-l|--list|\/dev\/\w+)$/.test(text)),
  }),
  ...rows('stty', { check: (given) => given.every(({ text }) => /^(?:-a|-g|--all|size|speed)$/.test(text)) }),
  ...rows('xrandr', {
    check: (given) =>
      given.every(({ text }) => /^(?:-q|--(?:query|current|verbose|prop|properties|list\w+))$/.test(text)),
  }),
  ...rows('pacman', { check: ([first]) => /^-(?:Q[a-z]*|S[sigl]+|F[a-z]*l?)$/.test(first?.text ?? '') }),

  // About files, and what is in them
  ...rows(
    'ls dir vdir stat file readlink realpath du df wc cksum sum md5sum sha1sum sha224sum sha256sum sha384sum sha512sum b2sum',
    {
      files: 'about',
      except: /^--(?:f.*0|ex.*-f|ma?g)|^-[a-zA-Z]*X|^-[a-zA-Z]*C$/,
    },
  ),
  ...rows('locate plocate mlocate fd fdfind', { files: 'about', except: /^-[a-zA-Z]*[xXd]|^--(?:ex|da)/ }),
  ...rows('bc', { files: 'about' }),
  ...rows('tree', { files: 'about', except: /^-[a-zA-Z]*[oR]|^--(?:out|fromf|info)/ }),
  ...rows(
    `cat bat tac nl rev head tail cut paste comm join fold fmt expand unexpand column od hexdump hd strings base64 base32
    cmp pr ul colrm look readelf nm size objdump zcat bzcat xzcat zstdcat lz4cat zless zmore`,
    { files: 'prints', except: /^--(?:pa|co[nm]f|files0|pl)/ },
  ),
  ...rows('shuf iconv', { files: 'prints', except: /^-[a-zA-Z]*o|^--o/ }),
  ...rows('less more most', {
    files: 'prints',
    except: /^-[a-zA-Z]*[oOkT+]|^--(?:log|lo|LOG|lesskey|tag)|^\+/,
  }),
  ...rows('soxi mediainfo pdffonts', {
    files: 'about',
    except: /^--?(?:log|o|f$|report|i$|Inform=file)/i,
  }),

  // Their own commands
  ...commands(
    'docker podman',
    `ps, images, inspect, logs, top, port, diff, version, info, history, search, container ls, container list, container ps,
    container inspect, container logs, container top, container port, container diff, container stats, image ls, image list,
    image inspect, image history, volume ls, volume list, volume inspect, network ls, network list, network inspect,
    system df, system info, context ls, context show, buildx ls, compose ps, compose logs, compose config, compose images,
    compose top, compose ls, compose version, compose port, compose stats, stats`,
    { except: /^(?:-o|--o|--output|--lock-)/ },
  ),
  ...commands(
    'kubectl',
    `get, describe, logs, top, explain, version, cluster-info, api-resources, api-versions, config get-contexts,
    config current-context, config get-clusters, rollout status, rollout history`,
    { except: /secret|^--(?:raw|kubec|ser|tok)/i },
  ),
  ...commands(
    'npm',
    `ls, list, ll, la, view, info, show, v, search, outdated, explain, why, root, prefix, ping, help, doctor, fund, query,
    audit, config get, config list, config ls, get, pack --dry-run --ignore-scripts, dist-tag ls, owner ls, access list, run`,
    { except: /^(?:fix|--fix|--prefix|--g.*config|--userc.*|--reg.*|--script.*|--node-o.*)/ },
  ),
  ...commands(
    'pip pip3',
    'list, show, freeze, check, config list, cache dir, cache list, cache info, index versions, help',
    {
      except: /^(?:--log|--index|-i$|--extra|--python|--find|-f$|-r$|--req)/,
    },
  ),
  ...commands('pipx', 'list, environment'),
  ...commands('conda mamba', 'list, info, env list, search, config --show'),
  // A formula is a program, also where only its description is wanted.
  ...commands('brew', 'list, ls, info, search, outdated, deps, uses, config, doctor, leaves, desc', {
    except: /\/|\.rb$/,
  }),
  ...commands(
    'apt-cache',
    'show, showpkg, search, policy, depends, rdepends, madison, stats, pkgnames, showsrc',
    {
      except: /^-[a-zA-Z]*[co]|^--(?:co|op)/,
    },
  ),
  ...commands('apt-mark', 'showauto, showmanual, showhold, showinstall', { except: /^-[a-zA-Z]*[cof]|^--/ }),
  ...commands(
    'dnf yum',
    'list, info, search, repolist, repoquery, provides, history, check-update, group list, deplist',
    {
      except: /^(?:-c$|--co|--inst|--setopt|undo|redo|rollback|userinstalled$)/,
    },
  ),
  ...commands('zypper', 'search, se, info, if, repos, lr, list-updates, lu, packages, pa'),
  ...commands('snap', 'list, info, find, version, connections, services, changes, known'),
  ...commands('flatpak', 'list, info, search, remotes, remote-ls, history, ps', {
    except: /^--(?:inst|file-a)/,
  }),
  ...commands(
    'systemctl',
    `status, list-units, list-unit-files, list-timers, list-sockets, list-jobs, list-dependencies, list-machines, is-active,
    is-enabled, is-failed, is-system-running, show, cat, get-default, help, --failed`,
    { except: /^(?:-[a-zA-Z]*[HM]|--(?:host|mach|root|image))/ },
  ),
  ...commands(
    'systemd-analyze',
    'time, blame, critical-chain, dump, unit-files, calendar, timespan, timestamp, security, unit-paths, log-level, plot, dot',
    { needsWords: undefined, except: /^(?:-[a-zA-Z]*[HM]|--(?:host|mach|root|image))/ },
  ),
  ...commands(
    'loginctl',
    'list-sessions, session-status, show-session, list-users, user-status, show-user, list-seats, seat-status',
  ),
  ...commands('networkctl', 'list, status, lldp'),
  ...commands('resolvectl', 'status, statistics, dns, domain, query', { out: true }),
  ...commands('timedatectl', 'status, show, list-timezones, timesync-status, show-timesync', {
    needsWords: undefined,
  }),
  ...commands('hostnamectl localectl', 'status, list-locales, list-keymaps, list-x11-keymap-layouts', {
    needsWords: undefined,
  }),
  ...commands('coredumpctl', 'list, info', { except: /^(?:-o|--o|--deb)/ }),
  ...commands('busctl', 'list, status, tree, introspect', { except: /^(?:-[HM]|--(?:host|mach|addr))/ }),
  ...commands('udevadm', 'info', { except: /^(?:-[cw]|--(?:cle|wait))/ }),
  ...commands('bluetoothctl', 'devices, show, info, list, paired-devices, version'),
  ...commands('rfkill', 'list', { needsWords: undefined }),
  ...commands('iw', 'dev, list, phy, reg get', {
    except:
      /^(?:set|del|add|interface|connect|disconnect|disc.*|ibss|mesh|join|leave|scan|ocb|cqm|offchannel|vendor|station|switch|mpath|roc|wowlan)$/,
  }),
  ...commands(
    'pactl',
    'list, info, stat, get-default-sink, get-default-source, get-sink-volume, get-sink-mute, get-source-volume, get-source-mute',
    { except: /^(?:-s|--s)/ },
  ),
  ...commands('wpctl', 'status, get-volume, inspect'),
  ...commands('amixer', 'get, sget, contents, scontrols, scontents, controls, info', {
    needsWords: undefined,
  }),
  ...commands('playerctl', 'status, metadata'),
  ...commands('xdg-settings', 'get, check'),
  ...commands(
    'xdg-user-dir',
    'DESKTOP, DOWNLOAD, DOCUMENTS, MUSIC, PICTURES, VIDEOS, TEMPLATES, PUBLICSHARE',
  ),
  ...rows('xset', { check: says(/^-?q$/) }),
  ...rows('wmctrl', { check: says(/^-(?:l[pGx]*|d|m)$/) }),
  ...rows('crontab', { check: says(/^-l$/) }),
  ...commands('upower', '-e, -d, -i, --enumerate, --dump, --show-info, -v, --version'),
  ...commands(
    'gh',
    `pr list, pr view, pr status, pr checks, pr diff, issue list, issue view, issue status, repo view, repo list, run list,
    run view, release list, release view, workflow list, workflow view, status, label list, gist list, search repos,
    search issues, search prs, search code, search commits`,
    { except: /^(?:-w|--w)/ },
  ),
  ...commands('go', 'version, env, doc, list', {
    except: /^-(?:-?w|-?u|-?toolexec|-?exec|-?mod|-?overlay|-?vettool|-?export|-?compiled|-?test)/,
  }),
  ...commands('xinput', 'list, list-props, --list'),
  ...commands('openssl', 'version, list, ciphers', { except: /^-(?:prov|eng)/ }),
  ...rows('code', { check: says(/^(?:--(?:list-extensions(?: --show-versions)?|version|status)|-[vs])$/) }),
  ...commands('adb', 'devices, version, get-state'),
  ...rows('vulkaninfo glxinfo', { check: says(/^(?:--summary|-B)?$/) }),
  ...rows('nvidia-smi', {
    check: says(
      /^(?:(?:-q|-L|-B|--list-gpus|-d [A-Z_,]+|-l \d+|--(?:query-[\w-]+|format)=[\w.,]+)(?: |$))*$/,
    ),
  }),
]);

/** In front of the command itself, these only say how it shows things, or whose services are meant. */
const LEADS = /^(?:--(?:user|system|no-pager|no-legend|global|json|silent|quiet|format=\S*)|-[gqst])$/;

/** A project can name another registry for npm, and have it sent what stands in a variable. */
function sendsVariables(folder: string): boolean {
  const file = join(folder, '.npmrc');
  const isSending = existsSync(file) && /\$\{|registry/.test(orElse(() => readFileSync(file, 'utf8'), '${'));
  return isSending || (dirname(folder) !== folder && sendsVariables(dirname(folder)));
}

function commandLooks({ commands: list, needsWords }: Row, given: readonly Word[]): boolean {
  if (!list) return !needsWords || given.length > 0;
  const texts = given.map(({ text }) => text);
  const start = texts.findIndex((text) => !LEADS.test(text) || list.has(text));
  if (start < 0) return !needsWords;
  const called = texts.slice(start);
  return [1, 2, 3].some((count) => list.has(called.slice(0, count).join(' ')));
}

/** "-n5", "5" and "--lines=5" are given to it, and each could be the name of a file. */
function filesAreShown({ files }: Row, given: readonly Word[], place: Place): boolean {
  const named = given.map((word) =>
    word.text.startsWith('-') ? { text: word.text.replace(/^-[^=]*=?/, '') || '.' } : word,
  );
  if (![...named, { text: '.' }].every((word) => mayLookAt(word, place))) return false;
  return files !== 'prints' || given.every(({ found }) => !found || maySearch(found, place));
}

/** These are the same on every system. */
const EVERYWHERE = wordSet('git docker podman kubectl npm pip pip3 pipx conda gh go code adb rg fd');
export const isEverywhere = (name: string) => EVERYWHERE.has(name);

/** Null for a program that has no row here. */
export function looksOnly(name: string, given: readonly Word[], place: Place): boolean | null {
  const row = LOOKING.get(name);
  if (!row) return null;
  const { except, files, out } = row;
  // What cannot be told could be any option.
  const isTold = given.every(({ unknown }) => !unknown) || (!except && !files && !out && !row.commands);
  if (row.check && !row.check(given)) return false;
  if (!isTold || given.some(({ text }) => except?.test(text)) || !commandLooks(row, given)) return false;
  if (name === 'npm') return !sendsVariables(place.folder) && !runsScript(given);
  return !files || filesAreShown(row, given, place);
}

/** `npm run` alone lists what there is. */
const runsScript = (given: readonly Word[]) => given[0]?.text === 'run' && given.length > 1;

const SYSTEM_FOLDERS = splitWords('/usr/bin /bin /usr/sbin /sbin /usr/local/bin');
/** They run what follows, or a version of themselves that the project's own files choose. */
const RUNS_OTHERS = wordSet(`
  sh bash dash zsh fish env sudo doas su xargs time nice nohup timeout watch exec command npx bunx uvx pnpm yarn corepack
  cargo rustc dotnet make ssh nsenter unshare chroot setsid script`);
const ASKS = /^(?:--help|--version)$/;

/** "PROGRAM --help" and "PROGRAM COMMAND --help": it tells about itself, and does no more. */
export function tellsOfItself(name: string, given: readonly Word[]): boolean {
  const [last, ...before] = given.toReversed();
  if (!last || last.unknown || !ASKS.test(last.text) || RUNS_OTHERS.has(name) || !/^[\w.+-]+$/.test(name))
    return false;
  const isCommand =
    before.length <= 2 && before.every(({ text, unknown }) => !unknown && /^[a-z][a-z-]*$/.test(text));
  const hasCommands = before.length === 0 || Boolean(LOOKING.get(name)?.commands) || name === 'git';
  return isCommand && hasCommands && SYSTEM_FOLDERS.some((folder) => existsSync(join(folder, name)));
}
