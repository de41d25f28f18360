// What a run may do without asking, and what its cards decide.
import { tmpdir } from 'node:os';
import { join, parse } from 'node:path';
import { describe, expect, it, onTestFinished, vi } from 'vitest';
import { sendsChat } from '../../../../../test/support/agent/message-tools.ts';
import {
  ask,
  done,
  isReaderCall,
  step,
  steps,
  toldToModel,
  turnCalls,
} from '../../../../../test/support/agent/replies.ts';
import {
  answerNextCard,
  nextCard,
  runOnDesk,
  runsEnded,
  runTyped,
  useAgent,
  wordsOn,
} from '../../../../../test/support/agent/use-agent.ts';
import type { TestApi } from '../../../../../test/support/local-api/install.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { usePowershell } from '../../../../../test/support/powershell/use-powershell.ts';
import { quoting } from '../../../../shared/agent/step-words.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { unverified } from '../../reasoning/goal/coverage.ts';
import { resolveLocally } from '../../reasoning/triage/resolver.ts';
import { answerConfirm, cancelRun } from '../../runs/desk/confirmations.ts';
import { dismissAgent } from '../../runs/desk/desk.ts';
import { messageRun } from '../../runs/desk/messages.ts';
import { answerQuestion } from '../../runs/routing/conversation.ts';
import { resumeRun } from '../../runs/routing/resume.ts';
import { secretMask } from '../../runs/slots.ts';
import { checkpointStore } from '../../runs/start/agent-task.ts';
import { listRuns } from '../../store/runs.ts';
import { spentByRun } from '../../store/spend-ledger.ts';
import { configureBackgroundWork } from '../../tools/sharing/background-work.ts';
import { setScreenProbe } from '../../tools/sharing/screen-gate.ts';
import type { Tool } from '../../tools/tool.ts';
import type { RunScopes } from '../../../../shared/agent/safety/run-bounds.ts';

const api = useAgent();
usePowershell();
const script = (...replies: Parameters<TestApi['provider']['chat']['next']>) =>
  api().provider.chat.next(...replies);
const told = () => toldToModel(api().provider);

const NO_BROWSER: RunScopes = {
  scopes: { folders: [], apps: [], files: true, browser: false },
  folderPaths: [],
};

/** Beside the user's own folders, on the same drive, a change is asked about. */
const besideHome = (name: string) => join(parse(tmpdir()).root, name);

/** Registers acting tools, and gives the calls that reach them. */
function acting(names: string[], traits: Partial<Tool> = {}): UnknownRecord[] {
  const calls: UnknownRecord[] = [];
  const run: Tool['run'] = async (args) => {
    calls.push(args);
    return { ok: true, text: 'ok' };
  };
  withTools(
    ...names.map((name) =>
      testTool(name, { actionClass: 'outward', verifier: unverified('unread'), run, ...traits }),
    ),
  );
  return calls;
}

/** A tool that asks its run before it changes a file. Gives the paths that it was allowed to write. */
function fileWriter(traits: Partial<Tool> = {}, before?: Promise<void>): string[] {
  const written: string[] = [];
  acting(['doc.save'], {
    ...traits,
    async run(args, context) {
      await before;
      const path = String(args.path);
      const allowed = await context.confirmFile?.({ action: 'write', path, detail: { text: 'Write it.' } });
      written.push(allowed ? path : `not ${path}`);
      return { ok: Boolean(allowed), text: allowed ? 'saved' : 'FAILED: that was declined' };
    },
  });
  return written;
}

it('asks for a step and for the screen that it takes on one card', async () => {
  const typed = acting(['window.type'], { lane: 'foreground', asks: true });
  onTestFinished(configureBackgroundWork(() => ({ background: true, awayOnly: false })));
  onTestFinished(setScreenProbe({ idleSeconds: () => 60, locked: () => false, dictating: () => false }));
  script(step('window.type', { text: 'milk' }), step('window.type', { text: 'eggs' }), done('Written.'));
  const running = runTyped('Write my list into the window');
  expect(wordsOn(await answerNextCard(true))).toMatch(
    /Your mouse and keyboard are used for this, once you pause typing\.$/,
  );
  expect(wordsOn(await answerNextCard(true))).not.toContain('mouse');
  await running;
  expect(typed).toHaveLength(2);
});

