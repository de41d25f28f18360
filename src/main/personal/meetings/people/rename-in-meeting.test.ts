import { beforeEach, expect, it, onTestFinished } from 'vitest';
import { inEnglish } from '../../../../../test/support/in-english.ts';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { lineAt, participant, wrapOf } from '../../../../../test/support/meetings/wraps.ts';
import type { PageBridge } from '../../../../shared/bridge/contract.ts';
import { setIncognito } from '../../../core/store/incognito.ts';
import { registerMeetings } from '../register.ts';
import { newPerson } from '../roster/remember.ts';
import { forgetMeetState } from '../session/state.ts';
import { saveWrap } from '../store/meetings.ts';
import { listPeople, savePerson } from '../store/people.ts';

const host = useFakeHost();
let meet: PageBridge['meet'];

beforeEach(() => {
  forgetMeetState();
  setIncognito(false);
  onTestFinished(registerMeetings());
  ({ meet } = host().openPage());
  saveWrap(
    wrapOf({
      participants: [participant('You', { source: 'mic', personId: 'self' }), participant('Danna')],
      segments: [
        lineAt(0, 1000, 'hello', { speaker: 'Danna' }),
        lineAt(1000, 1500, 'hi', { speaker: 'You' }),
      ],
    }),
  );
});

it('keeps the new name of a speaker, and remembers the old one', async () => {
  savePerson(newPerson(['Dana Lee'], null, null));
  expect((await meet.speakers('mtg_1')).map(({ name }) => name)).toEqual(['Danna', 'You']);
  const { message, wrap } = await meet.renameSpeaker('name:Danna', 'dana lee', 'mtg_1');
  expect(inEnglish(message)).toBe('Renamed 1 part of the transcript.');
  // As a restart finds it.
  forgetMeetState();
  expect(await meet.open('mtg_1')).toEqual(wrap);
  expect(wrap?.segments[0]).toMatchObject({ speaker: 'dana lee', personId: listPeople()[0]?.id });
  expect(listPeople()[0]?.names).toEqual(['Dana Lee', 'Danna']);

  expect(inEnglish((await meet.renameSpeaker('name:You', 'dana lee')).message)).toBe(
    'Merged into dana lee — 1 part of the transcript now say so.',
  );
  expect(await meet.speakers()).toHaveLength(1);
});

it('says why nothing was renamed', async () => {
  expect(inEnglish((await meet.renameSpeaker('name:Danna', 'Eve')).message)).toBe(
    'There is no meeting open.',
  );
  expect(inEnglish((await meet.renameSpeaker('name:Danna', 'Eve', 'gone')).message)).toBe(
    'That meeting is no longer saved.',
  );
  expect(inEnglish((await meet.renameSpeaker('name:Danna', 'Danna', 'mtg_1')).message)).toBe(
    'That was already their name.',
  );
  setIncognito(true);
  expect(await meet.renameSpeaker('name:Danna', 'Eve', 'mtg_1')).toMatchObject({ ok: false });
  expect((await meet.open('mtg_1'))?.segments[0]?.speaker).toBe('Danna');
});
