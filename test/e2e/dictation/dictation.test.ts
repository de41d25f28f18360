// The whole road: real keys, the bar's recorder, the local API, and another program's field.
import { existsSync, readdirSync, readFileSync } from 'node:fs';
import path from 'node:path';
import type { SettingsPatch } from '../../../src/shared/settings/settings.ts';
import type { Editor } from '../../support/e2e/editor.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { decode, joined, RATE, silence, spoken, writeWav } from '../../support/e2e/sound.ts';
import { HOTKEY, Speaker } from '../../support/e2e/speaker.ts';
import { expect, test as base, type LaunchOptions } from '../../support/e2e/test.ts';
import { seedProviders } from '../../support/local-api/data-folder.ts';
import type { ScriptedReply } from '../../support/local-api/scripted-reply.ts';
import { startSphinxProvider } from '../../support/speech/sphinx.ts';

const SAID = 'we should buy three new computers for the office';
const WRITTEN = 'We should buy three new computers for the office.';
const STALL: ScriptedReply = { ending: 'stall' };

const speechOf = (...sentences: string[]) =>
  joined([silence(0.5), ...sentences.flatMap((sentence) => [spoken(sentence), silence(1)])]);
const microphoneOf = (speech: Float32Array) => writeWav(test.info().outputPath('microphone.wav'), speech);
const secondsOf = (speech: Float32Array) => Math.ceil(speech.length / RATE);

const test = base.extend<{
  /** Starts the program signed in, with an editor in front. Call it again after a quit. */
  sitDown: (
    settings?: SettingsPatch,
    options?: LaunchOptions,
  ) => Promise<{ speaker: Speaker; editor: Editor }>;
}>({
  async sitDown({ launch, desktop, openEditor }, use) {
    let editor: Editor | undefined;
    await use(async (settings, options) => {
      const app = await launch({
        signedIn: true,
        settings: { ...SETTLED_IN, transcription: 'cloud', ...settings },
        microphone: options?.microphone ?? microphoneOf(speechOf(SAID)),
        ...options,
      });
      const speaker = await Speaker.at(app, desktop);
      editor ??= await openEditor();
      await editor.focus();
      return { speaker, editor };
    });
  },
});

function filesUnder(folder: string): string[] {
  return readdirSync(folder, { recursive: true, withFileTypes: true })
    .filter((entry) => entry.isFile())
    .map((entry) => path.join(entry.parentPath, entry.name));
}

test('hold the key, speak, and a real recogniser puts the sentence into another program', async ({
  sitDown,
  desktop,
}) => {
  test.slow();
  const sphinx = await startSphinxProvider();
  const speech = speechOf(SAID);
  const { speaker, editor } = await sitDown(
    { hotkeyMode: 'hold', clipboardRestore: true },
    { seed: () => seedProviders(desktop.userData, sphinx, { language: false }) },
  );
  const sentence = 'We should buy three new computers for the office.';

  // A busy machine drops some of the microphone's sound, and the recogniser then hears other words.
  await expect(async () => {
    await editor.page.locator('textarea').clear();
    await desktop.copy('what was there before');
    await desktop.xdotool('keydown', HOTKEY);
    await speaker.speakFor(secondsOf(speech));
    // The held Space repeats, and without Ctrl it would be typed. So it goes first.
    await desktop.xdotool('keyup', 'space', 'keyup', 'ctrl');
    // The recogniser may need longer than the program waits for it, which then asks again.
    await expect.poll(() => editor.text(), { timeout: 60_000 }).not.toBe('');
    await speaker.finished();
    await expect.poll(() => desktop.clipboardText()).toBe('what was there before');
    // After a try that was heard wrongly, the program sets this one apart from it.
    expect((await editor.text()).trimStart()).toBe(sentence);
  }).toPass({ timeout: 400_000 });
  expect((await speaker.history())[0]).toMatchObject({ correctedText: sentence, wordCount: 9 });
  await sphinx.close();
});

