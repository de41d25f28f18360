// The opening turn and the blocks that go into it.
import { describe, expect, it, onTestFinished } from 'vitest';
import { servicesWith } from '../../../../../test/support/agent/services.ts';
import { testTool, withTools } from '../../../../../test/support/agent/tools.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { shippedPrompts } from '../../../../../test/support/prompts.ts';
import { answeredTask } from '../../../../shared/agent/answered-task.ts';
import { DAY_MS, MINUTE_MS } from '../../../../shared/basics/time.ts';
import { escapeRegExp } from '../../../../shared/text/strings.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { ONLY_READS, unverified } from '../../reasoning/goal/coverage.ts';
import { parseAction } from '../../reasoning/reply/parse-action.ts';
import { triageSlots } from '../../reasoning/triage/slots.ts';
import { appIndex } from '../../tools/surfaces/desktop-links.ts';
import { promptSources, servicesLink } from '../links.ts';
import { capabilityBlock } from './capability/capability-block.ts';
import { connectedBlock, connectedExamples } from './capability/connected.ts';
import { ownAppsBlock } from './capability/own-apps.ts';
import { personIn, reachFor } from './capability/reach.ts';
import { connectedPlannerLine, connectedToolNames, servicesTaskTouches } from './capability/services.ts';
import { openingTurn } from './opening-turn.ts';
import { recentRunsBlock } from './recent-runs.ts';

useFakeHost();

const NOW = new Date(2026, 11, 21, 18, 49);

function connect(...services: string[]): void {
  onTestFinished(servicesLink.fill(servicesWith(...services)));
}

function install(...names: string[]): void {
  const apps = names.map((name) => ({ name }));
  onTestFinished(appIndex.fill({ cachedApps: () => apps, refreshApps: async () => apps }));
}

const coverEveryJob = () => install('Acrobat', 'LibreOffice', 'GIMP', 'Shotcut', '7-Zip', 'Slack');

