import { describe, expect, it } from 'vitest';
import { powerShellFaults } from '../../../../test/support/processes/powershell-syntax.ts';
import { isUnderProtectedFolder, shouldApplyUpdate, type ApplyFacts } from './install/apply-policy.ts';
import { reconcileLaunch, type LaunchFacts } from './install/reconcile.ts';
import { parseWatcherResult, watcherScript } from './install/watcher-script.ts';
import {
  forcedUpdateGate,
  mandatoryUpdateGate,
  type ForcedFacts,
  type MandatoryFacts,
} from './lock/lock-rules.ts';
import { isNewer } from './versions.ts';

it('orders versions', () => {
  const ascending = [
    '1.2.0-1',
    '1.2.0-alpha',
    '1.2.0-beta',
    '1.2.0-beta.2',
    '1.2.0-beta.10',
    '1.2.0-rc.1',
    '1.2',
    '1.2.9',
    '1.2.10',
    '2.0.0-a-b',
  ];
  for (const [ourRank, ours] of ascending.entries()) {
    for (const [theirRank, theirs] of ascending.entries()) {
      expect(isNewer(ours, theirs), `${ours} against ${theirs}`).toBe(ourRank > theirRank);
    }
  }
  expect([isNewer('1.2', '1.2.0'), isNewer('1.2.0', '1.2')]).toEqual([false, false]);
});

it.each<[Partial<ForcedFacts>, string | null, string]>([
  [{ latest: '1.5.0' }, '1.5.0', '1.5.0 is out'],
  [{ remembered: '1.5.0', feedAnswered: false }, '1.5.0', '1.5.0 was out when the feed last answered'],
  [{ remembered: '1.5.0' }, null, 'this is the latest version'],
  [{ minimum: '1.4.5' }, '1.4.5', "Dorvane's server needs 1.4.5 or newer"],
  [{ minimum: '1.4.5', latest: '1.4.2' }, '1.4.5', '1.4.5 is out'],
  [{ minimum: '1.4.5', latest: '1.6.0' }, '1.6.0', '1.6.0 is out'],
  [{ minimum: '1.5', latest: '1.4.0' }, null, 'this is the latest version'],
])('the forced gate on 1.4.0 with %j requires %s', (given, required, reason) => {
  const facts = { running: '1.4.0', minimum: null, latest: null, remembered: null, feedAnswered: true };
  expect(forcedUpdateGate({ ...facts, ...given })).toEqual({ locked: required !== null, required, reason });
});

it.each<[Partial<MandatoryFacts>, boolean]>([
  [{ onOfferMs: 899_999 }, true],
  [{ onOfferMs: 900_000 }, false],
  [{ stage: 'ready', onOfferMs: 900_000 }, true],
  [{ stage: 'ready', lastUpdateFailed: true }, false],
  [{ stage: 'failed' }, false],
  [{ stage: 'idle' }, false],
  [{ canInstall: false }, false],
])('the mandatory gate during a download with %j locks: %s', (given, locked) => {
  const facts = {
    stage: 'downloading',
    version: '1.5.0',
    canInstall: true,
    lastUpdateFailed: false,
    onOfferMs: 0,
  } as const;
  expect(mandatoryUpdateGate({ ...facts, ...given }).locked).toBe(locked);
});