test('a letter that is held to talk costs no text that was selected', async ({
  sitDown,
  provider,
  desktop,
}) => {
  provider.speech.always(WRITTEN);
  const { speaker, editor } = await sitDown({
    longPressKey: { enabled: true, key: 'c', holdMs: 600, eraseTypedLetters: true },
  });
  const order = 'Forty rolls for Omar. Thank him.';
  await desktop.xdotool('type', order);
  await expect.poll(() => editor.text()).toBe(order);
  await desktop.xdotool('key', 'ctrl+a', 'keydown', 'c', 'sleep', 0.8, 'keyup', 'c');
  await speaker.finished();
  await expect.poll(() => editor.text()).toBe(order);

  await desktop.xdotool('key', 'ctrl+a', 'keydown', 'c');
  await speaker.speakFor(4);
  await desktop.xdotool('keyup', 'c');
  await expect.poll(() => editor.text()).toBe(WRITTEN);

  // The letters were erased, and are not what "undo that" brings back.
  await speaker.finished();
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toBe(`${WRITTEN} ${WRITTEN}`);
  for (const [command, left] of [
    ['Undo that.', WRITTEN],
    ['Delete that.', ''],
  ] as const) {
    await speaker.finished();
    provider.speech.always(command);
    await desktop.xdotool('keydown', 'c');
    await speaker.speakFor(2);
    await desktop.xdotool('keyup', 'c');
    await expect.poll(() => editor.text()).toBe(left);
  }
});

test('Arabic arrives with its own punctuation', async ({ sitDown, provider }) => {
  provider.speech.always('هل ممكن تبعتلي التقرير النهارده, قبل الاجتماع?');
  const { speaker, editor } = await sitDown({ language: { languages: ['en', 'ar'] } });
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toContain('هل ممكن تبعتلي التقرير النهارده، قبل الاجتماع؟');
});

test('a dictation follows on the last one in its window, whatever was done in others', async ({
  sitDown,
  openEditor,
  provider,
  desktop,
}) => {
  provider.speech.always(WRITTEN);
  const { speaker, editor } = await sitDown();
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toBe(WRITTEN);

  const other = await openEditor('Another program');
  await desktop.xdotool('key', 'a', 'Return');
  await expect.poll(() => other.text()).toBe('a\n');
  await editor.focus();
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toBe(`${WRITTEN} ${WRITTEN}`);

  // A key pressed in the same moment as the paste counts as the program's own.
  await speaker.finished();
  await desktop.xdotool('key', 'Return');
  await speaker.dictate(4);
  const written = `${WRITTEN} ${WRITTEN}\n${WRITTEN}`;
  await expect.poll(() => editor.text()).toBe(written);

  // Whatever was done, the cursor stands behind a word.
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toBe(`${written} ${WRITTEN}`);
  await speaker.finished();
  provider.speech.always('Undo that.');
  await speaker.dictate(2);
  await expect.poll(() => editor.text()).toBe(written);
  await speaker.finished();
  await desktop.xdotool('key', 'f', 'i', 'n', 'e', 'f8', 'ctrl+s');
  provider.speech.always(WRITTEN);
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toBe(`${written}fine ${WRITTEN}`);
  await speaker.finished();
  provider.speech.always('Turn the volume up.');
  await speaker.dictate(2);
  await speaker.finished();
  provider.speech.always(WRITTEN);
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toBe(`${written}fine ${WRITTEN} ${WRITTEN}`);
  await speaker.finished();
  await desktop.xdotool('key', 'Home', 'End');
  await speaker.dictate(4);
  await expect.poll(() => editor.text()).toBe(`${written}fine ${WRITTEN} ${WRITTEN} ${WRITTEN}`);
});

test('a terminal gets the words too, and where nothing takes them they are not called typed', async ({
  sitDown,
  provider,
  desktop,
}) => {
  provider.speech.always('Which files are here?');
  const { speaker } = await sitDown();
  async function dictateInto(title: string): Promise<void> {
    await desktop.xdotool('search', '--sync', '--onlyvisible', '--name', title, 'windowactivate', '--sync');
    await speaker.dictate(4);
  }
  desktop.spawn('xev');
  await dictateInto('Event Tester');
  await expect.poll(() => speaker.history()).toMatchObject([{ untyped: true }]);
  await speaker.finished();

  const read = path.join(desktop.home, 'read.txt');
  desktop.spawn('xterm', '-T', 'A shell', '-e', 'sh', '-c', `read line; echo "$line" > ${read}`);
  await dictateInto('A shell');
  await expect.poll(async () => (await speaker.history()).length).toBe(2);
  await speaker.finished();
  await desktop.xdotool('key', 'Return');
  await expect.poll(() => existsSync(read) && readFileSync(read, 'utf8')).toBe('Which files are here?\n');
  expect((await speaker.history())[0]).not.toHaveProperty('untyped');
});

