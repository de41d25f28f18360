// Replies that are handed back to the model instead of being acted on.
import path from 'node:path';
import { beforeEach, describe, expect, it, onTestFinished } from 'vitest';
import { putFile } from '../../../../../test/support/agent/files.ts';
import { sendsMail } from '../../../../../test/support/agent/message-tools.ts';
import { done, step, steps, toldToModel, turnCalls } from '../../../../../test/support/agent/replies.ts';
import { runTyped, useAgent } from '../../../../../test/support/agent/use-agent.ts';
import type { UnknownRecord } from '../../../../shared/basics/records.ts';
import type { ChatCall } from '../../../../../test/support/local-api/scripted-provider.ts';
import type { ScriptedReply } from '../../../../../test/support/local-api/scripted-reply.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { unverified } from '../../reasoning/goal/coverage.ts';
import { setSettings } from '../../../core/store/settings.ts';
import { googleDocsService } from '../../safety/editing/doc-text.ts';
import { agentDesk } from '../../runs/desk/desk.ts';
import { finishedRunContext } from '../../runs/routing/conversation.ts';
import { browserLink } from '../../tools/surfaces/desktop-links.ts';

const api = useAgent();
const script = (...replies: ScriptedReply[]) => api().provider.chat.next(...replies);
const told = () => toldToModel(api().provider);
const ACTS = { actionClass: 'write', verifier: unverified('unread') } as const;

it('sends "I heard no request" back once', async () => {
  api().provider.chat.always(done("I didn't hear a request."));
  await runTyped('tidy the shelf');
  expect(told().match(/NOT NOISE\./g)).toHaveLength(1);
});

