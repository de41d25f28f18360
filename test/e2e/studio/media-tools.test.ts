// What the agent hears and sees in recordings, in the built program. Words are tones that the scripted provider knows.
import { execFileSync } from 'node:child_process';
import { readdirSync, readFileSync, statSync, truncateSync, writeFileSync } from 'node:fs';
import path from 'node:path';
import { createCanvas, loadImage } from '@napi-rs/canvas';
import { makePdf, qpdf } from '../../support/agent/pdf.ts';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { processesUsing } from '../../support/e2e/processes.ts';
import { expect, test } from '../../support/e2e/test.ts';
import { hearTones, type Said, speechSource } from '../../support/speech/tones.ts';
import type { SpeechCall } from '../../support/local-api/scripted-provider.ts';
import { ffmpeg } from '../../support/video/ffmpeg.ts';

const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentAskFirst: false };
const PICTURE = ['-f', 'lavfi', '-i', 'testsrc=s=160x90:r=10'];

test('a run reads what is said in recordings of every kind, and says what is missing', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const file = (name: string) => path.join(desktop.home, name);
  const make = (name: string, sound: string, ...more: string[]) =>
    ffmpeg('-f', 'lavfi', '-i', sound, ...more, '-shortest', file(name));

  const short = speechSource(
    [
      { word: 'apple', at: 1 },
      { word: 'figs', at: 3 },
    ],
    5,
  );
  const kinds = ['a.mp4', 'a.mkv', 'a.webm', 'a.mp3', 'a.flac', 'a.ogg', 'a.opus'];
  for (const name of kinds) make(name, short, ...(/mp4|mkv|webm/.test(name) ? PICTURE : []));
  make('old.avi', short, ...PICTURE);
  ffmpeg(...PICTURE, '-t', '2', file('silent.mp4'));
  make('no-index.mp4', short, ...PICTURE);
  truncateSync(file('no-index.mp4'), 9000);
  ffmpeg('-f', 'lavfi', '-i', 'anullsrc=r=8000', '-t', '10800', file('three-hours.flac'));

  const words: Said[] = [
    { word: 'apple', at: 10 },
    { word: 'bread', at: 130 },
    { word: 'cheese', at: 250 },
  ];
  make('five-minutes.mp3', speechSource(words, 300));
  make('cut-off.mp4', speechSource(words, 300), ...PICTURE, '-movflags', '+faststart');
  truncateSync(file('cut-off.mp4'), Math.round(statSync(file('cut-off.mp4')).size / 2));
  make('killed.mp3', speechSource(words, 490));

  answerSideCalls(provider);
  provider.speech.always(hearTones);
  // The first piece is answered last, and the second is refused.
  const firstRecording = (call: SpeechCall) => {
    const reply = hearTones(call);
    if (reply.body?.includes('bread')) return { status: 400 };
    return { ...reply, delayMs: reply.body?.includes('apple') ? 3000 : 0 };
  };
  provider.speech.next(firstRecording, firstRecording, firstRecording, { status: 400 });
  const names = [...kinds, 'cut-off.mp4', 'old.avi', 'silent.mp4', 'no-index.mp4', 'three-hours.flac'];
  provider.chat.next(
    ...['five-minutes.mp3', 'a.mp3', ...names].map((name) => step('video.transcribe', { path: file(name) })),
    () => {
      provider.speech.always((call) => {
        for (const pid of studioProcesses()) process.kill(pid, 'SIGKILL');
        return hearTones(call);
      });
      return step('video.transcribe', { path: file('killed.mp3') });
    },
    done(),
  );
  const app = await launch({ signedIn: true, settings: SETTINGS });
  const studioProcesses = () => processesUsing(path.join(app.userData, 'chromium-studio'));
  await (await app.page()).evaluate('dorvane.agent.start("what is said in my recordings")');
  const answers = () => answersTo(provider, /video\.transcribe/);
  await expect.poll(() => answers().length, { timeout: 400_000 }).toBe(names.length + 3);

  const heard = (name: string) =>
    `${file(name)}\n0:05 long, 2 segments\n\n[0:01–0:02] apple\n[0:03–0:04] figs`;
  expect(answers()).toEqual([
    `${file('five-minutes.mp3')}\n5:00 long, 2 segments\nThe words of 2:00–4:00 (the transcription service rejected the recording) are missing.\n\n[0:10–0:11] apple\n[4:10–4:11] cheese`,
    'FAILED: The words of 0:00–0:05 (the transcription service rejected the recording) are missing.',
    ...kinds.map(heard),
    `${file('cut-off.mp4')}\n5:00 long, 1 segments\nThe words of 2:00–5:00 (the file breaks off before that) are missing.\n\n[0:10–0:11] apple`,
    expect.stringContaining('the sound of this AVI file is in a format that Dorvane cannot read'),
    'FAILED: that file has no audio track to transcribe',
    expect.stringContaining('this MP4 file is damaged or incomplete'),
    expect.stringContaining('that file is 3:00:00 long'),
    expect.stringContaining('the page that reads the file was lost'),
  ]);
  const uploads = provider.speech.calls.slice(0, 3).map(({ audio }) => audio);
  // In seconds of 16 kHz in 16 bits.
  expect(
    uploads.map(({ length }) => Math.round(length / 32_000)).toSorted((one, other) => other - one),
  ).toEqual([120, 120, 60]);
  expect(uploads.map((wav) => [wav.readUInt16LE(22), wav.readUInt32LE(24)])).toEqual(
    Array(3).fill([1, 16_000]),
  );
  await expect.poll(studioProcesses).toEqual([]);
});