test('a long dictation goes up in pieces while it is spoken, and arrives as one text', async ({
  sitDown,
  provider,
  desktop,
}) => {
  const sentences = [
    SAID,
    'please call the bank before the end of the week',
    'the meeting will start at nine in the morning',
    'my brother is going to drive us to the airport',
    'there are many good books in the school library',
  ];
  // A piece may be read more than once, and is known by its first second.
  const pieces: string[] = [];
  provider.speech.always(({ audio }) => {
    const start = decode(audio).subarray(0, RATE).join();
    if (!pieces.includes(start)) pieces.push(start);
    return `${sentences[pieces.indexOf(start)] ?? ''}.`;
  });
  const speech = speechOf(...sentences);
  const { speaker, editor } = await sitDown({}, { microphone: microphoneOf(speech) });
  await desktop.xdotool('key', HOTKEY);
  await speaker.speakFor(secondsOf(speech));
  expect(pieces.length).toBeGreaterThan(1);
  await desktop.xdotool('key', HOTKEY);

  await expect.poll(() => editor.text()).not.toBe('');
  const typed = (await editor.text())
    .toLowerCase()
    .split('.')
    .map((sentence) => sentence.trim());
  expect(typed.filter(Boolean)).toEqual(sentences.slice(0, pieces.length));
  expect(await speaker.history()).toHaveLength(1);
});

test('a tap latches, a cancel discards, hands-free needs no held key, and a taught word is used', async ({
  sitDown,
  provider,
  desktop,
}) => {
  const { speaker, editor } = await sitDown({
    hotkeyMode: 'hold',
    handsFreeHotkey: 'ctrl+alt+h',
    chunkedDictation: false,
  });

  await test.step('tap to latch', async () => {
    provider.speech.always('The first one was latched by a single tap.');
    // A busy program may take a tap for a short hold.
    await expect(async () => {
      await speaker.finished();
      await desktop.xdotool('key', '--delay', 0, HOTKEY);
      await expect.poll(() => speaker.app.output, { timeout: 5000 }).toContain('quick tap — latched on');
    }).toPass();
    await speaker.speakFor(3);
    await desktop.xdotool('keydown', HOTKEY, 'sleep', 0.4, 'keyup', HOTKEY);
    await expect.poll(() => editor.text()).toContain('The first one was latched by a single tap.');
    await speaker.finished();
  });

  await test.step('cancel', async () => {
    provider.speech.always('This one was thrown away.');
    await desktop.xdotool('keydown', HOTKEY);
    await speaker.speakFor(2);
    await speaker.bar.getByRole('button', { name: 'Discard' }).dispatchEvent('click');
    await speaker.finished();
    await desktop.xdotool('keyup', HOTKEY);
  });

  await test.step('hands-free, with a taught word', async () => {
    await speaker.bar.evaluate('dorvane.lexicon.add("KorVanta")');
    provider.speech.always('Please send the report to korvanta before the end of the week.');
    await desktop.xdotool('key', 'ctrl+alt+h');
    await speaker.speakFor(4);
    await desktop.xdotool('key', 'ctrl+alt+h');
    await expect.poll(() => editor.text()).toContain('to KorVanta before');
    expect(provider.speech.calls.at(-1)?.fields.prompt).toContain('KorVanta');
  });

  await test.step('hands-free while the last words are being written', async () => {
    const { promise: heard, resolve: hear } = Promise.withResolvers<void>();
    const callsBefore = provider.speech.calls.length;
    // A clip that waits for its words is sent a second time.
    let late: Buffer | undefined;
    provider.speech.always(({ audio }) => {
      late ??= audio;
      if (!audio.equals(late)) return 'That half was said meanwhile.';
      return { text: 'This half was written late.', after: heard };
    });
    await desktop.xdotool('key', 'ctrl+alt+h');
    await speaker.speakFor(3);
    await desktop.xdotool('key', 'ctrl+alt+h');
    await expect.poll(() => provider.speech.calls.length).toBeGreaterThan(callsBefore);
    await desktop.xdotool('key', 'ctrl+alt+h');
    await speaker.speakFor(3);
    hear();
    await expect.poll(() => editor.text()).toContain('This half was written late.');
    await desktop.xdotool('key', 'ctrl+alt+h');
    await expect.poll(() => editor.text()).toContain('That half was said meanwhile.');
  });

  await test.step('the held key while a model is asked whether a word is a command', async () => {
    await speaker.finished();
    provider.chat.always(STALL);
    provider.speech.always('Stop.');
    const askedBefore = provider.chat.calls.length;
    await desktop.xdotool('keydown', HOTKEY);
    await speaker.speakFor(2);
    await desktop.xdotool('keyup', 'space', 'keyup', 'ctrl');
    await expect.poll(() => provider.chat.calls.length).toBeGreaterThan(askedBefore);
    provider.speech.always('What came next was heard as well.');
    await desktop.xdotool('keydown', HOTKEY);
    await speaker.speakFor(4);
    expect(await editor.text()).not.toContain('Stop');
    await desktop.xdotool('keyup', 'space', 'keyup', 'ctrl');
    await expect.poll(() => editor.text()).toMatch(/Stop\W+What came next was heard as well/);
  });

  expect(await editor.text()).not.toContain('thrown away');
  expect(await speaker.history()).toHaveLength(6);
});