describe('what an answer is worth', () => {
  const isWeighed = ({ user }: ChatCall) => user.includes('The answer:');
  const weighed = () =>
    api()
      .provider.chat.calls.filter(isWeighed)
      .map(({ user }) => user);

  it.each([
    ['Set the brightness to 50%', 'It is at 50% now.', 'claimed', 2, 'Answered'],
    ['وطي الإضاءة للنص', 'تم', 'claimed', 2, 'Answered'],
    ['Set the brightness to 50%', 'I found no such setting.', 'open', 1, "Couldn't finish"],
    ['Am I free at 3? If so, put the dentist in', "You are, and I've put it in.", 'claimed', 2, 'Answered'],
    ['Print both letters', 'The second one is empty.', 'part', 1, 'Partly done'],
    ['Set the brightness to 50%', 'It is at 50% already.', 'done', 1, 'Done'],
    ['Write a mail to my boss', 'Dear Mona, …', 'words', 1, 'Done'],
  ])('%s: "%s" is %s, so it takes %i turns and ends as "%s"', async (task, answer, worth, turns, label) => {
    withTools(
      testTool('note.write', ACTS),
      testTool('screen.capture', { actionClass: 'read', run: async () => ({ ok: true, text: 'a slider' }) }),
    );
    api().provider.chat.when(isWeighed, worth);
    script(steps(['note.write', { text: 'a slider' }], ['screen.capture']));
    api().provider.chat.always(done(answer));
    const { result, outcomeLabel } = await runTyped(task);
    expect([result, outcomeLabel, turnCalls(api().provider).length]).toEqual([answer, label, turns + 1]);
    const [view] = agentDesk().runs;
    expect(view?.phase === 'error' ? "Couldn't finish" : (view?.endedAs ?? 'Done')).toBe(label);
    expect(weighed()[0]).toContain(`screen.capture -> a slider\n\nThe answer:\n${answer}`);
  });

  it.each([
    ['Write a text to cancel dinner with Sara', "Hi Sara, I can't make it tonight.", 'words', 1, 'done'],
    ['Tell me what the builder writes', 'They could not finish the roof.', 'words', 1, 'done'],
    ['Cancel my gym subscription', "I can't cancel subscriptions for you.", 'open', 2, 'unfinished'],
  ])('tells a text from what it says: %s', async (task, answer, worth, turns, outcome) => {
    api().provider.chat.when(isWeighed, worth);
    api().provider.chat.always(done(answer));
    expect((await runTyped(task)).outcome).toBe(outcome);
    expect(turnCalls(api().provider)).toHaveLength(turns);
  });

  it('is asked never after a question that is only answered, and after a change only where the answer speaks of a gap', async () => {
    withTools(testTool('lamp.set', ACTS));
    api().provider.chat.when(isWeighed, 'open');
    const dim = step('lamp.set');
    script(done("I can't tell."), done('Yes, until five.'));
    expect((await runTyped('Where do I set the brightness?')).outcome).toBe('done');
    expect((await runTyped('do I have time at four it takes an hour there and back')).outcome).toBe('done');
    script(dim, done('Dimmed. I left out the one by your bed.'), dim, done("I couldn't print it."));
    expect((await runTyped('Set the brightness to 50%', { approval: 'all' })).outcome).toBe('done');
    expect(weighed()).toEqual([]);
    expect((await runTyped('Print it in the light', { approval: 'all' })).outcome).toBe('unfinished');
  });

  it('is not asked where proved work left something out, as it was told to', async () => {
    const { documents, temp } = api().host.app.paths;
    const name = 'receipts.zip';
    const saved = async ({ to }: UnknownRecord) => {
      return { ok: true, text: 'packed', file: { name, path: path.join(String(to), name), bytes: 9 } };
    };
    withTools(testTool('zip.pack', { ...ACTS, run: saved }));
    const goal = { outcome: 'packed', criteria: ['the receipts are saved as a file'] };
    api().provider.chat.always(done('They are in one file. I left out the private ones.'));
    const pack = async (to: string) => {
      script(step('zip.pack', { to }, { goal }));
      return (await runTyped('Pack the receipts without the private ones', { approval: 'all' })).outcome;
    };
    api().provider.chat.when(isWeighed, 'done');
    expect(await pack(documents)).toBe('done');
    expect(weighed()).toEqual([]);
    // Nobody finds it there.
    await pack(temp);
    expect(told()).toContain('[ ] the receipts are saved as a file');
  });

  it.each([
    ['done', 'done'],
    ['claimed', 'unfinished'],
  ])('decides where the goal leaves out what only reads like an order: %s', async (worth, outcome) => {
    withTools(testTool('slip.print', ACTS));
    api().provider.chat.when(isWeighed, worth);
    const goal = { outcome: 'There is a slip', criteria: [] };
    script(step('slip.print', {}, { goal }), done('The slip is ready.'));
    expect((await runTyped('Make a slip to cut off and send back', { approval: 'all' })).outcome).toBe(
      outcome,
    );
    expect(told()).not.toContain('it was actually sent');
  });

  it('counts what was done before the person said it again', async () => {
    withTools(testTool('lamp.set', { ...ACTS, run: async () => ({ ok: true, text: 'the lamp is dim' }) }));
    api().provider.chat.when(isWeighed, 'done');
    script(step('lamp.set'), done('Dimmed.'), done('It is dim already.'));
    const { id } = await runTyped('Dim the lamp', { approval: 'all' });
    expect((await runTyped('dim the lamp', { follows: finishedRunContext(id) })).outcome).toBe('done');
    expect(weighed()).toHaveLength(1);
    expect(weighed()[0]).toContain(
      'lamp.set {} -> the lamp is dim\n\nWhat the last steps showed:\nThere were none.',
    );
  });

  it('is asked in Ask mode where the answer tells that nothing was done', async () => {
    api().provider.chat.when(isWeighed, 'open');
    api().provider.chat.always(done("I haven't made the file, because I can only read here."));
    setSettings({ agentMode: 'ask' });
    expect((await runTyped('Make an Excel file of the members')).outcome).toBe('unfinished');
  });

  it('is asked after a question too, where something was tried and failed', async () => {
    withTools(testTool('lamp.set', { ...ACTS, run: async () => ({ ok: false, text: 'FAILED: no lamp' }) }));
    api().provider.chat.when(isWeighed, 'claimed');
    script(step('lamp.set'));
    api().provider.chat.always(done('It was bright, and is dim now.'));
    const { outcome } = await runTyped('Is it bright? If so, dim it', { approval: 'all' });
    expect([outcome, weighed().length]).toEqual(['partly', 2]);
  });
});

describe('a last step that failed', () => {
  const goal = { outcome: 'saved, and a reminder set', criteria: ['the letter is saved as a file'] };
  const claim = "Saved, and I'll remind you at eight.";
  const isWeighed = ({ user }: ChatCall) => user.includes('The answer:');

  beforeEach(() => {
    const file = path.join(api().host.app.paths.documents, 'letter.txt');
    let isSure = false;
    const remind = async () => {
      const answer = isSure ? { ok: true, text: 'set' } : { ok: false, text: 'FAILED: nothing was set yet' };
      isSure = true;
      return answer;
    };
    const save = async () => ({
      ok: true,
      text: 'saved',
      file: { name: 'letter.txt', path: putFile(file, 'Dear Sam,'), bytes: 9 },
    });
    withTools(
      testTool('letter.save', { ...ACTS, run: save }),
      testTool('bell.set', { ...ACTS, run: remind }),
    );
    script(step('letter.save', {}, { goal }), step('bell.set'));
  });

  it('is made up for, once the model is told that its answer does not speak of it', async () => {
    api().provider.chat.when(isWeighed, 'claimed');
    script(done(claim), step('bell.set'), done(claim));
    const { outcome } = await runTyped('Save the letter and remind me at eight', { approval: 'all' });
    expect([outcome, told().match(/YOUR LAST STEP FAILED.*in place of bell\.set/g)?.length]).toEqual([
      'done',
      1,
    ]);
  });

  it.each([
    ['claimed', 'partly', 1],
    ['?', 'partly', 0],
    ['done', 'done', 1],
    ['part', 'partly', 0],
  ])('leaves an answer that is weighed as "%s" %s, sent back %i times', async (worth, ending, times) => {
    api().provider.chat.when(isWeighed, worth);
    script(done(claim), done(claim));
    const { outcome } = await runTyped('Save the letter and remind me at eight', { approval: 'all' });
    expect([outcome, told().split('YOUR LAST STEP FAILED').length - 1]).toEqual([ending, times]);
  });
});