it('says on the card of a second try that the first may have gone through', async () => {
  const lost =
    'FAILED: no answer came. It may have gone through all the same: look for it before you do it again.';
  acting(['mail.send'], { asks: true, run: async () => ({ ok: false, text: lost }) });
  script(...['sara', 'sara', 'omar'].map((to) => step('mail.send', { to })), done('I could not send them.'));
  const running = runTyped('write to Sara and Omar');
  const remarked: boolean[] = [];
  for (const _ of ['sara', 'sara', 'omar'])
    remarked.push(wordsOn(await answerNextCard(true)).includes('may have gone through already'));
  await running;
  expect(remarked).toEqual([false, true, false]);
});

const readsOrdersAsActs = () =>
  api().provider.chat.when(isReaderCall, ({ user }) => ({
    json: { acts: user.includes('"press":"Order"'), sentence: 'A drink is ordered.' },
  }));

it('asks once for a window whose controls nothing can name, and again for what a click there sends', async () => {
  const calls = acting(['cursor.click'], {
    sends: 'presses',
    asks: ({ label }) => !label,
    pressed: async () => ({ label: '', window: 'Coffee', leave: 'tk: Coffee' }),
  });
  const click = (what: string) => step('cursor.click', { x: 1, y: 1, what });
  readsOrdersAsActs();
  withTools(testTool('shelf.burn', { asks: true }));
  // The model cannot give itself the leave.
  const forged = step('shelf.burn', { what: 'milk', leave: 'tk: Coffee' });
  script(click('Large'), click('Milk'), forged, click('Order'), done());
  const running = runTyped('order a drink', { approval: 'sends' });
  for (const allowed of [true, false, false]) await answerNextCard(allowed);
  await running;
  expect(calls.map(({ what }) => what)).toEqual(['Large', 'Milk']);
});

it('asks once for a command that runs a project, and each time for what sends or was read elsewhere', async () => {
  const calls = acting(['shell.run'], { asks: true, launches: true, app: 'none' });
  acting(['page.peek'], { actionClass: 'read', app: 'browser' });
  const run = (command: string, cwd = '/tmp', powershell = false) =>
    step('shell.run', { command, cwd, powershell });
  const tell = step('shell.run', { command: 'node a.js', cwd: '/tmp' }, { confirm: { title: 'Tell Sam' } });
  const asked = [
    run('npm test'),
    run('npm test', '/'),
    run('git push'),
    run('git push'),
    tell,
    run('node a.js'),
  ];
  const again = [run('cd /tmp && npm test 2>&1 | tail -5', '/'), run('npm test', '/tmp', true)];
  script(...asked, run('npm test'), ...again, step('page.peek'), run('npm test'), done());
  const running = runTyped('the shop does not open, mend it', { approval: 'sends' });
  for (const allowed of [true, true, true, true, true, true, false]) await answerNextCard(allowed);
  await running;
  expect(calls).toHaveLength(9);
});

it('asks nothing for the task of a project that the request names, until others have had a say', async () => {
  const calls = acting(['shell.run'], { asks: true, launches: true, app: 'none' });
  acting(['page.peek'], { actionClass: 'read', app: 'browser' });
  const run = (command: string) => step('shell.run', { command, cwd: '/tmp' });
  script(
    run('npm test'),
    run('npm run test:unit'),
    run('npm run deploy'),
    step('page.peek'),
    run('npm test'),
    done(),
  );
  const running = runTyped('Run the tests and deploy it, please', { approval: 'sends' });
  for (const allowed of [false, false]) await answerNextCard(allowed);
  await running;
  expect(calls.map(({ command }) => command)).toEqual(['npm test', 'npm run test:unit']);
});

