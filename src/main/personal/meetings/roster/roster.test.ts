import { beforeEach, describe, expect, it, test } from 'vitest';
import { runBridge, withScriptedHelper } from '../../../../../test/support/browser/bridge.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { ownNameIn } from '../../../../shared/meetings/own-mark.ts';
import type { Person } from '../../../../shared/meetings/records.ts';
import { listPeople, savePerson } from '../store/people.ts';
import { resetRosterDiagnostics, rosterDiagnostics, rosterFailureReason } from './diagnostics.ts';
import { buildRoster } from './names.ts';
import { acceptName, rejectName, validateRoster } from './not-names.ts';
import { readRoster } from './read-roster.ts';
import { newPerson, rememberRoster } from './remember.ts';
import { namesFromUiTree, participantCount } from './ui-tree-names.ts';

describe('names', () => {
  test.each([
    ['Ana Ruiz (Host)', 'Ana Ruiz'],
    ['Ana Ruiz (Host) (You)', 'Ana Ruiz (Host)'],
    ['Ana Ruiz (She/Her) (Host, me)', 'Ana Ruiz'],
    ['Omar H.', 'Omar H.'],
    ['Ana Ruiz Ana Ruiz', 'Ana Ruiz'],
    ['Ana, ana', 'Ana'],
    ['Bo Bo', 'Bo Bo'],
    ['Will Smith', 'Will Smith'],
    ['عمر شريف', 'عمر شريف'],
    ['Zoom', 'Zoom'],
  ])('takes "%s" as %s', (text, name) => expect(acceptName(text)).toBe(name));

  test.each([
    ['Your meeting is safe', 'a UI control'],
    ['closed_caption_off', 'a UI control'],
    ['12', 'a number or a count'],
    ['3 others', 'a number or a count'],
    ['10:45 am', 'a number or a count'],
    ['45%', 'a number or a count'],
    ['—', 'no letters'],
    ['Q3 Planning.pdf', 'a file or shortcut'],
    ['Zoom - Shortcut', 'a file or shortcut'],
    ['Recycle Bin', 'a Windows shell item'],
    ['Lena has left', 'a sentence'],
    ['Will you join', 'a sentence'],
    ['n'.repeat(61), 'too long'],
    [' (You)', 'empty'],
  ])('refuses "%s"', (text, reason) => expect(rejectName(text)).toBe(reason));

  it('keeps to what one platform says, and to one of each name', () => {
    expect(acceptName('Zoom', 'zoom')).toBe('');
    expect(validateRoster(['Ana Ruiz', 'ana  ruiz', 'Mute'], 'zoom')).toEqual({
      names: ['Ana Ruiz'],
      rejected: new Map([['a UI control', 1]]),
    });
  });

  it('finds people, the speaker and the count in a window', () => {
    const text = (name: string, role = 'Text') => ({ role, name });
    const elements = [
      text('Participants (4)'),
      text('Dana Lee, is speaking', 'Pane'),
      text('dana'),
      text('أحمد'),
      text('Ben Okri', 'Button'),
      text('Ben Okri', 'ListItem'),
    ];
    expect(namesFromUiTree({ title: 'Weekly', elements })).toEqual({
      names: ['Dana Lee', 'أحمد', 'Ben Okri'],
      ownName: null,
      activeSpeaker: 'Dana Lee',
      title: 'Weekly',
      count: 4,
    });
    expect(['1000 people', '12 others in this call', 'people: 7', '0 people'].map(participantCount)).toEqual([
      null,
      13,
      7,
      null,
    ]);
  });

  test.each([
    ['Sam Cole (Host, me)', 'Sam Cole'],
    ['Sam Cole (You)', 'Sam Cole'],
    ['Sam Cole (Gastgeber, ich)', 'Sam Cole'],
    ['سام كول (أنت)', 'سام كول'],
    ['Sam Cole (Host) (You)', 'Sam Cole'],
    ['Ana Ruiz (Host)', null],
    ['Me', null],
  ])('of "%s", %s is the user', (text, name) => {
    expect(ownNameIn(text)).toBe(name);
  });
});

describe('the roster', () => {
  const self = { selfName: 'Sam Cole', selfRole: null, platform: 'zoom' } as const;
  const known = (name: string, fields: Partial<Person> = {}) => ({
    ...newPerson([name], 'Design', 'm0'),
    ...fields,
  });

  it('puts the user first, and tells the known from the guessed and the new', () => {
    const people = [known('Dana Smith'), known('Ben Okri', { confirmedByUser: false })];
    const roster = buildRoster(['Cole Sam', 'Dana Smith', 'Ben Okri', 'Zoe', 'ZOE'], self, people);
    expect(roster.map(({ name, source, confidence, note }) => [name, source, confidence, note])).toEqual([
      ['Sam Cole', 'mic', 1, ''],
      ['Dana Smith', 'memory', 1, 'Design'],
      ['Ben Okri', 'guess', 1, 'Design, from an earlier call'],
      ['Zoe', 'new', 0, 'Name from the call, role unknown'],
    ]);
    expect(roster.at(-1)?.aliases).toEqual(['Zoe', 'ZOE']);
  });

  it('never takes two people for one guess', () => {
    const people = [known('Dana Smith')];
    const names = (...read: string[]) =>
      buildRoster(read, self, people)
        .slice(1)
        .map(({ name }) => name);
    expect(names('Dana Lee', 'Dana Smith')).toEqual(['Dana Lee', 'Dana Smith']);
    expect(names('Dana Lee', 'Dana Kim')).toEqual(['Dana Smith', 'Dana Kim']);
    expect(names('Dana', 'Dana Smith')).toEqual(['Dana Smith']);
  });
});