describe('installing unasked', () => {
  const staged = { version: '1.5.0', size: 1, source: 'feed' } as const;
  const away: ApplyFacts = {
    trigger: 'idle',
    isPackaged: true,
    os: 'win32',
    running: '1.4.0',
    staged,
    stagedFileOk: true,
    attempts: { '1.5.0': 1 },
    args: [],
    somethingLive: false,
    idleSeconds: 300,
    switchedOff: false,
    needsElevation: false,
  };

  it.each<[Partial<ApplyFacts>, boolean]>([
    [{}, true],
    [{ trigger: 'launch', idleSeconds: 0, needsElevation: true, somethingLive: true }, true],
    [{ idleSeconds: 299 }, false],
    [{ needsElevation: true }, false],
    [{ somethingLive: true }, false],
    [{ trigger: 'launch', attempts: { '1.5.0': 2 } }, false],
    [{ trigger: 'launch', args: ['--update-failed'] }, false],
    [{ trigger: 'launch', staged: { ...staged, source: 'folder' } }, false],
    [{ trigger: 'launch', staged: { ...staged, version: '9.0.0/../x' } }, false],
    [{ trigger: 'launch', running: '1.5.0' }, false],
    [{ trigger: 'launch', stagedFileOk: false }, false],
    [{ trigger: 'launch', switchedOff: true }, false],
    [{ trigger: 'launch', isPackaged: false }, false],
  ])('with %j: %s', (given, apply) => {
    expect(shouldApplyUpdate({ ...away, ...given }).apply).toBe(apply);
  });

  it('knows a protected folder by whole names', () => {
    const folders = [undefined, '', 'C:\\Program Files\\'];
    expect(isUnderProtectedFolder('c:/program files/Dorvane/Dorvane.exe', folders)).toBe(true);
    expect(isUnderProtectedFolder('C:\\Program Files Mine\\Dorvane.exe', folders)).toBe(false);
  });
});

describe('a launch of 1.5.0', () => {
  const launch: LaunchFacts = {
    marker: {},
    running: '1.5.0',
    args: [],
    result: null,
    hasRunBefore: false,
    now: 'now',
  };

  it.each<[Partial<LaunchFacts>, boolean]>([
    [{}, false],
    [{ hasRunBefore: true }, true],
    [{ marker: { lastRunVersion: '1.4.0' } }, true],
    [{ marker: { lastRunVersion: '1.6.0' }, hasRunBefore: true }, false],
    [{ marker: { lastRunVersion: '1.6.0' }, args: ['--updated'] }, true],
    [{ marker: { lastRunVersion: '1.5.0' }, args: ['--updated'] }, false],
  ])('with %j is just updated: %s', (given, justUpdated) => {
    expect(reconcileLaunch({ ...launch, ...given }).justUpdated).toBe(justUpdated);
  });

  it('records its install, forgives its failures and forgets what it has made obsolete', () => {
    const history = Array.from({ length: 10 }, (_, index) => index);
    const { marker } = reconcileLaunch({
      ...launch,
      marker: {
        history,
        attempts: { '1.5.0': 1, '1.6.0': 1 },
        requiredVersion: '1.5.0',
        staged: { version: '1.5.0', size: 1, source: 'feed' },
        installingTo: '1.5.0',
        installingFrom: '1.4.0',
        installingHow: 'idle',
      },
    });
    expect(marker).toEqual({
      lastRunVersion: '1.5.0',
      appliedVersion: '1.5.0',
      appliedAt: 'now',
      appliedFrom: '1.4.0',
      attempts: { '1.6.0': 1 },
      history: [...history.slice(1), { version: '1.5.0', from: '1.4.0', at: 'now', how: 'idle' }],
    });
  });
});

describe('the watcher', () => {
  const input = {
    pid: 7,
    installer: 'C:\\a.exe',
    exe: 'C:\\b.exe',
    version: '1.5.0',
    rollback: null,
    markerPath: 'C:\\m',
    resultPath: 'C:\\r',
    signal: 'C:\\s',
  };

  it('keeps a path a literal whatever quotes it holds, and is sound PowerShell', async () => {
    const script = watcherScript({ ...input, exe: "C:\\O'Neil\u2019; calc; \u2018\\b.exe" });
    expect(script).toContain(
      "$exe = 'C:\\O''Neil\u2019\u2019; calc; \u2018\u2018\\b.exe'\r\n$rollback = $null\r\n",
    );
    expect(await powerShellFaults(script)).toEqual([]);
    expect(await powerShellFaults(`${script} }`)).not.toEqual([]);
  });

  it('refuses what is not a version or a process id', () => {
    expect(() => watcherScript({ ...input, version: "1.5.0'; calc; '" })).toThrow('not a version');
    expect(() => watcherScript({ ...input, pid: 0.5 })).toThrow('not a pid: 0.5');
  });

  it.each([undefined, '{', '{"version":"1.5.0","outcome":"fine"}'])('has no result in %j', (text) => {
    expect(parseWatcherResult(text)).toBeNull();
  });
});