it('asks nothing in the window that the request names, neither for it nor for the screen, until it sends', async () => {
  const window = { label: '', window: 'Order 12.txt - Tea room', leave: 'tk: Order 12.txt - Tea room' };
  const calls = acting(['cursor.click'], {
    lane: 'foreground',
    sends: 'presses',
    asks: ({ label }) => !label,
    pressed: async () => window,
  });
  const typed = acting(['text.type'], {
    lane: 'foreground',
    sends: 'types',
    asks: true,
    pressed: async () => window,
  });
  onTestFinished(configureBackgroundWork(() => ({ background: true, awayOnly: false })));
  onTestFinished(setScreenProbe({ idleSeconds: () => 60, locked: () => false, dictating: () => false }));
  const click = (what?: string) => step('cursor.click', { x: 1, y: 1, what });
  readsOrdersAsActs();
  script(click('Milk'), step('text.type', { text: 'for Nora' }), click('Order'), click(), done());
  const running = runTyped('In the tea room on my screen, tick milk and order', { approval: 'sends' });
  for (const allowed of [false, false]) await answerNextCard(allowed);
  await running;
  expect([calls.map(({ what }) => what), typed.length]).toEqual([['Milk'], 1]);
});

it('asks for the screen only where the request does not name the field that it types into', async () => {
  const text = 'window: Album — album\n[6] Edit "Title"';
  acting(['screen.state'], {
    actionClass: 'read',
    run: async () => ({ ok: true, text, state: { surface: 'screen', text } }),
  });
  const calls = acting(['screen.fill'], { lane: 'foreground', sends: 'types' });
  onTestFinished(configureBackgroundWork(() => ({ background: true, awayOnly: false })));
  const fill = (task: string) => {
    script(step('screen.state'), step('screen.fill', { ref: 6, text: 'Budget' }), done());
    return runTyped(task);
  };
  await fill('put "Budget" into the title field');
  expect(calls).toHaveLength(1);
  const unnamed = fill('see to this window');
  expect((await answerNextCard(false)).title).toContain('use the screen');
  await unnamed;
  expect(calls).toHaveLength(1);
});

describe('levels', () => {
  it.each([
    ['every', 'shelf.move', false, true],
    ['sends', 'shelf.move', false, false],
    ['sends', 'shelf.move', true, true],
    ['money', 'shelf.move', true, false],
    ['money', 'files.delete', true, true],
    ['all', 'files.delete', true, false],
  ] as const)('at "%s", %s (risky: %s) shows a card: %s', async (approval, tool, asks, shown) => {
    const calls = acting([tool], { asks });
    script(step(tool, { path: '/elsewhere/a.txt' }), done());
    const running = runTyped('tidy the shelf', { approval });
    if (shown)
      expect(await answerNextCard(false)).toMatchObject({
        title: expect.stringMatching(/\?$/),
        automatic: true,
      });
    await running;
    expect(calls).toHaveLength(shown ? 0 : 1);
  });

  it('lets each of two runs decide its files by its own level', async () => {
    const bothStarted = Promise.withResolvers<void>();
    const written = fileWriter({}, bothStarted.promise);
    api().provider.chat.always(({ messages }) =>
      messages.length > 2
        ? done()
        : step('doc.save', {
            path: besideHome(messages[1]!.text.endsWith('careful shelf') ? 'careful' : 'free'),
          }),
    );
    const careful = runTyped('tidy the careful shelf', { approval: 'sends' });
    await runOnDesk(({ phase }) => phase === 'acting');
    const free = runTyped('tidy the free shelf', { approval: 'all' });
    await runOnDesk(({ task, phase }) => task.includes('free') && phase === 'acting');
    bothStarted.resolve();

    await free;
    expect(await answerNextCard(false)).toMatchObject({
      title: 'Save careful?',
      detail: `Write it.\n\n${besideHome('careful')}`,
    });
    await careful;
    expect(written).toEqual([besideHome('free'), `not ${besideHome('careful')}`]);
  });

  it('refuses changes in Ask mode, and still runs the reads', async () => {
    const calls = acting(['shelf.move']);
    withTools(testTool('shelf.look'));
    setSettings({ agentMode: 'ask' });
    script(steps(['shelf.move'], ['shelf.look']), done());
    expect((await runTyped('tidy the shelf')).steps).toMatchObject([{ errorCode: 'ASK_MODE' }, { ok: true }]);
    expect(calls).toEqual([]);
  });
});

