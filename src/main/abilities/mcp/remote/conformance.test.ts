// The protocol's own test suite, against our client in a process of its own.
import { lookup } from 'node:dns/promises';
import path from 'node:path';
import { expect, test } from 'vitest';
import { runProgram } from '../../../core/process/run-program.ts';

const SUITE = path.resolve('node_modules/@modelcontextprotocol/conformance/dist/index.js');
const CLIENT = path.join(import.meta.dirname, 'fixtures/conformance-client.ts');
const knowsLocalhost = await lookup('localhost').then(Boolean, () => false);

test.concurrent.for([
  'initialize',
  'tools_call',
  'auth/metadata-default',
  'auth/metadata-var1',
  'auth/metadata-var2',
  'auth/metadata-var3',
  'auth/token-endpoint-auth-basic',
  'auth/token-endpoint-auth-post',
  'auth/token-endpoint-auth-none',
  'auth/resource-mismatch',
  'auth/scope-from-www-authenticate',
  'auth/scope-from-scopes-supported',
  'auth/scope-omitted-when-undefined',
])('the client passes "%s"', { timeout: 60_000 }, async (scenario, { skip }) => {
  skip(!knowsLocalhost, "Wine may not know the name of the suite's servers");
  const command = `${process.execPath} ${CLIENT}`;
  const { ok, stdout, stderr } = await runProgram(
    process.execPath,
    [SUITE, 'client', '--command', command, '--scenario', scenario],
    { timeoutMs: 50_000 },
  );
  expect(ok, stdout + stderr).toBe(true);
});
