// Spoken commands on the real dictation road, with the helper's peer as the desktop.
import { beforeEach, expect, it, vi } from 'vitest';
import { useDictation } from '../../../../../test/support/dictation/use-dictation.ts';
import { getSettings, setSettings } from '../../../core/store/settings.ts';
import { startCommandDictation } from '../../../dictation/session/start-stop.ts';
import { listNotes } from '../../../personal/notes/store/notes.ts';
import { registerCommands } from '../register.ts';
import { addVoiceShortcut } from '../shortcuts/store.ts';

const road = useDictation();

beforeEach(() => {
  setSettings({ correctionMode: 'instant' });
  registerCommands();
});

const delivered = () => [...road().peer.typed(), ...road().pasted];

it('"running late send it" gives the words, and then Enter', async () => {
  await road().dictate('running late send it');
  await vi.waitFor(() =>
    expect(road().history()[0]?.action).toEqual({ kind: 'submit', label: 'Sent', ok: true }),
  );
  expect(delivered()).toEqual([expect.stringMatching(/^running late\.?\s?$/i)]);
  const input = road().peer.requests.filter(({ command }) => ['type', 'pasteinto', 'keys'].includes(command));
  expect(input.slice(1)).toMatchObject([{ command: 'keys', argument: '1|enter' }]);
});

it('runs a command in place of typing it, and reports one that fails', async () => {
  expect(await road().dictate('Scroll down.')).toMatchObject({
    intent: 'action',
    correctedText: '',
    wordCount: 0,
  });
  road().peer.always('keys', { ok: false });
  await road().dictate('Select all.');
  expect(road().notices()).toEqual(["That didn't work — the keys for that could not be pressed."]);
  expect(delivered()).toEqual([]);
});

it('saves what was dictated last as a note', async () => {
  await road().dictate('The plumber comes on the landing.');
  await road().dictate('Add that to the notes.');
  expect(listNotes().map(({ text }) => text)).toEqual(['The plumber comes on the landing.']);
  expect(delivered()).toHaveLength(1);
});

it('types a sentence that only sounded like something to open', async () => {
  road().peer.always('focusapp', { ok: false });
  road().peer.always('launch', { ok: false });
  await road().dictate('Start small with the garden.');
  await road().dictate('Open parenthesis see page 4 close parenthesis');
  expect(delivered()).toEqual([
    expect.stringContaining('Start small with the garden'),
    expect.stringContaining('(see page 4)'),
  ]);
});

it("runs the user's own phrase even with voice actions off", async () => {
  setSettings({ voiceActionsEnabled: false });
  addVoiceShortcut({
    phrases: ['quick note {text}'],
    steps: [
      { kind: 'launch', target: 'Notepad' },
      { kind: 'text', text: '- {text}' },
    ],
  });
  await road().dictate('Quick note, buy more milk');
  await road().dictate('Scroll down please');
  expect(delivered()).toEqual(['- buy more milk', expect.stringContaining('Scroll down')]);
  expect(road().peer.sent('keys')).toEqual([]);
});

it('types a word that may be a command when the model is late, and before what was dictated meanwhile', async () => {
  const { chat, speech } = road().api.provider;
  chat.always({ ending: 'stall' });
  speech.next('Stop.', 'The next sentence came meanwhile.');
  await road().begin();
  const first = road().finish();
  await vi.waitUntil(() => chat.calls.length > 0);
  await road().begin();
  await road().finish();
  await first;
  expect(delivered()).toEqual([
    expect.stringMatching(/^stop/i),
    expect.stringContaining('The next sentence came meanwhile'),
  ]);
});

it('asks the model about a short imperative, and types the words when its plan is refused', async () => {
  const plan = (combo: string) => ({
    json: { kind: 'shortcut', label: 'Split', steps: [{ kind: 'keys', combo }] },
  });
  road().api.provider.chat.next(plan('ctrl+backslash'), plan('shift+ctrl+w'));
  await road().dictate('Split the editor');
  await road().dictate('Close everything here');
  expect(road().peer.sent('keys')).toEqual([expect.stringContaining('ctrl+backslash')]);
  expect(delivered()).toEqual([expect.stringContaining('Close everything here')]);
});