it('ends as stopped by the person when their no was the end of it, whatever the model claims', async () => {
  const calls = acting(['files.delete'], { asks: true });
  const mail = { actionClass: 'outward', app: 'google', integration: true, looks: () => true } as const;
  withTools(testTool('gmail.messages', mail));
  script(step('gmail.messages'), step('files.delete', { path: '/a.txt' }), done('I deleted the file.'));
  const running = runTyped('tidy the shelf');
  await answerNextCard(false);
  expect(await running).toMatchObject({
    ok: false,
    outcome: 'stopped',
    result: 'I deleted the file.\n\nNothing was changed.',
  });
  expect(calls).toEqual([]);
});

it('stops asking on the bar once it is answered', async () => {
  acting(['shelf.burn'], { asks: true });
  const thinking = Promise.withResolvers<void>();
  script(step('shelf.burn'), () => thinking.promise.then(() => done('I left it.')));
  const running = runTyped('tidy the shelf');
  const { status } = await runOnDesk(({ phase }) => phase === 'confirm');
  await answerNextCard(false);
  const { status: after } = await runOnDesk(({ phase }) => phase === 'thinking');
  expect([status, after]).toEqual(['Do one more step?', { text: 'Thinking' }]);
  thinking.resolve();
  await running;
});

it('may end as done when the person said more than no', async () => {
  acting(['shelf.burn'], { asks: true });
  script(step('shelf.burn'), done('It was burnt before.'));
  const running = runTyped('tidy the shelf');
  const { id } = await runOnDesk(({ phase }) => phase === 'confirm');
  messageRun(id, 'that has already happened');
  await answerNextCard(false);
  expect(await running).toMatchObject({ ok: true, result: 'It was burnt before.' });
});

