// Reaching the browser bridge of a running program, which has a port of its own in every test.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import { ScriptedHelper } from '../browser/scripted-helper.ts';
import { until } from './processes.ts';
import type { RunningApp } from './running-app.ts';

const LISTENING = /\[bridge\] listening on 127\.0\.0\.1:(\d+)/;

export async function bridgeOf(app: RunningApp): Promise<{ port: number; code: string }> {
  const port = await until('the browser bridge to listen', () => LISTENING.exec(app.output)?.[1]);
  return { port: Number(port), code: readFileSync(path.join(app.userData, 'browser-bridge-token'), 'utf8') };
}

/** The agent listens only once a helper has been paired. */
export async function pairScriptedHelper(app: RunningApp): Promise<ScriptedHelper> {
  const { port, code } = await bridgeOf(app);
  return ScriptedHelper.paired(port, code);
}