async function sizeOf(picture: string): Promise<[width: number, height: number]> {
  const { width, height } = await loadImage(readFileSync(picture));
  return [width, height];
}

test('a run finds the moves of a video, and fixes a picture in a PDF', async ({
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  const file = (name: string) => path.join(desktop.home, name);
  const flash = "drawbox=color=white:t=fill:enable='between(t,12,13)'";
  ffmpeg(
    '-f',
    'lavfi',
    '-i',
    `color=gray:s=1280x720:r=25:d=30,${flash}`,
    '-pix_fmt',
    'yuv420p',
    file('jump.mp4'),
  );
  ffmpeg('-f', 'lavfi', '-i', 'sine=d=3', '-f', 'mp3', file('song.mp4'));
  const picture = (side: number, colour: string) => {
    const canvas = createCanvas(side, side);
    const brush = canvas.getContext('2d');
    brush.fillStyle = colour;
    brush.fillRect(0, 0, side, side);
    return canvas.toBuffer('image/png');
  };
  const report = await makePdf(async (pdf) => {
    const page = pdf.addPage();
    page.drawImage(await pdf.embedPng(picture(80, 'red')), { x: 50, y: 50 });
    page.drawImage(await pdf.embedPng(picture(90, 'blue')), { x: 50, y: 250 });
  });
  writeFileSync(file('report.pdf'), report);
  writeFileSync(file('fixed.png'), picture(120, 'lime'));

  answerSideCalls(provider);
  provider.chat.next(
    step('video.frames', { path: file('jump.mp4'), count: 6, save: true }),
    step('video.frames', { path: file('song.mp4') }),
    step('pdf.images', { pdf: file('report.pdf') }),
    step('pdf.images', { pdf: file('report.pdf'), action: 'replace', image: 2, with: file('fixed.png') }),
    done(),
  );
  const app = await launch({ signedIn: true, settings: SETTINGS });
  await (await app.page()).evaluate('dorvane.agent.start("look at my jump and fix my report", "all")');
  const answers = () => answersTo(provider, /video\.frames|pdf\.images/);
  await expect.poll(() => answers().length, { timeout: 100_000 }).toBe(4);
  const [frames, unseen, taken, replaced] = answers();
  expect(unseen).toMatch(/^FAILED: the video could not be read — there are no pictures in that file/);
  expect(frames).toMatch(
    /picture 3: 0:11\.5 \(the position before it\) → .*frame 03 at 0m11\.5s\.jpg\npicture 4: 0:12\.1 \(a move\)/,
  );
  const saved = /→ (.*frame 04 at 0m12\.1s\.jpg)/.exec(frames ?? '')?.[1] ?? '';
  expect(await sizeOf(saved)).toEqual([768, 432]);
  expect(taken).toMatch(
    /^2 pictures in "report\.pdf".*\n#1: 80x80 picture → .*picture 1\.png\n#2: 90x90 picture → /,
  );
  expect(replaced).toMatch(/^picture #2 replaced \(90x90 → 120x120\);/);

  const fixed = file('report (fixed).pdf');
  qpdf('--check', fixed);
  execFileSync('pdfimages', ['-all', fixed, file('out')]);
  const pictures = readdirSync(desktop.home).filter((name) => name.startsWith('out-'));
  expect(await Promise.all(pictures.map((name) => sizeOf(file(name))))).toContainEqual([120, 120]);
  expect(readFileSync(file('report.pdf')).equals(report)).toBe(true);
});
