// Lets a coding tool bring itself up to date before it gets a job: at most once a day, and never for long.
import { orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { DAY_MS, MINUTE_MS, SECOND_MS, within } from '../../../../shared/basics/time.ts';
import { asRecord, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { isWindows } from '../../../core/machine/os.ts';
import { windowsArgument } from '../../../core/process/cmd-quote.ts';
import { type LastingResult, runLasting } from '../../../core/process/run-lasting.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { KeptState } from '../../../core/store/kept-state.ts';
import { type ToolCommand, toolCommand } from '../launch/quoting.ts';
import { agentLabel, toolSpec } from './coding-tools.ts';

const UPDATE_EVERY_MS = DAY_MS;
/** How long a job waits for an update. */
export const UPDATE_CAP_MS = 90 * SECOND_MS;
/** An update that nobody waits for any more goes on, but not for ever. */
const GIVE_UP_MS = 30 * MINUTE_MS;
/** A stamp further ahead was written before the clock was set back. */
const CLOCK_SLACK_MS = MINUTE_MS;
const MAX_OUTPUT = 20_000;
const SUMMARY_CHARS = 160;
const TELLING_LINE = /up to date|updated|latest|version|installed|already/i;

export interface ToolUpdate {
  tool: string;
  state: 'skipped' | 'slow' | 'updated' | 'failed';
  /** For the model. */
  line: string;
}

type Stamps = Record<string, number>;

const stamps = new KeptState<Stamps>('codeupdates.json', (stored) =>
  Object.fromEntries(Object.entries(asRecord(stored)).filter(hasTime)),
);

function hasTime(entry: [string, unknown]): entry is [string, number] {
  return isFiniteNumber(entry[1]);
}

const underWay = new Map<string, Promise<ToolUpdate>>();

function updateDue(last: number | undefined, now: number): boolean {
  return !last || now - last >= UPDATE_EVERY_MS || last - now > CLOCK_SLACK_MS;
}

function updateCommand(id: string, path: string): ToolCommand | null {
  const update = toolSpec(id)?.update;
  return update && path ? toolCommand(path, update, isWindows()) : null;
}

/** The line of an update's output that is worth passing on. */
function updateSummary(output: string): string {
  const lines = output
    .replace(/\x1B\[[\d;]*[a-z]/gi, '')
    .split(/\r?\n/)
    .map((line) => line.trim())
    .filter(Boolean);
  return cutText(lines.findLast((line) => TELLING_LINE.test(line)) ?? lines.at(-1) ?? '', SUMMARY_CHARS);
}

/** Our exit must not break off an installation half-way. Never rejects. */
async function runToItsEnd({ program, args, verbatim }: ToolCommand): Promise<LastingResult> {
  if (isWindows()) {
    const line = verbatim ? args.join(' ') : args.map(windowsArgument).join(' ');
    return runLasting({ program, line }, GIVE_UP_MS).catch((error: unknown) => ({
      code: null,
      output: errorMessage(error),
    }));
  }
  const options = { timeoutMs: GIVE_UP_MS, maxChars: MAX_OUTPUT, endsByItself: true };
  const { code, stdout, stderr, error } = await runProgram(program, args, options);
  return { code, output: `${stdout}\n${stderr}\n${error}` };
}

async function update(id: string, command: ToolCommand, capMs: number): Promise<ToolUpdate> {
  const label = agentLabel(id);
  const result = await within(capMs, runToItsEnd(command), null);
  if (!result)
    return {
      tool: id,
      state: 'slow',
      line: `${label} is still updating; this job uses the version already installed`,
    };
  const summary = updateSummary(result.output);
  if (result.code === 0)
    return { tool: id, state: 'updated', line: `${label} checked for updates${summary && `: ${summary}`}` };
  const why = summary || `exit ${result.code ?? 'none'}`;
  return {
    tool: id,
    state: 'failed',
    line: `${label} could not update (${why}); using the installed version`,
  };
}

/** Never rejects. A tool that cannot be updated is used as it is. */
export function freshenCodingTool(id: string, path: string, capMs = UPDATE_CAP_MS): Promise<ToolUpdate> {
  const skipped = (line: string) =>
    Promise.resolve<ToolUpdate>({ tool: id, state: 'skipped', line: `${agentLabel(id)} ${line}` });
  const command = updateCommand(id, path);
  if (!command) return skipped('updates itself');
  const running = underWay.get(id);
  if (running) return running;
  const now = Date.now();
  if (
    !updateDue(
      orElse(() => stamps.current[id], now),
      now,
    )
  )
    return skipped('was brought up to date in the last day');

  // First: a slow or failed attempt counts for the day as well.
  stamps.note((known) => ({ ...known, [id]: now }));
  const updating = update(id, command, capMs).finally(() => underWay.delete(id));
  underWay.set(id, updating);
  return updating;
}
