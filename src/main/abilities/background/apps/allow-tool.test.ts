// An integration that a person has added as a file: only they allow it, and only as it is.
import { mkdirSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, test } from 'vitest';
import { done, step } from '../../../../../test/support/agent/replies.ts';
import { withTools } from '../../../../../test/support/agent/tools.ts';
import { withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { answerNextCard, runTyped, useAgent, wordsOn } from '../../../../../test/support/agent/use-agent.ts';
import { isAllowed } from './grants.ts';
import { integrationsFolder, startIntegrations } from './start.ts';
import { appToolSpecs } from './tools.ts';

const api = useAgent({ os: 'win32' });

function operation(name: string, risk: string) {
  const proves = { key: 'state', must: 'changed', describe: 'it is done' };
  return { name, summary: `${name} the lamp`, risk, proves };
}

async function startWith(title: string): Promise<void> {
  const operations = [operation('dim', 'reversible'), operation('smash', 'irreversible')];
  const lamp = {
    sdk: '1.0',
    id: 'lamp',
    title,
    version: '1.0',
    permissions: { hosts: ['lamp.test'], processes: ['Lamp.exe'], maxRisk: 'irreversible' },
    operations,
    fixtures: operations.map(({ name }) => ({
      operation: name,
      expect: 'proved',
      before: { state: 1 },
      after: { state: 2 },
    })),
  };
  mkdirSync(integrationsFolder(), { recursive: true });
  writeFileSync(path.join(integrationsFolder(), 'lamp.json'), JSON.stringify(lamp));
  await startIntegrations();
}

async function askTo(tool: string, args: Record<string, unknown>, approved: boolean): Promise<string> {
  api().provider.chat.next(step(tool, args), done('That is all.'));
  const running = runTyped('dim the lamp', { approval: 'all' });
  const card = await answerNextCard(approved);
  await running;
  return wordsOn(card);
}

test('the person allows a file as it is, at every level, and is asked before what nothing can undo', async () => {
  const helper = await withScriptedHelper();
  withTools(...appToolSpecs);
  await startWith('Lamp');
  expect(await askTo('app.allow', { app: 'lamp' }, false)).toMatch(
    /as a file that you added describes\?[^]*lamp\.test, lamp[^]*each time: smash the lamp\n[^]*put back: dim the lamp/,
  );
  expect(isAllowed('lamp')).toBe(false);
  await askTo('app.allow', { app: 'lamp' }, true);
  await startWith('Lamp');
  expect(isAllowed('lamp')).toBe(true);

  helper.on('app.state', () => ({ integration: 'lamp', url: 'https://lamp.test/', state: {} }));
  expect(await askTo('app.do', { operation: 'smash' }, false)).toContain('smash');
  await startWith('Another lamp');
  expect(isAllowed('lamp')).toBe(false);
});
