// Whether the system will really start the program at login, which the setting alone cannot tell.
import { useEffect, useState } from 'react';
import type { LaunchAtLoginStatus } from '../../../../shared/bridge/channels/settings.ts';
import { dorvane } from '../../../kit/bridge.ts';
import { phrase } from '../../../kit/language/phrase.ts';

/** Windows takes its time over a change, the Store package most of all. */
const READ_AFTER_MS = [0, 1500, 6000, 22_000];

const PROBLEMS: Partial<Record<LaunchAtLoginStatus, string>> = {
  blocked: phrase(
    "Dorvane is switched off in Task Manager, under Startup apps, so Windows won't start it. Turn it on there.",
  ),
  failed: phrase("Windows didn't take the change. Turn the switch on again to retry."),
};

export const NOT_INSTALLED = phrase('This copy cannot start by itself, as it is not installed.');

export function launchAtLoginProblem(setting: boolean, status: LaunchAtLoginStatus): string | null {
  return (setting && PROBLEMS[status]) || null;
}

export function useLaunchAtLogin(setting: boolean) {
  const [status, setStatus] = useState<LaunchAtLoginStatus>('unknown');
  const [refreshes, setRefreshes] = useState(0);

  useEffect(() => {
    const read = () => void dorvane.platform.launchAtLogin().then(setStatus, () => setStatus('unknown'));
    const timers = READ_AFTER_MS.map((ms) => setTimeout(read, ms));
    return () => timers.forEach((timer) => clearTimeout(timer));
  }, [setting, refreshes]);

  return {
    status,
    shown: status === 'unknown' ? setting : status === 'on',
    refresh: () => setRefreshes((count) => count + 1),
  };
}
