// A Store package's start at login. Each change costs two PowerShell processes, so what was applied is remembered.
import fs from 'node:fs';
import { platform } from '../../../../platform/current.ts';
import { bestEffort, orElse } from '../../../../shared/basics/attempt.ts';
import { errorMessage } from '../../../../shared/basics/errors.ts';
import { asRecord, isFiniteNumber } from '../../../../shared/basics/records.ts';
import { DAY_MS, SECOND_MS, sleep } from '../../../../shared/basics/time.ts';
import type { LaunchAtLoginStatus } from '../../../../shared/bridge/channels/settings.ts';
import { logger } from '../../../core/log/logger.ts';
import { packageFamilyName, packageFullNameFrom } from '../../../core/machine/store-package.ts';
import { POWERSHELL_SWITCHES, windowsPowerShell } from '../../../core/process/powershell.ts';
import { runProgram } from '../../../core/process/run-program.ts';
import { dataPath } from '../../../core/store/data-folder.ts';
import { readStoredJson, writeStoredJson } from '../../../core/store/stored-json.ts';
import {
  parseStartupTaskResult,
  startupTaskLauncher,
  startupTaskScriptToFile,
  type StartupTaskState,
} from './startup-task-scripts.ts';

const log = logger('store');

const MEMO_FILE = 'startup-task.json';
const RESULT_FILE = 'startup-task-result.txt';
const MEMO_TRUSTED_MS = 7 * DAY_MS;
const LAUNCH_TIMEOUT_MS = 30 * SECOND_MS;
const ANSWER_TIMEOUT_MS = 20 * SECOND_MS;
const ANSWER_POLL_MS = 400;

const STATUS_OF_STATE: Record<StartupTaskState, LaunchAtLoginStatus> = {
  Enabled: 'on',
  EnabledByPolicy: 'on',
  Disabled: 'off',
  DisabledByUser: 'blocked',
  DisabledByPolicy: 'blocked',
};

interface Memo {
  enabled: boolean;
  state: StartupTaskState;
  at: number;
}

function isMemo(value: unknown): value is Memo {
  const { enabled, at } = asRecord(value);
  return typeof enabled === 'boolean' && isFiniteNumber(at);
}

function readMemo(): Memo | undefined {
  return orElse(() => readStoredJson(dataPath(MEMO_FILE), isMemo), undefined);
}

async function awaitAnswer(resultFile: string): Promise<StartupTaskState> {
  const deadline = Date.now() + ANSWER_TIMEOUT_MS;
  for (;;) {
    const answer = parseStartupTaskResult(
      await fs.promises.readFile(resultFile, 'utf8').catch(() => undefined),
    );
    if (answer) {
      fs.rmSync(resultFile, { force: true });
      if ('error' in answer) throw new Error(answer.error);
      return answer.state;
    }
    if (Date.now() >= deadline) throw new Error('no answer from inside the package after 20s');
    await sleep(ANSWER_POLL_MS);
  }
}

async function switchInsidePackage(familyName: string, enabled: boolean): Promise<StartupTaskState> {
  const resultFile = dataPath(RESULT_FILE);
  fs.rmSync(resultFile, { force: true });
  const launcher = startupTaskLauncher(familyName, startupTaskScriptToFile(enabled, resultFile));
  const run = await runProgram(windowsPowerShell(), [...POWERSHELL_SWITCHES, '-Command', launcher], {
    timeoutMs: LAUNCH_TIMEOUT_MS,
  });
  if (!run.ok || !run.stdout.includes('LAUNCHED')) {
    const [firstLine = ''] = (run.stderr.trim() || run.stdout.trim() || run.error || '').split('\n');
    throw new Error(`could not run it inside the package: ${firstLine.trim()}`);
  }
  return awaitAnswer(resultFile);
}

export class StartupTask {
  #running = false;
  #queued: boolean | undefined;
  #applied: boolean | undefined;
  #failed: boolean | undefined;

  /** Never rejects. One change runs at a time, and only the newest request waits behind it. */
  async apply(enabled: boolean): Promise<void> {
    if (this.#running) return void (this.#queued = enabled);
    if (enabled === this.#applied || enabled === this.#failed) return;
    const memo = this.#applied === undefined ? readMemo() : undefined;
    if (memo?.enabled === enabled && Date.now() - memo.at < MEMO_TRUSTED_MS)
      return void (this.#applied = enabled);

    const familyName = packageFamilyName(packageFullNameFrom(platform().app.paths.exe));
    if (!familyName)
      return log.error('could not set the Store startup task: this copy has no package family name');

    this.#running = true;
    try {
      this.#record(enabled, await switchInsidePackage(familyName, enabled));
    } catch (error) {
      this.#failed = enabled;
      log.error(`could not set the Store startup task: ${errorMessage(error)}`);
    }
    this.#running = false;
    const queued = this.#queued;
    this.#queued = undefined;
    if (queued !== undefined) await this.apply(queued);
  }

  /** A failed change is not tried again until the user touches the setting. */
  forgetFailure(): void {
    this.#failed = undefined;
  }

  status(): LaunchAtLoginStatus {
    if (this.#running) return 'unknown';
    if (this.#failed !== undefined && this.#applied === undefined) return 'failed';
    const state = readMemo()?.state;
    return (state && STATUS_OF_STATE[state]) ?? 'unknown';
  }

  #record(enabled: boolean, state: StartupTaskState): void {
    this.#failed = undefined;
    this.#applied = enabled;
    const memo: Memo = { enabled, state, at: Date.now() };
    bestEffort(() => writeStoredJson(dataPath(MEMO_FILE), memo));
    if (enabled && state === 'DisabledByUser') {
      log.warn("launch at login is switched off in Task Manager's Startup apps; leaving it off");
    } else {
      log.info(`launch at login ${enabled ? 'on' : 'off'}: startup task is ${state}`);
    }
  }
}

export const startupTask = new StartupTask();