/** Each holds words that could be taken for a command, a key, a mark, an order or a slip. */
const AS_SAID = `
I asked for Monday, sorry, Tuesday is full.
Running late, start without me. Thanks.
Can you send me the report by Friday? Thanks.
Please sign the form and send it.
Type your password and press enter.
Don't press enter yet.
Take a note of the meter before you move in.
My sister, who is a nurse, stops at ten twenty-minute talks.
To run the command, press enter.
We have maths in third period today.
There is no comma before that in this sentence.
Put the colon back in the title.
Please add a comma.
The problem, of course, is the price.
Did you ask Mr. Adel to come at 4 p.m. on Tuesday?
It's cold here, you know?
The function get user returns nothing.
I forgot to hit enter.
Then start a new paragraph.
Type literally anything and see what happens.
Polish this for me, please.
Once your manager has approved it, print it, scan it and send it.
Please don't write in all caps.
We should use camel case for the names.
When was your last period?
There were several polyps in the ascending colon.
You have to write and sign at the bottom.
Give me a full stock list.
I'll see you in the next video call.
Yeah. Call me when you are home tonight.
The food was so so, but it was a win win situation.
Um Ahmed is coming to dinner tonight.
Right, left, then right again at the bakery.
She doesn't like it when people come late.
Run the tests, run the tests again, and then merge.
I recommend that he see a specialist.
Neither of us was there, and we waited and waited.
Dinner was two thousand five hundred with tips.
My boss writes the minutes in bullet points.
Remind me what your address is again.
Add a note to the file that the client called.
Search results are empty since this morning.
Please rename the file before you send it.
Save it as a draft for now.
Can you call this client back today?
Tom, send it. I am late.
Come in, enter.
Right now, I'm in a meeting.
What it does depends on you, she said, okay.
إحنا هنعمل الـ meeting بكرة.
ال function دي مش بتعمل return
ابعتلي ال quote
I'll pass this on on Monday.
The second bullet point on your slide is wrong.
يضع هذا التقرير علامة استفهام كبيرة حول سلامة الجسر.
من شروط العقد دفع مقدم.
أيوه كلامك صح.
أحمد محمد محمد علي بيحب كأس أمم أفريقيا.
خلاص فهمت هو زعلان ليه.
عندي نقطة واحدة عايز أتكلم فيها.`;

it('types what was said, and does nothing else', async () => {
  road().configure({ language: { ...getSettings().language, languages: ['en', 'ar'] } });
  for (const sentence of AS_SAID.trim().split('\n')) {
    await road().dictate(sentence);
    expect(road().pasted.pop()?.trim()).toBe(sentence);
  }
  expect(road().peer.sent('keys')).toEqual([]);
});

async function commandOver(selection: string, instruction: string) {
  const { peer, api } = road();
  peer.always('copy', async () => {
    await api.host.clipboard.writeText(selection);
    return { ok: true };
  });
  return road().dictate(instruction, startCommandDictation);
}

it('rewrites the selected line by a spoken instruction, and keeps its line break', async () => {
  road().api.provider.chat.always('Dear Sam, thank you.');
  expect(await commandOver('thx sam\n', 'Make this more formal')).toMatchObject({
    tag: 'command-mode',
    correctedText: 'Dear Sam, thank you.\n',
  });
  expect(road().pasted).toEqual(['Dear Sam, thank you.\n']);
});

it('keeps the instruction when the rewrite fails', async () => {
  road().api.provider.chat.always({ status: 400 });
  await commandOver('thx sam', 'Make this more formal');
  expect(road().notices()).toEqual(['Could not rewrite that — the text was left alone.']);
  expect(road().history()).toMatchObject([{ tag: 'command-failed' }]);
  expect(await road().api.host.clipboard.readText()).toContain('Make this more formal');
  expect(road().pasted).toEqual([]);
});
