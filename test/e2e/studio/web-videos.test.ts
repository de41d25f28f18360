// What the agent reads and hears of videos on the web: the built program, with the real helper in a browser on the
// same desktop.
import { readFileSync } from 'node:fs';
import path from 'node:path';
import {
  answersTo,
  answerSideCalls,
  done,
  SCRIPTED_RUN_SETTINGS,
  step,
} from '../../support/agent/replies.ts';
import { UserBrowser } from '../../support/browser/user-browser.ts';
import { StandInWeb, type StandInFile } from '../../support/browser/stand-in-web.ts';
import { streamPage, watchPage } from '../../support/browser/video-sites.ts';
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import { until } from '../../support/e2e/processes.ts';
import { bridgeOf } from '../../support/e2e/browser-bridge.ts';
import { SETTLED_IN } from '../../support/e2e/routes.ts';
import { expect, test as base } from '../../support/e2e/test.ts';
import { hearTones, type Said, speechSource } from '../../support/speech/tones.ts';
import { ffmpeg } from '../../support/video/ffmpeg.ts';

const SETTINGS = { ...SETTLED_IN, ...SCRIPTED_RUN_SETTINGS, agentAskFirst: false };

const test = base.extend<{ web: StandInWeb; userBrowser: UserBrowser }>({
  async web({}, use) {
    const web = await StandInWeb.start();
    await use(web);
    web.close();
  },
  async userBrowser({ desktop, web }, use) {
    const browser = await UserBrowser.onDesktop(desktop, [
      '--window-position=60,30',
      ...web.browserArgs('www.youtube.com', 'www.tiktok.com', 'v16.tiktokcdn.com', 'x.com'),
    ]);
    await use(browser);
    await browser.close();
  },
});