describe('reading the call', () => {
  useFakeHost({ os: 'win32' });
  const peer = useHelperPeer();
  beforeEach(resetRosterDiagnostics);

  it('asks the page of a Google Meet call, and no window', async () => {
    consoleLines();
    const helper = await withScriptedHelper();
    const result = {
      names: ['Ana Ruiz', 'Mute', 5],
      active: 'Ana Ruiz',
      activeVia: 'caption',
      title: ' Plan ',
      count: 2,
    };
    helper.on('meet.roster', () => result);
    expect(await readRoster('google_meet', 7)).toEqual({
      names: ['Ana Ruiz'],
      ownName: null,
      activeSpeaker: 'Ana Ruiz',
      speakerSource: 'caption',
      title: 'Plan',
      via: 'page',
      count: 2,
    });
    expect(peer().sent('uitree')).toEqual([]);
    expect(rosterFailureReason()).toBeNull();
  });

  it("reads only the meeting's own window, and says once why it read none", async () => {
    const lines = consoleLines();
    for (const handle of [null, 0, NaN])
      expect(await readRoster('zoom', handle)).toMatchObject({ via: 'none' });
    expect(peer().sent('uitree')).toEqual([]);
    expect(lines).toHaveLength(1);
    expect(rosterFailureReason()).toContain('could not find the meeting window');

    peer().next('uitree', {
      title: 'Zoom Meeting',
      elements: [{ ref: 1, role: 'ListItem', name: 'Ana Ruiz' }],
    });
    expect(await readRoster('zoom', 31)).toMatchObject({ names: ['Ana Ruiz'], via: 'uia' });
    expect(peer().sent('uitree')).toEqual(['31']);
    expect(rosterDiagnostics()).toMatchObject({ attempts: 4, withNames: 1, unscoped: 3, lastVia: 'uia' });
  });

  it('believes a page on which nobody else is', async () => {
    const helper = await withScriptedHelper();
    helper.on('meet.roster', () => ({ names: [], title: 'Plan', count: 1 }));
    peer().next('uitree', { title: 'Meet', elements: [{ ref: 1, role: 'Text', name: 'Weekly plan' }] });
    expect(await readRoster('google_meet', 31)).toMatchObject({ names: [], via: 'page', count: 1 });
    expect(peer().sent('uitree')).toEqual([]);
  });

  it('falls back to the window when the helper is too old to be asked', async () => {
    const lines = consoleLines();
    await withScriptedHelper();
    peer().next('uitree', { title: 'Meet', elements: [{ ref: 1, role: 'Text', name: 'Ana Ruiz' }] });
    expect(await readRoster('google_meet', 31)).toMatchObject({ names: ['Ana Ruiz'], via: 'uia' });
    expect(lines.join('\n')).toContain('older than the program');
  });

  it('tells why when nothing can be asked', async () => {
    consoleLines();
    await runBridge();
    expect(rosterFailureReason()).toBe('The call was never asked who was in it.');
    peer().next('uitree', { error: 'gone' });
    await readRoster('google_meet', 31);
    expect(rosterFailureReason()).toContain('(gone)');
  });
});

describe('a confirmed roster', () => {
  useFakeHost();

  it('stores everybody but the user, under the name that was confirmed', () => {
    const dana = newPerson(['Dana'], 'Design', 'm0');
    savePerson(dana);
    const names = ['You', 'Dana Lee', 'Zoe'];
    const roster = buildRoster(
      names.slice(1),
      { selfName: '', selfRole: null, platform: 'zoom' },
      listPeople(),
    );
    roster[1] = { ...roster[1]!, name: 'Dana Lee' };
    const remembered = rememberRoster(roster, 'm1');
    expect(remembered.map(({ name, source }) => [name, source])).toEqual([
      ['You', 'mic'],
      ['Dana Lee', 'memory'],
      ['Zoe', 'memory'],
    ]);
    expect(listPeople()).toMatchObject([
      { id: dana.id, names: ['Dana Lee', 'Dana'], role: 'Design', lastSeenMeetingId: 'm1' },
      { names: ['Zoe'], confirmedByUser: true },
    ]);
  });
});
