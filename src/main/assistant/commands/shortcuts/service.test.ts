import { beforeEach, expect, it, vi } from 'vitest';
import { done, toldToModel } from '../../../../../test/support/agent/replies.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { runOnDesk, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import type { RoutineDraft } from '../../../../shared/commands/voice-shortcuts.ts';
import { said } from '../../../../shared/language/said.ts';
import { handleSpoken } from '../../../agent/runs/routing/handle-spoken.ts';
import { listTasks, saveTask } from '../../../agent/store/routines.ts';
import { readData, writeData } from '../../../core/store/data/data-file.ts';
import { registerShortcutHandlers } from './handlers.ts';
import { resolveVoiceShortcut } from './service.ts';
import {
  addRoutine,
  addVoiceShortcut,
  deleteRoutine,
  editRoutine,
  listRoutines,
  restoreRoutine,
} from './store.ts';

const api = useAgent();
const peer = useHelperPeer();
beforeEach(registerShortcutHandlers);

const ROUTINE: RoutineDraft = {
  phrases: ['message the team {text}'],
  instruction: 'Tell the team: {text}',
  apps: ['Slack', 'Notion', 'Gmail'],
  askFirst: true,
  schedule: null,
  enabled: true,
};

it('gives one phrase one meaning, across both lists', async () => {
  const bridge = api().host.openPage().voiceShortcuts;
  const draft = (phrase: string) => ({
    phrases: [phrase],
    steps: [{ kind: 'keys' as const, combo: 'f5' }],
    enabled: true,
  });
  await bridge.routines.add({ ...ROUTINE, phrases: ['open notes!'] });
  expect(await bridge.add(draft('Open notes'))).toEqual({
    ok: false,
    error: said('"{phrase}" already belongs to another command or routine.', { phrase: 'Open notes' }),
    shortcuts: [],
  });

  const { id } = (await bridge.add(draft('open notes {text}'))).shortcuts[0]!;
  expect(await bridge.edit(id, { ...draft('open notes {text}'), enabled: false })).toMatchObject({
    ok: true,
    shortcuts: [{ id, enabled: false }],
  });
  expect(await bridge.delete(id)).toEqual([]);
  expect(await bridge.test(id)).toEqual({
    ok: false,
    label: '',
    error: 'That voice command has been deleted.',
  });
});

it('steps aside while it tries a command that types', async () => {
  const { host } = api();
  const main = host.windows.create({ name: 'main-window', kind: 'framed' });
  main.bringForward();
  const bridge = host.openPage(main).voiceShortcuts;
  const { shortcuts } = await bridge.add({
    phrases: ['say {text}'],
    steps: [{ kind: 'text', text: '{text}' }],
    enabled: true,
  });
  peer().always('type', () => ({ ok: !main.isVisible() }));
  expect(await bridge.test(shortcuts[0]!.id, { tail: ' hello ' })).toMatchObject({ ok: true, label: 'Say' });
  expect([peer().typed(), main.isVisible()]).toEqual([['hello'], true]);
});

it("starts a routine's run from a dictation", async () => {
  addRoutine(ROUTINE);
  api().provider.chat.always(done('Told them.'));
  expect(resolveVoiceShortcut('Message the team: lunch at one')).toMatchObject({
    label: 'Agent: Message the team',
    steps: [],
  });
  await vi.waitFor(
    () => expect(toldToModel(api().provider)).toContain('Tell the team: lunch at one'),
    15_000,
  );
  expect((await runOnDesk(Boolean)).task).toBe(
    'Tell the team: lunch at one\nUse Slack, Notion and Gmail for this.\nAsk me before you send, post or change anything.',
  );
});

it('runs a command said to the agent without a model, and shows a failure on the card', async () => {
  addVoiceShortcut({ phrases: ['open my editor'], steps: [{ kind: 'launch', target: 'Nothing' }] });
  peer().always('focusapp', { ok: false });
  peer().always('launch', { ok: false });
  await handleSpoken('open my editor', { trigger: 'typed' });
  expect((await runOnDesk(Boolean)).error).toBe("Open my editor didn't work: nothing could be opened.");
  setSettings({ uiLanguage: 'ar' });
  await handleSpoken('open my editor', { trigger: 'typed' });
  await runOnDesk(({ error }) => error?.endsWith('Open my editor: تعذّر فتح أي شيء.') === true);
  expect(api().provider.chat.calls).toEqual([]);
});

it("keeps a routine's scheduled task in step with it", () => {
  const scheduled = { ...ROUTINE, schedule: { kind: 'weekly', days: [1], time: '07:30' } };
  addRoutine(scheduled);
  const { id } = listRoutines()[0]!;
  saveTask({ ...listTasks()[0]!, lastRunAt: '2026-01-01T00:00:00.000Z', lastOk: true });
  editRoutine(id, { ...scheduled, askFirst: false });
  expect(listTasks()).toMatchObject([
    { id: `routine-${id}`, name: 'Message the team', unattended: true, lastOk: true },
  ]);

  expect(listTasks()[0]?.nextRunAt).toBeGreaterThan(Date.now());

  const removed = deleteRoutine(id)!;
  expect(listTasks()).toEqual([]);
  restoreRoutine(removed);
  expect(listTasks()).toHaveLength(1);
  editRoutine(id, ROUTINE);
  expect(listTasks()).toEqual([]);
});

it('converts older shortcuts once, and loses none', async () => {
  const slack = [
    { kind: 'focus', target: 'Slack' },
    { kind: 'launch', target: 'Slack' },
  ];
  const send = {
    kind: 'tool',
    tool: 'slack.post',
    toolArgs: { action: 'send', text: 'hi', channel: '#team' },
  };
  const mute = { id: 'c', steps: slack };
  const voiceShortcuts = [
    { id: 'a', phrases: ['greet'], steps: [...slack, send] },
    { id: 'b', phrases: ['chat'], steps: slack, enabled: true, confirm: true },
    mute,
  ];
  writeData({ ...readData(), voiceShortcuts });

  const bridge = api().host.openPage().voiceShortcuts;
  expect(await bridge.list()).toEqual([{ id: 'b', phrases: ['chat'], steps: slack, enabled: true }]);
  expect(await bridge.routines.list()).toMatchObject([
    {
      id: 'a',
      instruction: 'Open Slack.\nSend “hi” to #team on Slack.',
      apps: ['Slack'],
      askFirst: true,
      enabled: true,
    },
  ]);
  expect(await bridge.migration()).toMatchObject({
    commands: 1,
    routines: 1,
    unconverted: [mute],
    lines: [
      '“greet” is now an agent routine because it sends a message.',
      expect.stringContaining('had no phrase'),
    ],
  });
  await bridge.dismissMigration();
  expect(await bridge.migration()).toBeNull();
});
