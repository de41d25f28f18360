import { execFileSync, spawnSync } from 'node:child_process';
import { expect, test } from 'vitest';

/** In a mount namespace of its own, so that only this program's clock is moved. */
const TRAVELLER = `
  import { execFileSync } from 'node:child_process';
  import { machineTimeZone } from ${JSON.stringify(new URL('time-zone.ts', import.meta.url).href)};
  const seven = () => new Date(2026, 0, 15, 7).toISOString();
  const moveTo = (zone) => execFileSync('ln', ['-sfn', '/usr/share/zoneinfo/' + zone, '/etc/localtime']);
  moveTo('Africa/Cairo');
  const before = [machineTimeZone(), seven()];
  moveTo('America/New_York');
  console.log(JSON.stringify([before, [machineTimeZone(), seven()]]));`;

const mayMount = spawnSync('unshare', ['-m', 'true']).status === 0;

test.skipIf(!mayMount)('follows the computer to another time zone while the program runs', () => {
  const script = 'cp -a /etc "$0" && mount --bind "$0/etc" /etc && exec "$@"';
  const folder = execFileSync('mktemp', ['-d'], { encoding: 'utf8' }).trim();
  const program = [process.execPath, '--input-type=module', '-e', TRAVELLER];
  const { TZ: _, ...env } = process.env;
  const output = execFileSync('unshare', ['-m', 'sh', '-c', script, folder, ...program], {
    encoding: 'utf8',
    env,
  });
  execFileSync('rm', ['-r', folder]);
  expect(JSON.parse(output)).toEqual([
    ['Africa/Cairo', '2026-01-15T05:00:00.000Z'],
    ['America/New_York', '2026-01-15T12:00:00.000Z'],
  ]);
});