describe('cards', () => {
  it('sends the text as the person edited it', async () => {
    const calls = acting(['slack.messages'], { asks: true, sends: sendsChat });
    script(step('slack.messages', { action: 'send', channel: '#team', text: 'Helo' }), done());
    const running = runTyped('tidy the shelf', { approval: 'sends' });
    expect(await answerNextCard(true, 'Hello')).toMatchObject({
      confirmLabel: 'Send',
      send: { text: 'Helo' },
    });
    await running;
    expect(calls).toMatchObject([{ text: 'Hello' }]);
    expect(told()).toContain('What was sent is exactly:\nHello');
  });

  it('tells the model the approved text when the person left it as it was', async () => {
    acting(['slack.messages'], { asks: true, sends: sendsChat });
    script(step('slack.messages', { action: 'send', channel: '#team', text: 'Hello' }), done());
    const running = runTyped('tidy the shelf', { approval: 'sends' });
    await answerNextCard(true, 'Hello');
    await running;
    expect(told()).toContain('The approved send text is exactly:\nHello');
    expect(told()).not.toContain('What was sent is exactly');
  });

  it('asks about nothing that would be refused after a yes', async () => {
    const calls = acting(['shelf.burn'], { asks: true, refuses: async () => 'It is made of iron.' });
    script(step('shelf.burn'), done());
    await runTyped('tidy the shelf', { approval: 'sends' });
    expect(calls).toEqual([]);
    expect(told()).toContain('OBSERVATION: Not done. It is made of iron.');
  });

  it('has nobody read what a press would do that is refused anyway', async () => {
    const pressed = async () => ({ label: 'Sweep', beside: 'The whole shelf' });
    acting(['shelf.press'], { sends: 'presses', pressed, refuses: async () => 'It is made of iron.' });
    const read = vi.fn(() => ({ json: { acts: true, kind: 'other', sentence: 'It is swept.' } }));
    api().provider.chat.when(isReaderCall, read);
    script(step('shelf.press'), done());
    await runTyped('tidy the shelf', { approval: 'sends' });
    expect(told()).toContain('OBSERVATION: Not done. It is made of iron.');
    expect(read).not.toHaveBeenCalled();
  });

  it.each([
    ['a card', {}],
    ['a card of its own', { confirm: { title: 'Remove the shelf?' } }],
  ])(
    'thinks once before %s for what cannot be taken back, and drops the reply that did not',
    async (_, asks) => {
      acting(['shelf.remove'], { asks: true });
      setSettings({ agentThinking: 'smart' });
      script(step('shelf.remove', {}, asks), step('shelf.remove', {}, asks), done());
      const running = runTyped('tidy the shelf', { approval: 'sends' });
      await answerNextCard(true);
      await running;
      const [first, second] = turnCalls(api().provider);
      expect(second?.messages).toEqual(first?.messages);
      expect([first?.body.thinking, second?.body.thinking]).toEqual([
        { type: 'disabled' },
        { type: 'enabled' },
      ]);
    },
  );

  it('shows a card at once where thinking would change nothing, and when no turn may think any more', async () => {
    const calls = acting(['shelf.remove', 'shelf.paint'], { asks: true });
    setSettings({ agentThinking: 'smart' });
    const removes = [1, 2, 3, 4].map((shelf) => step('shelf.remove', { shelf }));
    // The first three are asked for twice, the second time with thinking.
    const twice = removes.slice(0, 3).flatMap((remove) => [remove, remove]);
    script(step('shelf.paint'), ...twice, ...removes.slice(3), done());
    const running = runTyped('clear the shelves', { approval: 'sends' });
    for (let cards = 0; cards < 5; cards++) await answerNextCard(true);
    await running;
    expect(calls).toHaveLength(5);
    const thinking = turnCalls(api().provider).map(({ body }) => JSON.stringify(body.thinking));
    expect(thinking.filter((each) => each.includes('enabled'))).toHaveLength(3);
  });

  it("stops a step's clock while its card waits", async () => {
    const written = fileWriter({ timeoutMs: 60_000 });
    script(step('doc.save', { path: besideHome('late') }), done());
    vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'], shouldAdvanceTime: true });
    onTestFinished(() => void vi.useRealTimers());
    const running = runTyped('tidy the shelf', { approval: 'sends' });
    const card = await nextCard();
    await vi.advanceTimersByTimeAsync(61_000);
    answerConfirm(card.id, true);
    expect((await running).steps).toMatchObject([{ tool: 'doc.save', ok: true }]);
    expect(written).toEqual([besideHome('late')]);
  });

  it('lets a step that has timed out change nothing afterwards', async () => {
    const wakes = Promise.withResolvers<void>();
    const written = fileWriter({ timeoutMs: 10 }, wakes.promise);
    script(step('doc.save', { path: besideHome('late') }), done());
    expect((await runTyped('tidy the shelf', { approval: 'all' })).steps).toMatchObject([
      { errorCode: 'TIMEOUT' },
    ]);
    wakes.resolve();
    await expect.poll(() => written).toEqual([`not ${besideHome('late')}`]);
  });

  it('asks about a payment at every level, and refuses one over the cap without a card', async () => {
    const calls = acting(['shop.press']);
    const pay = (amount: number) =>
      step('shop.press', { amount }, { confirm: { title: `Pay $${amount} for the lamp?` } });
    script(pay(900), pay(20), done('Paid.'), done('Paid; the order number is A-10442.'));
    const running = runTyped('tidy the shelf', { approval: 'all' });
    // The program speaks first, and then the agent.
    expect(await answerNextCard(true)).toMatchObject({
      title: 'Do one more step?',
      detail: expect.stringMatching(/^The agent says: “Pay \$20 for the lamp\?”/),
    });
    const { id } = await running;
    expect(told()).toContain('OBSERVATION: Not done. ');
    expect(calls).toEqual([{ amount: 20 }]);
    expect(spentByRun(id)).toBe(20);
    expect(turnCalls(api().provider)).toHaveLength(4);
  });

  it('show a payment as one, and not as what is typed into its form', async () => {
    acting(['page.type'], { sends: 'types' });
    const step = quoting('click "{name}"', 'click on the page', 'text');
    acting(['page.click'], { sends: 'presses', asks: true, step });
    script(steps(['page.type', { text: 'Nora' }], ['page.click', { text: 'Submit payment' }]), done());
    const running = runTyped('buy the lamp', { approval: 'sends' });
    const card = await answerNextCard(false);
    expect(card.send).toBeUndefined();
    expect(card.detail).toContain('Nothing there tells how much it costs.');
    await running;
  });

  it('are not shown for a step that this system cannot run', async () => {
    const calls = acting(['text.type'], { asks: true, needs: 'keyboard-injection' });
    script(step('text.type', { text: 'hi' }), done());
    await runTyped('type hi into the editor');
    expect(calls).toEqual([]);
    expect(told()).toContain('Not done. FAILED: [NOT_ON_THIS_SYSTEM] text.type cannot run here.');
  });
});