describe('the opening turn', () => {
  it('is the clock, the machine and the task when nothing else is known', () => {
    const input = { task: 'open the calculator', now: NOW, browserConnected: true };
    expect(openingTurn(input).split('\n')).toEqual([
      expect.stringMatching(
        /^The user's clock says Monday,? 21 December 2026 at 18:49.*\. Convert times to it\.$/,
      ),
      expect.stringMatching(
        /^This computer runs Linux(?: \(.+\))?; shell\.run uses bash\. .*Desktop.* lie in (?:\/|\w:)/,
      ),
      '',
      'Task: open the calculator',
    ]);
  });

  it('puts every block in its place', () => {
    const text = openingTurn({
      task: 'the task',
      now: NOW,
      focus: 'notepad — a.txt',
      surfaces: 'SURFACES',
      unattended: true,
      askOnly: true,
      importFrom: ['One', 'Two'],
      screen: 'POINTED AT',
      apps: Array.from({ length: 150 }, (_, at) => `App${at}`),
      follows: {
        task: 'earlier',
        result: '',
        earlier: Array.from({ length: 9 }, (_, at) => ({ said: `said ${at}`, answer: '' })),
      },
      ruleBlocks: ['RULE 1', 'RULE 2'],
      toolLines: ['TOOL'],
      picksPlans: true,
      manner: 'warm',
      length: 'short',
      spokenLanguage: 'AR ',
      memory: '\n\nMEMORY',
      recent: '\n\nRECENT',
    });
    const inOrder = [
      'They are currently in: notepad — a.txt\n',
      '\n\nSURFACES\nThis is an unattended',
      'fail cleanly.\nASK MODE',
      '{"from": ["One","Two"]}',
      '\n\nPOINTED AT\n\nInstalled on this computer (150 apps, 140 shown',
      'App139\n\nThis is a FOLLOW-UP',
      'conversation:\n- They said: said 3\n  You answered: (nothing)',
      'You have not answered yet.\n\nRULE 1\n\nRULE 2\n\nMORE TOOLS, for what this request is about:\nTOOL\n\nThe user leaves the choice of a plan to you',
      '\n\nWrite back like',
      'reassurance. Keep the final answer',
      'The user spoke to you in Arabic.',
      '\n\nTask: the task\n\nMEMORY\n\nRECENT',
    ];
    expect(text).toMatch(new RegExp(`${inOrder.map(escapeRegExp).join('[^]*')}$`));
  });

  it('tells a letter whole that is now to be worded anew, also when something was asked in between', () => {
    const letter = `Dear Mr Lind, ${'the heating is cold. '.repeat(70)}Yours, Nora`;
    const follows = { task: 'write to my landlord', result: letter };
    const between = {
      task: 'who is he?',
      result: 'Mr Lind',
      earlier: [{ said: follows.task, answer: letter }],
    };
    for (const each of [follows, between])
      expect(openingTurn({ task: 'make it friendlier', now: NOW, follows: each })).toContain(letter);
  });

  it('does not call a task finished that it only asked about', () => {
    const follows = { task: 'book a table', result: 'For how many?', asked: true, options: ['Two', 'Four'] };
    const text = openingTurn({ task: 'The second', now: NOW, follows });
    expect(text).toContain('offered, in their order:\nTwo\nFour\n');
    expect(text).toMatch(/still to be done[^]*asked: book a table\nYou asked: For how many\?/);
    expect(text).not.toContain('do not redo');
  });

  it('tells of a question once, and of nobody as unreachable whom the run before has found', () => {
    const follows = { task: 'send that to Sara', result: 'Which Sara?', asked: true };
    const task = answeredTask(follows.task, follows.result, 'My sister');
    const text = (leftBehind: string) => openingTurn({ task, now: NOW, follows: { ...follows, leftBehind } });
    expect(text('').match(/Which Sara/g)).toHaveLength(1);
    const next = { task, result: 'Sent.', earlier: [{ said: follows.task, answer: follows.result }] };
    expect(openingTurn({ task: 'And Karim?', now: NOW, follows: next }).match(/Which Sara/g)).toHaveLength(1);
    expect(text('')).toContain('Nothing saved says where Sara');
    expect(text('- Sara Mansour <sara@family.test>')).not.toContain('Nothing saved');
  });

  it("lists the last day's runs, newest first", () => {
    const past = (id: string, age: number) => ({
      id,
      task: id,
      ok: false,
      result: '',
      startedAt: new Date(+NOW - age).toISOString(),
    });
    const runs = [
      past('day', DAY_MS),
      past('older', DAY_MS + 1),
      past('hour', 89 * MINUTE_MS),
      { ...past('broken', 0), startedAt: '?' },
    ];
    runs.push({ ...past('recent', 90_000), ok: true, result: 'It\nworked' });
    runs.push({
      ...past('print', 5 * MINUTE_MS),
      ok: true,
      result: "I can't see a clear cause.",
    });
    expect(recentRunsBlock(runs, +NOW).split('\n').slice(3)).toEqual([
      '- 2 minutes ago — "recent" (done)',
      '  → It worked',
      '- 5 minutes ago — "print" (done)',
      "  → I can't see a clear cause.",
      '- 1 hour ago — "hour" (failed)',
      '- 24 hours ago — "day" (failed)',
    ]);

    const letter = `Dear neighbour, ${'it is loud at night. '.repeat(30)}Yours, Noura`;
    const written = { ...past('letter', 3 * MINUTE_MS), ok: true, result: letter };
    expect(recentRunsBlock([...runs, written], +NOW)).toContain('Yours, Noura');
    const longer = { ...past('book', 60_000), ok: true, result: letter.repeat(9) };
    expect(recentRunsBlock([longer, written], +NOW)).toMatch(
      /"letter" \(done\)\n {2}→ Dear neighbour, .{1,100}…$/,
    );
  });
});

