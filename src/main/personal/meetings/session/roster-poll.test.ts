// Who is in a Zoom call, as its window shows it: the window is played, the Windows helper's protocol is real.
import { beforeEach, expect, it, onTestFinished, vi } from 'vitest';
import { inEnglish } from '../../../../../test/support/in-english.ts';
import { consoleLines } from '../../../../../test/support/console-lines.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { useHelperPeer } from '../../../../../test/support/helper-peer/use-helper-peer.ts';
import { noCall } from '../calls/detect-call.ts';
import { createLiveMeeting, type LiveMeeting } from './live-meeting.ts';
import { pollRoster, selfSettings } from './roster-poll.ts';
import { forgetMeetState, meetState, meetView, updateState } from './state.ts';
import { confirmRoster, dismissWhosHere } from './who-is-here.ts';
import { buildRoster } from '../roster/names.ts';

useFakeHost({ os: 'win32' });
const peer = useHelperPeer();
let meeting: LiveMeeting;

beforeEach(() => {
  consoleLines();
  meeting = createLiveMeeting({
    title: 'Zoom meeting',
    call: { ...noCall(), platform: 'zoom', hwnd: 31 },
    startedBy: 'user',
    unscheduled: false,
    roster: buildRoster([], selfSettings('zoom'), []),
    languageOverride: null,
    calendarState: 'off',
    helper: 'n/a',
  });
  updateState({ live: meeting, phase: 'recording' });
  onTestFinished(forgetMeetState);
});

/** The last of them speaks. */
async function show(...names: string[]): Promise<string[]> {
  const elements = [`Participants (${names.length})`, ...names, `${names.at(-1)}, is speaking`];
  peer().next('uitree', {
    title: 'Zoom Meeting',
    elements: elements.map((name, ref) => ({ ref, role: 'ListItem', name })),
  });
  await pollRoster();
  return meeting.roster.map(({ name }) => name);
}

const speaker = () => meeting.openSpan?.name;

it('names the others in a call whose user has told no name', async () => {
  expect(await show('Sam Cole (Host, me)', 'Ana Ruiz')).toEqual(['You', 'Ana Ruiz']);
  expect(speaker()).toBe('Ana Ruiz');
  // The list was closed: only the pictures are left, and their names carry no mark.
  expect(await show('Ben Ito', 'Ana Ruiz', 'Sam Cole')).toEqual(['You', 'Ben Ito', 'Ana Ruiz']);
});

it('follows the speaker also where it cannot tell which name is the user', async () => {
  expect(await show('Sam Cole', 'Ana Ruiz')).toEqual(['You']);
  expect(speaker()).toBe('Ana Ruiz');
});

it('goes on when somebody leaves and another joins, and keeps whoever was there', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  await show('Sam Cole (me)', 'Ana Ruiz', 'Ben Ito');
  confirmRoster(meeting.roster);
  expect(await show('Sam Cole (me)', 'Ana Ruiz', 'Cleo Park')).toEqual([
    'You',
    'Ana Ruiz',
    'Ben Ito',
    'Cleo Park',
  ]);
  expect(speaker()).toBe('Cleo Park');
  expect(meetState().askingWhosHere).toBe(true);
});

it('keeps whoever spoke and left before the user confirmed anybody, and asks once who is there', async () => {
  await show('Sam Cole (me)', 'Ana Ruiz', 'Ben Ito');
  expect(meetState().askingWhosHere).toBe(true);
  dismissWhosHere();
  expect(await show('Sam Cole (me)', 'Cleo Park')).toEqual(['You', 'Cleo Park', 'Ben Ito']);
  expect(meetState().askingWhosHere).toBe(false);
});

it('says that the participants cannot be read only when that is so', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(Date.now() + 60_000);
  await show('Sam Cole (Host, me)');
  expect(meetState().error).toBeNull();
  peer().next('uitree', { title: 'Zoom Meeting', elements: [] });
  await pollRoster();
  expect(inEnglish(meetState().error)).toContain("couldn't read who's in this call");
  expect(meetView().rosterUnread).toBe(true);
  await show('Sam Cole (Host, me)', 'Ana Ruiz');
  expect(meetView().rosterUnread).toBe(false);
});

it('asks who is there without a word of a call where none is known', async () => {
  vi.useFakeTimers({ toFake: ['Date'] });
  vi.setSystemTime(Date.now() + 60_000);
  meeting.call = noCall();
  await pollRoster();
  expect(meetView()).toMatchObject({ askingWhosHere: true, error: null, rosterUnread: false });
});

it.each([
  ['Teams meeting', 'Weekly meeting | Microsoft Teams', 'Weekly meeting'],
  ['اجتماع Teams', 'Weekly meeting | Microsoft Teams', 'Weekly meeting'],
  ['Weekly meeting', 'Board | Microsoft Teams', 'Weekly meeting'],
  ['Zoom meeting', 'Zoom Meeting', 'Zoom meeting'],
])('calls "%s" in the window "%s" "%s"', async (before, shown, after) => {
  Object.assign(meeting, { title: before, call: { ...meeting.call, platform: 'teams' } });
  peer().next('uitree', { title: shown, elements: [] });
  await pollRoster();
  expect(meeting.title).toBe(after);
});