/** The next microphone that the page opens. */
const OPENS_LATE = `{
  const { mediaDevices } = navigator;
  const open = mediaDevices.getUserMedia.bind(mediaDevices);
  mediaDevices.getUserMedia = async (wanted) => {
    mediaDevices.getUserMedia = open;
    await new Promise((resolve) => setTimeout(resolve, 1500));
    return open(wanted);
  };
}`;

test('nothing is lost of dictations that follow at once on a click or a key', async ({
  sitDown,
  provider,
  desktop,
}) => {
  const { speaker, editor } = await sitDown({ hotkeyMode: 'hold', chunkedDictation: false });
  const letGo = ['keyup', 'space', 'keyup', 'ctrl'];
  const again = [...letGo, 'keydown', HOTKEY, 'sleep', 2.5];
  const heard: Buffer[] = [];
  provider.speech.always(({ audio }) => {
    if (!heard.some((earlier) => earlier.equals(audio))) heard.push(audio);
    return `This is number ${heard.findIndex((earlier) => earlier.equals(audio)) + 1}.`;
  });
  await speaker.bar.evaluate(OPENS_LATE);
  await speaker.bar.locator('[data-wave]').dispatchEvent('click');
  await desktop.xdotool('keydown', HOTKEY);
  await speaker.speakFor(4);
  await desktop.xdotool(...again, ...again, ...again, ...letGo);
  await expect.poll(() => editor.text()).toMatch(/number 4/);
  expect((await editor.text()).match(/\d/g)).toEqual(['1', '2', '3', '4']);
  // A busy machine is slow to open the microphone.
  for (const audio of heard.slice(1)) expect(decode(audio).length / RATE).toBeGreaterThan(1.5);
});

const MISHAPS: { name: string; reply: ScriptedReply; endsAt: RegExp; signal: NodeJS.Signals }[] = [
  {
    name: 'the server is down',
    reply: { status: 503 },
    endsAt: /\[offline] kept 1 piece/,
    signal: 'SIGTERM',
  },
  { name: 'the provider stalls', reply: STALL, endsAt: /\[offline] kept 1 piece/, signal: 'SIGKILL' },
  {
    name: 'the program is killed while it transcribes',
    reply: STALL,
    endsAt: /\[route] cloud/,
    signal: 'SIGKILL',
  },
];

for (const { name, reply, endsAt, signal } of MISHAPS) {
  test(`when ${name}, the next start recovers the words as one entry`, async ({
    sitDown,
    provider,
    desktop,
  }) => {
    provider.speech.always(reply);
    const before = await sitDown({ chunkedDictation: false });
    await before.speaker.dictate(4);
    await expect.poll(() => before.speaker.app.output, { timeout: 90_000 }).toMatch(endsAt);
    await expect.poll(() => provider.speech.calls.length).toBeGreaterThan(0);
    await expect
      .poll(() => filesUnder(path.join(desktop.userData, 'pending-dictation')).join())
      .toMatch(/job\.json(,|$)/);
    await before.speaker.app.quit(signal);

    const recorded = provider.speech.calls[0]?.audio;
    provider.speech.always(({ audio }) => (recorded?.equals(audio) ? WRITTEN : 'Another recording.'));
    const { speaker } = await sitDown();
    await expect.poll(() => desktop.clipboardText()).toBe(WRITTEN);
    expect(await speaker.history()).toMatchObject([{ correctedText: WRITTEN, tag: 'recovered' }]);
    expect(filesUnder(path.join(desktop.userData, 'pending-dictation'))).toEqual([]);
  });
}

test('a bar that crashes in mid-dictation is loaded again, and the next dictation works', async ({
  sitDown,
  provider,
  desktop,
}) => {
  provider.speech.always(WRITTEN);
  const { speaker, editor } = await sitDown();
  await desktop.xdotool('key', HOTKEY);
  await speaker.speakFor(1);
  const devTools = await speaker.bar.context().newCDPSession(speaker.bar);
  void devTools.send('Page.crash').catch(() => {});
  await expect.poll(() => speaker.app.output).toContain('state reset — the pill renderer crashed');

  await speaker.app.forgetPages();
  await (await Speaker.at(speaker.app, desktop)).dictate(3);
  await expect.poll(() => editor.text()).toContain(WRITTEN);
});