test('a run reads captions, and hears clips that are files or streams', async ({
  userBrowser,
  web,
  launch,
  provider,
  desktop,
}) => {
  test.slow();
  answerSideCalls(provider);
  provider.speech.always(hearTones);
  const clip = path.join(desktop.home, 'clip.mp4');
  const stream = path.join(desktop.home, 'stream.webm');
  const words = (...more: Said[]) =>
    speechSource([{ word: 'apple', at: 2 }, ...more, { word: 'figs', at: 20, lasts: 2 }], 30);
  // It is said while the post's page shows an advertisement.
  const advertised: Said = { word: 'bread', at: 10, lasts: 2 };
  const make = (sound: string, ...more: string[]) =>
    ffmpeg('-f', 'lavfi', '-i', sound, '-f', 'lavfi', '-i', 'testsrc=s=320x180:r=10:d=30', ...more);
  make(words(), clip);
  // Opus starts a little before zero, for which newer versions of ffmpeg write blocks that Chromium finds out of order.
  make(words(advertised), '-c:v', 'libvpx', '-b:v', '200k', '-c:a', 'libvorbis', stream);

  const brokenStream = Buffer.concat([readFileSync(stream).subarray(0, 100_000), Buffer.alloc(10_000, 'x')]);

  const captions = (language: string | null): StandInFile => ({
    type: 'application/json',
    body: JSON.stringify({
      events: [
        { tStartMs: 1000, dDurationMs: 2000, segs: [{ utf8: 'boil ' }, { utf8: 'the water' }] },
        {
          tStartMs: 30_000,
          dDurationMs: 2000,
          segs: [{ utf8: language === 'ar' ? 'مدرسة الشاي' : 'pour it' }],
        },
      ],
    }),
  });
  const watchPages: Record<string, string> = {
    captioned01: watchPage({ id: 'captioned01', title: 'Tea', lengthSeconds: 60, tracks: ['en'] }),
    panelonly01: watchPage({
      id: 'panelonly01',
      title: 'Coffee',
      lengthSeconds: 60,
      tracks: ['en'],
      panel: [
        ['0:01', 'grind it'],
        ['0:09', 'pour it'],
      ],
    }),
    soundonly01: watchPage({ id: 'soundonly01', title: 'Bread', lengthSeconds: 30, stream: '/stream' }),
  };
  web.pages = ({ host, pathname, searchParams }) => {
    const video = searchParams.get('v') ?? '';
    if (pathname === '/watch') return watchPages[video] ?? '';
    if (pathname === '/api/timedtext')
      return video === 'captioned01'
        ? captions(searchParams.get('tlang'))
        : { type: 'application/json', body: '' };
    if (pathname === '/stream') return { type: 'application/octet-stream', body: readFileSync(stream) };
    if (pathname === '/broken') return { type: 'application/octet-stream', body: brokenStream };
    if (host === 'v16.tiktokcdn.com') return { type: 'video/mp4', body: readFileSync(clip) };
    if (host === 'www.tiktok.com')
      return `<title>Lunch</title><div data-e2e="browse-video-desc">My lunch</div>
        <video src="blob:x" width="300" height="500"></video>
        <script type="application/json">{"video":{"playAddr":"https:\\u002F\\u002Fv16.tiktokcdn.com\\u002Fclip"}}</script>`;
    if (pathname.endsWith('/status/2')) return streamPage('A post', '/broken');
    return streamPage('A post', '/stream', [8, 14]);
  };

  const app = await launch({ signedIn: true, settings: SETTINGS });
  const { port, code } = await bridgeOf(app);
  await userBrowser.pairByCode(port, code);
  const mine = await userBrowser.open('about:blank#mine');
  const openPages = () => userBrowser.context.pages().map((page) => page.url());

  const tea = { url: 'https://youtu.be/captioned01' };
  const calls: [string, UnknownRecord][] = [
    ['youtube.transcript', tea],
    ['youtube.transcript', { ...tea, lang: 'Arabic' }],
    ['youtube.transcript', { ...tea, lang: 'Arabic', find: 'مدرسه' }],
    ['youtube.transcript', { url: 'https://youtu.be/panelonly01' }],
    ['clip.transcribe', { url: 'https://www.tiktok.com/@a/video/1' }],
    ['clip.transcribe', { url: 'https://x.com/a/status/1' }],
    ['clip.transcribe', { url: 'https://x.com/a/status/2' }],
  ];
  provider.chat.next(...calls.map(([tool, args]) => step(tool, args)), done());
  const main = await app.page();
  await main.evaluate('dorvane.agent.start("what is said in these videos")');
  const answers = () => answersTo(provider, /(?:youtube|clip)\.transcri\w+/);
  await expect.poll(() => answers().length, { timeout: 150_000 }).toBe(calls.length);

  const teaIsAt = '"Tea" by Mona (1:00) — https://www.youtube.com/watch?v=captioned01';
  const [english, arabic, found, panel, fetched, heard, broken] = answers();
  expect(english).toBe(
    `${teaIsAt}\nFrom the video's captions: English, written by a person.\n\n[0:01] boil the water\n[0:30] pour it`,
  );
  expect(arabic).toContain('translated into Arabic by YouTube from English.');
  expect(found).toContain('1 place mention "مدرسه":');
  expect(panel).toMatch(/From YouTube's own transcript panel \(English\)\.\n\n\[0:01\] grind it pour it$/);
  // Within a second of where they are said.
  const inPlace = /\n\n\[0:0[12]\] apple\n\[0:(?:19|20)\] figs$/;
  expect(fetched).toMatch(
    /^"Lunch" on TikTok \(0:30\)[^]* took the clip's audio only[^]*caption: "My lunch"/,
  );
  expect(heard).toMatch(/^"A post" on X \(0:30\)[^]* listened to the clip at 2x in a muted tab/);
  expect([fetched, heard].map((text = '') => inPlace.test(text))).toEqual([true, true]);
  expect(broken).toMatch(/^FAILED: .*DEMUXER_ERROR/);
  // The search in a transcript that was read before opened no tab.
  expect(
    web.visits.filter(({ search }) => search.includes('v=captioned01') && !search.includes('lang')),
  ).toHaveLength(2);
  expect(openPages()).toEqual(['about:blank', 'about:blank#mine']);
  expect(await mine.evaluate('document.visibilityState')).toBe('visible');

  provider.chat.next(step('youtube.transcript', { url: 'https://youtu.be/soundonly01' }), done());
  await main.evaluate('dorvane.agent.start("and what is said in this one")');
  const playing = await until('the video to play', async () => {
    for (const page of userBrowser.context.pages())
      if (await page.evaluate('globalThis.player?.currentTime > 2').catch(() => false)) return page;
    return undefined;
  });
  const next = await userBrowser.open('about:blank#next');
  await main.evaluate('dorvane.agent.cancel()');
  await expect.poll(openPages).toEqual(['about:blank', 'about:blank#mine', 'about:blank#next']);
  expect(playing.isClosed()).toBe(true);
  expect(await next.evaluate('document.visibilityState')).toBe('visible');
});