describe('a condition that the request does not hold', () => {
  const wrote = step(
    'note.write',
    { text: 'x' },
    { goal: { outcome: 'ready', criteria: ['the photo is sent to Sara'] } },
  );
  const ready = 'The photo is ready. You are sending it yourself.';

  it.each([
    ['the model says so once it is asked', ready, 'done', 'Done', 1],
    [
      'the answer admits that it is left',
      'The photo is ready. I have not sent it, as you will.',
      'done',
      'Done',
      0,
    ],
    ['it was asked after all', ready, 'open', "Couldn't finish", 1],
  ])('ends the matter where %s', async (_case, answer, worth, label, sentBack) => {
    withTools(testTool('note.write', ACTS));
    api().provider.chat.when(({ user }) => user.includes('The answer:'), worth);
    script(wrote, done(answer), done(answer, { notAsked: true }));
    const { result, outcomeLabel } = await runTyped('make the photo ready');
    expect([result.startsWith('The photo is ready.'), outcomeLabel]).toEqual([true, label]);
    expect(result.includes("couldn't confirm")).toBe(worth === 'open');
    expect(told().split('"notAsked":true')).toHaveLength(sentBack + 1);
  });
});

it('holds a reply to a mail that was not read, until it is', async () => {
  const actions: unknown[] = [];
  withTools(
    testTool('gmail.messages', {
      ...ACTS,
      sends: sendsMail,
      run: async ({ action }) => ({ ok: true, text: String(actions.push(action)) }),
    }),
  );
  const reply = step('gmail.messages', { action: 'reply', id: '1', body: 'Yes' });
  script(reply, step('gmail.messages', { action: 'read', id: '1' }), reply, done());
  await runTyped('tidy the shelf', { approval: 'all' });
  expect(actions).toEqual(['read', 'reply']);
});

it("gives the model one chance to restore a document's lost text, and then restores it itself", async () => {
  const original = Array.from({ length: 30 }, (_, at) => `word${at}`).join(' ');
  let content = original;
  const writes: unknown[] = [];
  onTestFinished(
    googleDocsService.fill(async ({ method, body }) => {
      if (method === 'POST') writes.push(body);
      return {
        ok: true,
        body: { body: { content: [{ paragraph: { elements: [{ textRun: { content } }] } }] } },
      };
    }),
  );
  const url = `https://docs.google.com/document/d/${'a'.repeat(44)}/edit`;
  withTools(
    testTool('page.navigate', { run: async () => ({ ok: true, text: `url: ${url}` }) }),
    testTool('page.type', {
      ...ACTS,
      sends: 'types',
      run: async () => ({ ok: true, text: (content = 'gone') }),
    }),
  );
  script(step('page.navigate', { url }), step('page.type', { ref: 1, text: 'gone' }), done(), done());
  const { result } = await runTyped('tidy the shelf', { approval: 'all' });
  expect(told()).toContain('CONTENT LOST [CONTENT_LOST]');
  expect(JSON.stringify(writes)).toContain(original);
  expect(result).toMatch(
    /^All set\.\n\nThe document's original text was lost while I worked on it, so I put it back/,
  );
});

it('waits for a browser that is reconnecting when a step first needs it', async () => {
  withTools(testTool('page.read'));
  let connected = false;
  const waitForBrowser = async () => (connected = turnCalls(api().provider).length > 0);
  onTestFinished(
    browserLink.fill({
      isBrowserConnected: () => connected,
      browserReconnectExpected: () => !connected,
      waitForBrowser,
      connectedExtension: () => null,
    }),
  );
  script(step('page.read'), done());
  await runTyped('tidy the shelf');
  expect(told()).toMatch(/Chrome is away for the moment[^]*Chrome's helper is connected now/);
});

it('warns a run that only clicks about, and ends it the second time without a card', async () => {
  let clicks = 0;
  withTools(
    testTool('cursor.click', { ...ACTS, run: async () => ({ ok: true, text: `click ${++clicks}` }) }),
  );
  api().provider.chat.always(() => step('cursor.click', { x: clicks * 50, y: 10 }));
  expect(await runTyped('tidy the shelf')).toMatchObject({
    outcome: 'limit',
    result: 'I kept going back to the same places without getting anywhere, so I stopped.',
  });
  expect(told().match(/Do not revisit a screen/g)).toHaveLength(1);
});