describe('the capability block', () => {
  it.each([
    ['has anyone messaged me?', ['gmail', 'slack']],
    ['any new messages on Instagram?', []],
    ['any new messages, maybe on Instagram', ['gmail', 'slack']],
    ['put the meeting notes in a doc', ['calendar', 'docs']],
    ['add the rent to budget.xlsx in my Documents', []],
    ['did my landlord write this week?', ['gmail', 'slack']],
    ['what do I have on Friday', ['calendar']],
    ['شوف البريد', ['gmail']],
    ['هو أنا عندي إيه بكرة؟', ['calendar']],
  ])('"%s" touches %j', (task, services) => {
    expect(servicesTaskTouches(task)).toEqual(services);
  });

  it('leads with the calendar and GitHub, and with the example nearest the task', () => {
    connect('gmail', 'slack', 'calendar', 'github');
    expect(connectedBlock().match(/(?<=^- ).*(?= is connected)/gm)).toEqual([
      'Google Calendar',
      'GitHub',
      'Gmail',
      'Slack',
    ]);
    expect(connectedExamples('has anyone messaged me?')[0]).toMatch(/^- "has anyone messaged me/);
    expect(connectedToolNames().at(-1)).toBe('github.code');
    expect(connectedPlannerLine()).toContain('Slack (slack.messages); GitHub (github.repos');
  });

  it('says which program is missing only to a request for it, and only when the programs are known', () => {
    const asked = 'Open Excel and add up the budget';
    expect(capabilityBlock({ task: asked })).toBe('');
    install('Notepad', 'Word 2016');
    expect(capabilityBlock({ task: asked })).toMatch(/^There is no spreadsheet program .*: sheet\.create/);
    expect(capabilityBlock({ task: 'Open it in Word' })).toBe('');
  });

  it('describes the tools of a connected account only to a request that may need them', () => {
    connect('gmail', 'slack', 'calendar');
    withTools(
      testTool('gmail.messages', { integration: true, looks: () => true }),
      testTool('slack.messages', { integration: true, looks: () => true }),
      testTool('calendar.list', { integration: true, verifier: ONLY_READS }),
      testTool('calendar.update', { integration: true, verifier: unverified('nothing tells') }),
    );
    const described = (task: string, found?: string) =>
      connectedBlock(task, found).match(/^[a-z]+\.[a-z]+(?= \{)/gm) ?? [];
    expect(described('now send that to Sara')).toEqual(['gmail.messages', 'slack.messages']);
    const found = 'gmail.messages {"action":"read","id":"m1"} -> From: Sara';
    expect(described('Good, write them that I take it', found)).toEqual(['gmail.messages']);
    expect(described('Put the offers from my mail in a table. I will answer them myself')).toEqual([
      'gmail.messages',
    ]);
    expect(described('any new emails?')).toEqual(['gmail.messages']);
    expect(described('when is my next meeting?')).toEqual(['calendar.list']);
    const onCalendar = connectedBlock('when is my next meeting?');
    expect(onCalendar).toMatch(
      /\n- Google Calendar is connected: .*\n- Connected too: Gmail \(gmail\.messages\); Slack \(/,
    );
    expect(onCalendar).not.toContain('for Slack');
    expect(described('move the meeting to Friday')).toEqual(['calendar.list', 'calendar.update']);
    expect(described('which bill is the highest?')).toEqual([]);
  });

  it("leaves connected services to their tools, and finds any other in the person's own app", () => {
    connect('slack', 'trello');
    coverEveryJob();
    const routes = ownAppsBlock('copy it from Slack to Trello').match(/^- .*/gm);
    expect(routes).toEqual([
      expect.stringMatching(/^- Trello: nothing to connect.* trello.com in their Chrome/),
    ]);
  });

  it.each([
    ['message Marlo about the report', [], 'Marlo'],
    ['text Monday the plan', [], null],
    ['send Marlo the report', [], null],
    ['send marlo the report', ['Marlo'], 'Marlo'],
    ['what did Marlo say', ['Marlo'], null],
    ['Just tell me, I want to talk to Marlo before we book', ['Marlo'], null],
  ])('in "%s", knowing %j, finds %s', (task, known, person) => {
    expect(personIn(task, known)).toBe(person);
  });

  it('ranks the ways to reach someone by how much speaks for each', () => {
    const facts = [
      '- Marlo is marlo@shop.test',
      '- Marlo likes Slack',
      'Marlo: Slack, or +20 100 123 4567',
      'Marlowe is on Teams',
    ];
    const ways = reachFor('Marlo', facts, { gmail: true });
    expect(ways.map(({ channel }) => channel)).toEqual(['slack', 'whatsapp', 'email']);
    expect(ways[2]?.route).toBe('Gmail, connected: gmail.messages send to marlo@shop.test');
  });

  it('is only about Dorvane when the request is, even if its state cannot be read', () => {
    connect('gmail');
    onTestFinished(triageSlots.dorvaneIntent.fill(() => ({ kind: 'settings', why: 'a setting' })));
    onTestFinished(promptSources.dorvaneState.fill(() => JSON.parse('{')));
    expect(capabilityBlock({ task: 'turn your voice off' })).toBe(serverPrompt('agent-dorvane', 1));
  });
});

it('gives the model examples that its own reader accepts', () => {
  for (const key of ['agent-rules@5', 'agent-rules-linux@5']) {
    const examples =
      shippedPrompts()
        .get(key)
        ?.match(/^\{.*\}$/gm) ?? [];
    expect(examples.map((example) => parseAction(example).error)).toEqual([null, null, null]);
  }
});