describe("a named agent's limits", () => {
  it('hold for a masked request, after a restart, and for the answer to its question', async () => {
    const calls = [acting(['page.read'], { app: 'browser' }), acting(['shelf.move'])];
    onTestFinished(secretMask.override((text) => text.replace('hunter2', '•••')));
    script(step('shelf.move'));
    const first = runTyped('tidy the shelf with hunter2', { scopes: NO_BROWSER, approval: 'every' });
    await nextCard();
    const [checkpoint] = checkpointStore().list();
    cancelRun();
    await first;
    dismissAgent();
    expect(JSON.stringify([checkpoint, api().provider.chat.calls, listRuns()])).not.toContain('hunter2');

    checkpointStore().save(checkpoint!);
    script(step('page.read'), ask('What is the password?'), step('page.read'), done());
    // Nobody is asked about what the limits refuse.
    resumeRun({ id: checkpoint!.id });
    await runsEnded();
    await answerQuestion(checkpoint!.id, 'There is none.');
    expect(told()).toContain(
      "OBSERVATION: Not run — outside this agent's limits:\n• page.read: this agent may not use the browser.",
    );
    expect(calls).toEqual([[], []]);
  });
});

describe('a request that the machine recognises', () => {
  const TASK = 'go to example.com';
  const localTools = () => resolveLocally(TASK)!.steps.map(({ tool }) => tool);

  it('is carried out without the model', async () => {
    const calls = acting(localTools());
    expect(await runTyped(TASK)).toMatchObject({ outcome: 'done', usage: { calls: 0 } });
    expect(calls).toHaveLength(1);
    expect(api().provider.chat.calls).toEqual([]);
  });

  it('is answered in Arabic where it was asked in it', async () => {
    const task = 'شغل الأغاني المفضلة';
    acting(resolveLocally(task)!.steps.map(({ tool }) => tool));
    expect((await runTyped(task)).result).toBe('فتحت أغانيك المفضلة.');
  });

  it('is answered by the model where its result has something for the user', async () => {
    const text = 'Opened. It has no sound: tell the user.';
    acting(localTools(), { run: () => Promise.resolve({ ok: true, text }) });
    script(done('It is open, without sound.'));
    expect(await runTyped(TASK)).toMatchObject({ outcome: 'done', result: 'It is open, without sound.' });
    expect(told()).toContain('Repeat none of them');
  });

  it('goes to the model, with no card and no failed step, when its tool is missing', async () => {
    script(done('I cannot open it.'));
    expect(await runTyped(TASK, { approval: 'every' })).toMatchObject({
      result: 'I cannot open it.',
      steps: [],
    });
  });

  it('needs the same approval as any other step', async () => {
    const calls = acting(localTools());
    script(done('I left it.'));
    const running = runTyped(TASK, { approval: 'every' });
    await answerNextCard(false);
    await running;
    expect(calls).toEqual([]);
    expect(told()).toContain('The user declined this exact action');
  });

  it("keeps to a named agent's limits", async () => {
    const calls = acting(localTools(), { app: 'browser' });
    script(done('I left it.'));
    await runTyped(TASK, { scopes: NO_BROWSER });
    expect(calls).toEqual([]);
  });

  it('is not called done when its step could not have the screen', async () => {
    acting(localTools(), { lane: 'foreground' });
    onTestFinished(configureBackgroundWork(() => ({ background: true, awayOnly: false })));
    script(done('It is waiting for your screen.'));
    const running = runTyped(TASK);
    await answerNextCard(false);
    expect((await running).result).toBe('It is waiting for your screen.');
    expect(told()).toMatch(/NOT RUN: [^]*Dorvane recognised this request/);
  });
});
