// Videos from the tools' calls to their files. Only the drawing is stood in for: it has tests of its own.
import {
  existsSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  rmSync,
  utimesSync,
  statSync,
  writeFileSync,
} from 'node:fs';
import path from 'node:path';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import { useAgent } from '../../../../test/support/agent/use-agent.ts';
import { toolContext, withTools } from '../../../../test/support/agent/tools.ts';
import { consoleLines } from '../../../../test/support/console-lines.ts';
import {
  answerPlans,
  isDirectorCall,
  isPatchCall,
  shortStoryboard,
} from '../../../../test/support/video/planned-answers.ts';
import { asList, asRecord, parseJson, type UnknownRecord } from '../../../shared/basics/records.ts';
import { fillPlaceholders } from '../../../shared/language/said.ts';
import type { VideoProject } from '../../../shared/video/project.ts';
import type { Timeline } from '../../../shared/video/timeline.ts';
import { uniquePath } from '../../abilities/files/free-name.ts';
import { agentDesk, foregroundRunId, openCard, retire } from '../../agent/runs/desk/desk.ts';
import { rememberFinished } from '../../agent/runs/desk/follow-up.ts';
import { taskState } from '../../agent/store/task-state/live.ts';
import { findTool } from '../../agent/tools/registry.ts';
import type { ToolContext, ToolResult } from '../../agent/tools/tool.ts';
import { dataPath } from '../../core/store/data-folder.ts';
import { setIncognito } from '../../core/store/incognito.ts';
import { readerClip } from '../../speech/synthesis/speaking/clips.ts';
import type { RenderOptions, VideoToRender } from '../video-render/render-video.ts';
import { leanResearch } from './flow/look-up.ts';
import { stopExport } from './projects/exports.ts';
import { forgetVideos, loadVideo } from './projects/live-videos.ts';
import { projectDir } from './projects/project-files.ts';
import { lookUpBrowser, pickVideoMusic } from './slots.ts';
import { registerVideoIpc } from './handlers.ts';
import { startVideoProjects } from './register.ts';
import { videoToolSpecs } from './tools.ts';

interface Drawing extends VideoToRender {
  tracks?: RenderOptions['tracks'];
  end: (state?: 'done' | 'failed') => void;
}

const drawings: Drawing[] = [];
/** What the next drawing could not show. */
let lost: { sceneId: string; error: string }[] = [];

vi.mock('../../speech/synthesis/speaking/clips.ts', () => ({ readerClip: vi.fn() }));
vi.mock('../video-render/render-video.ts', () => ({
  renderVideo: async (video: VideoToRender, { signal, tracks }: RenderOptions & { signal: AbortSignal }) => {
    const { promise, resolve } = Promise.withResolvers<string>();
    drawings.push({ ...video, tracks, end: (state = 'done') => resolve(state) });
    signal.addEventListener('abort', () => resolve('cancelled'));
    const state = await promise;
    const outputPath = uniquePath(video.outPath, existsSync);
    if (state === 'done') {
      mkdirSync(path.dirname(outputPath), { recursive: true });
      writeFileSync(outputPath, 'a video');
    }
    const sourceErrors = lost.splice(0);
    return {
      state,
      outputPath,
      stats: { lostTracks: 0, sourceErrors, missingFonts: [] },
      ...(state === 'failed' && { error: 'the disk is full' }),
    };
  },
}));

vi.mock('../video-render/pictures-of-pages.ts', () => ({
  picturesOfPages: async ({ storyboard }: VideoProject, { scenes }: Timeline) =>
    scenes.map(({ start }) => ({ at: start, dataUrl: `data:${storyboard.meta.format}` })),
}));

const api = useAgent();

beforeEach(() => {
  drawings.length = 0;
  vi.mocked(readerClip).mockRejectedValue(new Error('no voice'));
  withTools(...videoToolSpecs);
  answerPlans(api().provider);
});
afterEach(() => {
  forgetVideos();
  setIncognito(false);
});

function call(name: string, args: UnknownRecord, context: Partial<ToolContext> = {}): Promise<ToolResult> {
  return findTool(name)!.run(args, toolContext(context));
}

const makeOne = (more: UnknownRecord = {}, task = 'make a video about volcanoes') =>
  call('video.make', { topic: 'volcanoes', wait: false, ...more }, { task });
const idIn = ({ text }: ToolResult) => /video (v[a-z0-9]+)/i.exec(text)?.[1] ?? '';
const drawing = (at: number) => vi.waitUntil(() => drawings[at]);
const stored = (id: string, file: string) =>
  asRecord(parseJson(readFileSync(path.join(projectDir(id), file), 'utf8')));
/** Ends the drawing once somebody waits for its file, and gives the answer. */
async function ended(answer: Promise<ToolResult>, at = drawings.length): Promise<ToolResult> {
  (await drawing(at)).end();
  return answer;
}
/** What a new start of the program finds. */
const restart = forgetVideos;

/** Until the test's end there is a voice. */
function speak(): void {
  vi.mocked(readerClip).mockResolvedValue({ wav: Buffer.alloc(44).toString('base64'), seconds: 1 });
}

describe('making a video', () => {
  test('plans it, keeps its project, saves it on a card, and answers with the file to whoever waits', async () => {
    const progress = vi.fn();
    const made = await call(
      'video.make',
      { topic: 'volcanoes', wait: false, seconds: 3, format: '400x600' },
      { task: 'make a video about volcanoes', progress },
    );
    expect(made.text).toMatch(
      /^Video v\w+: "Volcanoes" — 2 scenes, about \d+ s, 400x600, style midnight dark\. Made from what you said \(the web lookup did not answer\)\. It is silent, since neither music nor a voice was asked for\.\nIt is being saved in the background on its own card/,
    );
    expect(progress.mock.calls.flat().map((status) => fillPlaceholders(status))).toEqual([
      'Looking up the facts',
      'Planning the video',
      'Planning the video: scene 1',
      'Planning the video: scene 2',
    ]);
    const id = idIn(made);
    expect(readdirSync(projectDir(id)).toSorted()).toEqual(
      'facts.txt issues.json project.json project.json.bak state.json storyboard.json telemetry.json timeline.json'.split(
        ' ',
      ),
    );
    const card = () => agentDesk().runs.find(({ task }) => task === 'Making your video: Volcanoes');
    expect(card()?.video).toMatchObject({ state: 'rendering', projectId: id, width: 400, height: 600 });
    expect((await call('video.status', {})).text).toBe('"Volcanoes" is being saved: 0% (Making the video).');

    drawings[0]?.end();
    await vi.waitUntil(() => card()?.phase === 'done');
    const { file, text } = await ended(call('video.export', { id }));
    expect(text).toBe(`Saved and verified: ${file?.path}`);
    // The first file stays as it is.
    expect(file).toMatchObject({ name: 'Volcanoes (2).mp4', bytes: 7 });
    expect(card()).toMatchObject({
      result: expect.stringMatching(/^Your video is ready: Volcanoes \(2\)\.mp4 \(\d+ s\)\.$/),
      video: { state: 'done', fileName: 'Volcanoes (2).mp4', fileVersion: 2 },
    });
    expect(stored(id, 'telemetry.json')).toMatchObject({ outcome: 'exported' });
    rmSync(file?.path ?? '');
    expect((await call('video.status', { id })).text).toContain('the file is gone');
  });

  test('shows its pages to the model while it is being saved, and again after each change of them', async () => {
    const pagesOf = ({ images = [] }: ToolResult) => images.map(({ dataUrl }) => dataUrl);
    const made = await makeOne({ format: '1:1', music: true });
    expect(pagesOf(made)).toEqual(['data:1:1', 'data:1:1']);
    expect(made.text).toContain('Look at them before you answer');
    expect(pagesOf(await call('video.restyle', { color: '#e8343d' }))).toHaveLength(2);
    expect(pagesOf(await call('video.export', { format: '4:5', wait: false }))).toEqual([
      'data:4:5',
      'data:4:5',
    ]);
    expect(pagesOf(await call('video.export', { wait: false }))).toEqual([]);
  });

  test('answers in Arabic whoever asked in it', async () => {
    const made = makeOne({ wait: true }, 'اعمل فيديو عن البراكين');
    await ended(made);
    expect(agentDesk().runs[0]).toMatchObject({
      task: 'إنشاء الفيديو: Volcanoes',
      result: expect.stringMatching(/^الفيديو جاهز/),
    });
  });

  test('records its voice anew at another pace, where only that keeps the length', async () => {
    vi.mocked(readerClip).mockImplementation((_text, _voice, speed) =>
      Promise.resolve({ wav: Buffer.alloc(44).toString('base64'), seconds: 8 / speed }),
    );
    answerPlans(api().provider, shortStoryboard({ vo: 'Listen to this' }));
    const { text } = await makeOne({ voice: true, seconds: 16 });
    expect(text).toContain('2 scenes, about 16 s');
    const [, , , speed = 0] = vi.mocked(readerClip).mock.calls.map(([, , each]) => each);
    expect(speed).toBeGreaterThan(1.03);
  });

  test('has music where its call says so, or else the words of the request', async () => {
    const invite = 'make a video about our garden party with live music and cake';
    expect((await makeOne({ music: false }, invite)).text).toContain('It is silent');
    expect((await makeOne({}, invite)).text).toContain('No music: there is no sound library');
  });

  test('takes a song for its music, and names what it leaves out', async () => {
    const file = (name: string) => {
      const whole = path.join(api().host.app.paths.userData, name);
      writeFileSync(whole, 'x');
      return whole;
    };
    const plan = shortStoryboard();
    const lone = { id: 's3', t: 'stat', slots: { value: 8500, label: 'visitors a day' } };
    const meta = { ...asRecord(plan.meta), not_done: ['falling snow'] };
    answerPlans(api().provider, { ...plan, meta, scenes: [...asList(plan.scenes), lone] });
    const pictures = Array.from({ length: 13 }, (_, at) => file(`${at}.png`));
    const { text } = await makeOne({ media: [...pictures, file('song.mp3')] });
    expect(text).toContain('Its music is your file song.mp3.');
    expect(text).toContain('Not done: falling snow. Tell the user.');
    expect(text).toMatch(/Not in the video, .*: "8500 visitors a day"\. Tell the user\./);
    expect(text).toContain('Only the first 12 of the 13 pictures and clips are in it');
    expect(loadVideo(idIn({ ok: true, text }))?.music?.path).toMatch(/song\.mp3$/);
    expect((await call('video.edit', { music_db: -8 })).text).toMatch(/^Made the music quieter\./);
    const [usual, quieter] = [await drawing(0), await drawing(1)].map((each) => each?.tracks?.[0]?.gainDb);
    expect(quieter).toBe((usual ?? NaN) - 8);
  });

  test("says which of the user's clips it could not show", async () => {
    lost = [{ sceneId: 's1', error: 'old.mp4 cannot be shown here' }];
    const { text } = await ended(
      call('video.make', { wait: true }, { task: 'make a video about volcanoes' }),
    );
    expect(text).toMatch(/next step\. Its scenes are not whole: old\.mp4 cannot be shown here\.$/m);
    expect(agentDesk().runs.find(({ video }) => video)?.result).toContain('old.mp4 cannot be shown here');
  });

  test('says what is missing, and hands an edit of footage on', async () => {
    expect((await call('video.make', { source: 'last' })).text).toMatch(/^FAILED \[BAD_ARGS\]: say what/);
    expect((await call('video.make', {}, { task: 'Make a video from my photos' })).text).toContain(
      "the user's own pictures",
    );
    expect((await call('video.status', {})).text).toBe('There are no videos yet.');
    expect((await call('video.edit', { change: 'green' })).text).toContain('there is no video yet');
    const cutting = { task: 'cut the silences from my recording' };
    expect((await call('video.make', { media: ['/v/a.mp4', 'b.mp4'] }, cutting)).text).toMatch(
      /Call footage\.edit \{"request":"cut .*\bv[\\/]+a\.mp4"\]\} instead \(Dorvane's own editor\)\.$/,
    );
    // Two are to be joined, whatever else is wished for.
    expect((await call('video.make', { media: ['/v/a.mp4', '/v/b.mp4'] }, cutting)).text).toContain(
      'a.mp4 does not exist',
    );
    const task = 'cut the silences from my recording in CapCut';
    expect((await call('video.make', {}, { task })).text).toContain(
      '"app":"capcut"} instead (it works in capcut; the procedure is the "capcut.edit" skill).',
    );
    const nothing = await call('video.make', { source: 'last' }, { task: 'turn that into a video' });
    expect(nothing.text).toMatch(/^FAILED: There is nothing recent to make a video from.* \(video v\w+\)$/);
    const [report, picture] = ['/v/gone.pdf', '/v/gone.png'].map((gone) => path.resolve(gone));
    expect((await makeOne({ source: report })).text).toBe(`FAILED: ${report} does not exist`);
    expect((await makeOne({ media: [picture] })).text).toBe(`FAILED: ${picture} does not exist`);
    const { home } = api().host.app.paths;
    expect((await makeOne({ media: [home] })).text).toContain('is a folder. Give the paths');
    const photo = path.join(home, 'photo.HEIC');
    writeFileSync(photo, 'ftypheic');
    expect((await makeOne({ media: [photo] })).text).toContain('a video cannot show files like');
  });

  test.each([
    'make an invitation video to my exhibition: my photos hang in the library from 3 May',
    'make a video ad for my podcast, with captions',
    'make a video with our prices: tea 2 €, cake 3 €',
  ])('shows no recording where all is told: %s', async (task) => {
    const made = await call('video.make', { source: 'request', wait: false }, { task });
    expect(made.text).toMatch(/^Video v\w+: "Volcanoes"/);
  });

  test('of "that" takes the last report, unless the run may not read it', async () => {
    api().host.app.os = process.platform;
    const folder = path.join(api().host.app.paths.documents, 'Q3 notes');
    mkdirSync(folder, { recursive: true });
    const report = path.join(folder, 'sales.md');
    writeFileSync(report, 'Sales in Cairo grew well. '.repeat(10));
    rememberFinished({
      id: 'r',
      task: 'write up the sales',
      result: `I read /x/y and saved it as ${report}.`,
    });
    const fromLast = (context: Partial<ToolContext> = {}) =>
      call(
        'video.make',
        { source: 'last', wait: false },
        { task: 'make a video of that report', ...context },
      );
    expect((await fromLast()).text).toContain('Made from the report sales.md.');

    const scopes = { apps: [], browser: false, files: false, folders: ['Music'] };
    const bounds = { scopes: { scopes, folderPaths: [api().host.app.paths.music] } };
    expect((await fromLast({ bounds })).text).toContain('There is nothing recent');
    const secret = dataPath('saved-logins.json');
    writeFileSync(secret, '[]');
    rememberFinished({ id: 'r', task: 'write them down', result: `Saved as ${secret}.` });
    expect((await fromLast()).text).toContain('There is nothing recent');
    const direct = await call(
      'video.make',
      { source: dataPath('server.env') },
      { task: 'a video of my keys' },
    );
    expect(direct.text).toMatch(/^FAILED: .* is off limits/);
  });

  test('knows all that was handed over: a table, a topic and pictures', async () => {
    const inHome = (name: string, content: string) => {
      const file = path.join(api().host.app.paths.home, name);
      writeFileSync(file, content);
      return file;
    };
    const source = inHome('cakes.csv', 'Name,Cakes\nSara,42\nOmar,31\n');
    const media = [inHome('fair.png', 'a picture')];
    const stalls = Array.from({ length: 40 }, (_, at) => `Stall ${at + 1} sold ${at + 50} jars of jam`);
    const made = await makeOne(
      { source, media, topic: ['Huda Salem organised the fair', ...stalls].join('\n') },
      'make a video of our fair with the photo, the table and whoever organised it',
    );
    expect(made.text).toContain('Made from the file cakes.csv and your file fair.png.');
    const plan = api().provider.chat.calls.findLast(isDirectorCall);
    for (const told of ['Sara', '42', 'Huda Salem', ...stalls, 'a1|image'])
      expect(plan?.user).toContain(told);
  });

  test('reads the request and the topic as they were written, and not as facts', async () => {
    const request =
      'make a video, 20 seconds each. No voice.\n| Stall | 2025 |\n| Jam | 40 |\n| Cakes | 52 |';
    const topic = 'The fair that Huda Salem organised, with its 2 stalls: jam, and cakes\n| Jam | 40 |';
    await makeOne({ topic, source: 'request' }, request);
    const { user = '' } = api().provider.chat.calls.findLast(isDirectorCall) ?? {};
    expect(user).toMatch(/^FACTS:\n\(none/);
    expect(user.endsWith(`\n\nTOPIC: ${topic}\n\nREQUEST: ${request}`)).toBe(true);
  });

  test('in incognito leaves nothing but the file', async () => {
    speak();
    answerPlans(api().provider, shortStoryboard({ vo: 'Listen to this' }));
    const { temp } = api().host.app.paths;
    setIncognito(true);
    const task = 'make a video about volcanoes with a voiceover';
    expect((await ended(call('video.make', { wait: true }, { task }))).file?.name).toBe('Volcanoes.mp4');
    expect((await ended(call('video.restyle', { color: '#00ff00', wait: true }))).ok).toBe(true);
    expect(existsSync(dataPath('videos'))).toBe(false);
    const clips = readdirSync(temp).filter((name) => name.includes('private-video-'));
    expect(clips).toHaveLength(1);
    expect(readdirSync(path.join(temp, clips[0] ?? ''))).toEqual(['vo-s1.wav', 'vo-s2.wav']);
    startVideoProjects();
    expect(readdirSync(temp)).not.toContain(clips[0]);
  });
});

describe('a look-up', () => {
  test('needs more than a few words, and names its sources', async () => {
    const closePage = vi.fn();
    const openPage = vi.fn(async () => ({ ok: true, text: '', page: 1 }));
    let text = `uid=1_2 ${'x'.repeat(200)}`;
    onTestFinished(
      lookUpBrowser.override({
        backgroundAvailability: async () => ({ ok: true }),
        openPage,
        readPage: async () => ({ ok: true, text }),
        closePage,
      }),
    );
    expect(await leanResearch('R&D')).toBeNull();
    text = `uid=1_0 RootWebArea "a.test" url="chrome-error://chromewebdata/"\n${'No such page. '.repeat(20)}`;
    expect(await leanResearch('R&D')).toBeNull();
    const links = Array.from({ length: 10 }, (_, at) => {
      const name = `${at} "big" ${'x'.repeat(20)}`;
      return `  uid=1_${at} link "${name}" url="https://a.test/${at}"\n    uid=2_${at} StaticText "${name}"`;
    });
    text = `## Latest page snapshot\n${links.join('\n')}`;
    expect(await leanResearch('R&D')).toEqual({
      text: Array.from({ length: 10 }, (_, at) => `${at} "big" ${'x'.repeat(20)}`).join('\n'),
      sources: Array.from({ length: 8 }, (_, at) => `https://a.test/${at}`),
      via: 'a web search',
    });
    expect(openPage).toHaveBeenCalledWith(expect.stringMatching(/\/html\/\?q=R%26D$/));
    expect(closePage).toHaveBeenCalledTimes(3);

    const made = await makeOne();
    expect(made.text).toContain('Made from a web search about volcanoes (8 sources).');
    expect(stored(idIn(made), 'research.json')).toMatchObject({ title: 'volcanoes', sources: { length: 8 } });
    const invited = await makeOne({ source: 'request' }, 'make a video: Lina is six on Friday, at Grandpa’s');
    expect(invited.text).toContain('Made from what you said.');
    expect(openPage).toHaveBeenCalledTimes(4);
  });
});

describe('a change', () => {
  test('during an export takes its place, under its card, and whoever waits gets the newer file', async () => {
    await makeOne();
    const first = await drawing(0);
    const waitsForFirst = call('video.export', {});
    const green = call('video.edit', { change: 'green', wait: true });
    const second = await drawing(1);
    expect(second.project.storyboard.style.seed).not.toBe(first.project.storyboard.style.seed);
    second.end();
    expect((await green).text).toMatch(/^Changed seed: .*\. Saved and verified: .*Volcanoes\.mp4$/m);
    expect((await waitsForFirst).file?.name).toBe('Volcanoes.mp4');
    expect(drawings).toHaveLength(2);
    const cards = () => agentDesk().runs.filter(({ task }) => task === 'Making your video: Volcanoes');
    await vi.waitUntil(() => cards()[0]?.phase === 'done');
    expect(cards()).toMatchObject([{ steps: [{ ok: true }], result: expect.stringContaining('is ready') }]);
  });

  test('of the shape during an export is one more video, which is saved after it', async () => {
    await makeOne();
    const first = await drawing(0);
    const square = call('video.export', { format: '1:1' });
    await vi.waitUntil(() => loadVideo(first.project.id)?.running?.next);
    expect(drawings).toHaveLength(1);
    first.end();
    expect((await ended(square, 1)).file?.name).toBe('Volcanoes (1x1).mp4');
  });

  test('by the run that saved it last takes the place of its file and card, unless the user has opened it', async () => {
    registerVideoIpc();
    const run = openCard({ phase: 'acting' });
    const inRun = async (tool: string, args: UnknownRecord) =>
      (await ended(call(tool, { wait: true, ...args }, { runId: run.view.id }))).file?.name;
    const ready = () =>
      agentDesk().runs.flatMap(({ phase, video }) => (phase === 'done' && video?.fileName) || []);
    const id = idIn(await ended(makeOne({ wait: true })));
    expect(await inRun('video.edit', { change: 'green' })).toBe('Volcanoes (2).mp4');
    expect(await inRun('video.edit', { change: 'blue' })).toBe('Volcanoes (2).mp4');
    expect(await inRun('video.export', { format: '1:1' })).toBe('Volcanoes (1x1).mp4');
    expect(await inRun('video.restyle', { color: '#00ff00' })).toBe('Volcanoes (1x1).mp4');
    expect(ready()).toEqual(['Volcanoes.mp4']);
    expect(foregroundRunId()).toBe(run.view.id);
    retire(run);
    await vi.waitUntil(() => ready().length > 2);
    expect(taskState.list({ active: true })).toEqual([]);
    expect(ready().toSorted()).toEqual(['Volcanoes (1x1).mp4', 'Volcanoes (2).mp4', 'Volcanoes.mp4']);

    await api().host.openPage().video.act('video', id, 'open');
    expect(await inRun('video.restyle', { color: '#0000ff' })).toBe('Volcanoes (1x1) (2).mp4');
  });

  test('that is a video made anew takes the place of the one that its run no longer wants', async () => {
    const run = openCard({ phase: 'acting' });
    const inRun = { runId: run.view.id };
    const again = (more: UnknownRecord) =>
      call('video.make', { topic: 'volcanoes', wait: true, ...more }, inRun);
    const first = await ended(again({}));
    const second = await ended(again({ instead_of: idIn(first) }));
    expect(second.file).toEqual(first.file);
    expect((await ended(again({}))).file?.name).toBe('Volcanoes (2).mp4');

    // One that is still being saved is stopped.
    const unwanted = await again({ wait: false });
    const stopped = await drawing(3);
    const last = await ended(again({ instead_of: idIn(unwanted) }), 4);
    expect(last.file?.name).toBe('Volcanoes (3).mp4');
    expect(loadVideo(stopped.project.id)?.status.state).toBe('cancelled');
    expect(agentDesk().runs.filter(({ video }) => video)).toHaveLength(3);
    retire(run);
  });

  test('of a picture file is in the video that is exported again, also while it is being saved', async () => {
    const picture = path.join(api().host.app.paths.pictures, 'clock.svg');
    const draw = (width: number) =>
      writeFileSync(picture, `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="90"/>`);
    draw(160);
    await makeOne({ media: [picture] });
    const first = await drawing(0);
    expect(first.project.assets).toMatchObject([{ width: 160 }]);
    // The clock of the files may lag a little behind.
    await vi.waitUntil(() => {
      draw(90);
      return statSync(picture).ctimeMs > (loadVideo(first.project.id)?.status.startedAt ?? Infinity);
    });
    const exported = await ended(call('video.export', {}), 1);
    expect(exported).toMatchObject({ ok: true, images: expect.any(Array) });
    expect(drawings[1]?.project.assets).toMatchObject([{ width: 90 }]);
  });

  test('of the length says when the scenes do not reach it', async () => {
    await makeOne();
    const { text } = await call('video.edit', { change: 'make it 40 seconds' });
    expect(text).toMatch(/^Changed target_sec: 40; .*; shorter than the 40s target/);
  });

  test('is not exported once the export was stopped, and can be later', async () => {
    const id = idIn(await makeOne());
    await drawing(0);
    const blue = call('video.restyle', { color: '#0000FF', wait: true });
    await drawing(1);
    stopExport(id);
    expect((await blue).text).toMatch(/^FAILED: New colour, but saving it failed: The export was stopped\./);
    expect((await call('video.status', {})).text).toBe(
      'Saving "Volcanoes" was stopped. video.export starts it again.',
    );
    const again = call('video.export', {});
    (await drawing(2)).end('failed');
    expect((await again).text).toBe('FAILED: the disk is full');
    expect((await call('video.status', {})).text).toContain(
      'could not be saved: the disk is full. video.export',
    );
  });

  test('in words keeps its pictures, its voice and the numbers that the user named, also after a restart', async () => {
    speak();
    const { chat } = api().provider;
    const picture = path.join(api().host.app.paths.pictures, 'office.png');
    writeFileSync(picture, Buffer.from('iVBORw0KGgo=', 'base64'));
    const storyboard = shortStoryboard({ vo: 'Listen to this' });
    const shown = {
      id: 's3',
      t: 'image_focus',
      p: 1,
      slots: { image: 'a1', caption: 'The office' },
      src: [],
    };
    const scenes = [...(Array.isArray(storyboard.scenes) ? storyboard.scenes : []), shown];
    answerPlans(api().provider, { ...storyboard, scenes });
    const task = 'make a reel with a voiceover from my photos';
    const id = idIn(await ended(call('video.make', { media: [picture] }, { task })));

    restart();
    chat.when(isPatchCall, {
      json: {
        ops: [
          { op: 'replace', path: '/scenes/1/slots/statement', value: 'It has 300 teams' },
          { op: 'replace', path: '/scenes/1/vo', value: 'Three hundred teams' },
        ],
      },
    });
    const edited = await ended(call('video.edit', { change: 'say that it has 300 teams', wait: true }));
    expect(edited.text).toMatch(
      /^Changed s2 vo: "Three hundred teams"; .*\. Saved and verified: .* \(2\)\.mp4$/m,
    );

    restart();
    const again = call('video.export', { id, format: '1:1' });
    const { project, timeline, audio } = await drawing(2);
    expect(project.storyboard.scenes).toMatchObject([
      { vo: 'Listen to this' },
      { vo: 'Three hundred teams', slots: { statement: 'It has 300 teams' } },
      { slots: { image: 'a1' } },
    ]);
    expect(project.assets).toMatchObject([{ path: picture }]);
    expect(timeline.scenes.map(({ vo }) => vo !== undefined)).toEqual([true, true, false]);
    expect([audio.voiceover, timeline.width, timeline.height]).toEqual([true, 1080, 1080]);
    expect(stored(id, 'state.json')).toMatchObject({ voClips: { s2: { text: 'Three hundred teams' } } });
    drawings[2]?.end();
    await again;
  });

  test('tells when a voice line could not be recorded', async () => {
    answerPlans(api().provider, shortStoryboard({ vo: 'Listen to this' }));
    const task = 'make a video about volcanoes with a voiceover';
    const made = await ended(call('video.make', { wait: true }, { task }));
    expect(agentDesk().runs[0]?.result).toMatch(/ s\)\. 2 voice lines could not be recorded\.$/);
    expect(made.ok).toBe(true);
    expect(made.text).toContain(
      'No voice reads it: 2 voice lines could not be recorded (no voice). Tell the user.',
    );
    // The next change tries again.
    speak();
    expect((await call('video.edit', { change: 'green' })).text).not.toContain('could not be recorded');
  });

  test('can give a video its voice, where the call that made it said nothing of one', async () => {
    speak();
    answerPlans(api().provider, shortStoryboard({ vo: 'Listen to this' }));
    expect((await makeOne()).text).toContain('It is silent');
    api().provider.chat.when(isPatchCall, {
      json: { ops: [{ op: 'add', path: '/scenes/0/vo', value: 'Listen to this' }] },
    });
    expect((await call('video.edit', { change: 'let us hear it too' })).text).toContain(
      "A woman's voice reads 1 line in it.",
    );
    // Another voice reads all of it anew.
    api().provider.chat.when(isPatchCall, {
      json: { ops: [{ op: 'add', path: '/meta/voice', value: { gender: 'male', speed: 0.1 } }] },
    });
    expect((await call('video.edit', { change: 'a man should read it, slowly' })).text).toContain(
      "A man's voice reads 1 line in it.",
    );
    expect(vi.mocked(readerClip).mock.lastCall).toEqual(['Listen to this', 'bm_george', 0.7]);
    expect((await makeOne({ voice: true })).text).toContain("A woman's voice reads 2 lines in it.");
    expect((await makeOne({ voice: false }, 'make a video about volcanoes, no voiceover')).text).toContain(
      'It is silent',
    );
  });

  test('that makes its music louder does so from the level that suits it', async () => {
    const calm = { ok: true, path: '/a.mp3', gainDb: -13 } as const;
    onTestFinished(pickVideoMusic.override(() => Promise.resolve(calm)));
    await makeOne({ music: true });
    expect((await drawing(0)).tracks).toMatchObject([{ gainDb: -13 }]);
    await call('video.edit', { music_db: 4 });
    expect((await drawing(1)).tracks).toMatchObject([{ gainDb: -9 }]);
  });

  test('keeps its music, unless it asks for another, and brings a song back by its title', async () => {
    const songs = ['Paper Boats', 'Lanterns'];
    const pick = vi.fn(() =>
      Promise.resolve({ ok: true, path: `/${songs[0]}.mp3`, title: songs.shift() } as const),
    );
    onTestFinished(pickVideoMusic.override(pick));
    const id = idIn(await makeOne({ music: true }));
    const edited = async (answer: Record<string, unknown>) => {
      api().provider.chat.when(isPatchCall, { json: { ops: [], ...answer } });
      const { text } = await call('video.edit', { change: 'as I said' });
      return [loadVideo(id)?.music?.title, /(?:Its music is "|Chose music: )([\w ]+)/.exec(text)?.[1]];
    };
    const own = path.join(api().host.app.paths.music, 'Our song.mp3');
    writeFileSync(own, 'sound');
    const ops = [{ op: 'replace', path: '/scenes/1/slots/statement', value: 'They grow' }];
    const titles = ['Paper Boats', 'Lanterns', 'Paper Boats', 'Our song', undefined];
    expect([
      await edited({ ops }),
      await edited({ music: 'something calmer' }),
      await edited({ music: 'paper boats' }),
      await edited({ music: own }),
      await edited({ music: false }),
    ]).toEqual(titles.map((title) => [title, title]));
    await edited({ music: 'lanterns', music_db: -8 });
    await edited({ music_db: 2 });
    expect(loadVideo(id)?.music).toMatchObject({ title: 'Lanterns', louderDb: -6 });
    expect(pick).toHaveBeenCalledTimes(2);
  });

  test('that gives it a voice makes its music quieter, and last as long as the video now does', async () => {
    const pick = { ok: true, path: '/a.mp3', gainDb: -8, startSec: 30 } as const;
    onTestFinished(pickVideoMusic.override(() => Promise.resolve(pick)));
    await makeOne({ music: true });
    expect((await drawing(0)).tracks).toMatchObject([{ gainDb: -8, offsetSec: 30 }]);
    vi.mocked(readerClip).mockResolvedValue({ wav: Buffer.alloc(44).toString('base64'), seconds: 12 });
    api().provider.chat.when(isPatchCall, {
      json: { ops: [{ op: 'add', path: '/scenes/0/vo', value: 'Listen to this' }] },
    });
    await call('video.edit', { change: 'let us hear it too' });
    const [track] = (await drawing(1)).tracks ?? [];
    expect(track).toMatchObject({ gainDb: -20 });
    expect(track?.offsetSec).toBeLessThan(24);
  });

  test('that fails, or needs an answer, changes nothing, and its words stay out of the log', async () => {
    const lines = consoleLines();
    const id = idIn(await makeOne());
    const { chat } = api().provider;
    chat.when(isPatchCall, { json: { ask: 'Which scene?' } });
    expect((await call('video.edit', { change: 'make my secret scene better' })).text).toBe(
      'The change needs one answer first. Ask the user exactly this: Which scene?',
    );
    chat.when(isPatchCall, { json: { ops: [], not_done: ['falling snow'] } });
    expect((await call('video.edit', { change: 'let it snow' })).text).toBe(
      'FAILED: nothing was changed. Not done: falling snow. Tell the user.',
    );
    chat.when(isPatchCall, 'Hm.');
    expect((await call('video.edit', { change: 'mention the secret merger' })).text).toBe(
      'FAILED: That change could not be made this time.',
    );
    expect(lines.join('\n')).toContain('a change of 25 characters failed');
    expect(lines.join('\n')).not.toContain('secret');
    expect(stored(id, 'state.json')).toMatchObject({ version: 1 });
  });

  test('that names no video goes to the last one that was planned', async () => {
    const id = idIn(await makeOne());
    const damaged = path.join(api().host.app.paths.documents, 'report.pdf');
    writeFileSync(damaged, 'no document');
    expect((await makeOne({ source: damaged })).text).toContain('The video could not be planned this time.');
    expect((await call('video.status', {})).text).toContain('The video could not be planned');
    expect((await call('video.restyle', { mode: 'light' })).ok).toBe(true);
    expect(stored(id, 'state.json')).toMatchObject({ version: 2 });
  });

  test.each([
    ['video.restyle', { style: 'neon' }, '"style" is one of glossy_grid, midnight'],
    ['video.restyle', { color: 'red' }, 'give "style", "mode" or "color"'],
    ['video.export', { format: 'square' }, '"format" is 9:16, 16:9, 1:1, 4:5 or WIDTHxHEIGHT.'],
  ])('%s refuses %j', async (tool, args, why) => {
    await makeOne();
    expect((await call(tool, args)).text).toContain(`FAILED [BAD_ARGS]: ${why}`);
  });

  test('of the look offers the old one again, and counts', async () => {
    const id = idIn(await makeOne());
    expect((await call('video.restyle', { style: 'warm_story' })).text).toMatch(
      /^Style changed to warm_story\./,
    );
    expect(stored(id, 'project.json').storyboard).toMatchObject({
      style: { preset: 'warm_story', mode: 'light', alts: expect.arrayContaining(['midnight']) },
    });
    expect(stored(id, 'telemetry.json')).toMatchObject({ restyles: 1 });
    expect(stored(id, 'state.json')).toMatchObject({ version: 2 });
  });
});

describe('after a restart', () => {
  test('an export that was cut off is ready to go on, and damaged projects say so', async () => {
    const id = idIn(await makeOne());
    const file = path.join(projectDir(id), 'state.json');
    const state = stored(id, 'state.json');
    writeFileSync(
      file,
      JSON.stringify({ ...state, status: { ...asRecord(state.status), state: 'rendering' } }),
    );
    // A plan that never ended is newer, and nothing to work on.
    mkdirSync(projectDir('vunfinished'));
    utimesSync(projectDir('vunfinished'), new Date(), new Date(Date.now() + 60_000));
    restart();
    expect((await call('video.status', {})).text).toBe(
      '"Volcanoes" is planned and not saved yet; video.export saves it.',
    );
    const exported = call('video.export', {});
    (await drawing(1)).end();
    expect((await exported).ok).toBe(true);

    for (const name of ['project.json', 'project.json.bak'])
      writeFileSync(path.join(projectDir(id), name), '{"id":');
    restart();
    expect((await call('video.status', { id })).text).toBe('There is no such video.');
    expect(readdirSync(projectDir(id)).join()).toContain('project.json.damaged-');
    expect((await call('video.status', { id: '../../etc' })).text).toBe('There are no videos yet.');
    expect(() => projectDir('No Such')).toThrow('not a video id: No Such');
  });
});

test('a video for a routine is announced when it is ready', async () => {
  const routine = openCard({ taskId: 'weekly', phase: 'acting' });
  const report = path.join(api().host.app.paths.documents, 'sales.md');
  const picture = path.join(api().host.app.paths.pictures, 'office.png');
  for (const file of [report, picture]) writeFileSync(file, 'Sales in Cairo grew well. '.repeat(10));
  const context = { task: 'make the weekly video', runId: routine.view.id };
  const made = await call('video.make', { media: [picture, report], wait: false }, context);
  expect(made.text).toContain('Made from the file sales.md and your file office.png.');
  expect(made.text).toContain('the user gets a notification when it is ready.');
  drawings[0]?.end();
  await vi.waitUntil(() => agentDesk().runs.some(({ video }) => video?.fileName));
  expect(api().host.notifications.shown).toEqual([]);
  retire(routine);
  const notice = await vi.waitUntil(() => api().host.notifications.shown[0]);
  expect(notice).toMatchObject({ title: 'Your video is ready', body: 'Volcanoes' });
  notice.onClick?.();
  expect(api().host.shell.openedPaths).toEqual([expect.stringContaining('Volcanoes.mp4')]);
});

test('a video that its run has made another one of has no card of its own', async () => {
  const run = openCard({ phase: 'acting' });
  const make = (media: readonly string[] = []) =>
    ended(
      call('video.make', { media, wait: true }, { task: 'make a video about volcanoes', runId: run.view.id }),
    );
  const { file } = await make();
  await make([file?.path ?? '']);
  retire(run);
  const ready = () =>
    agentDesk().runs.flatMap(({ phase, video }) => (phase === 'done' && video?.fileName) || []);
  await vi.waitUntil(() => ready().length > 0 && taskState.list({ active: true }).length === 0);
  expect(ready()).toEqual(['Volcanoes (2).mp4']);
});

test('two videos that begin at once get two projects', async () => {
  vi.setSystemTime(Date.now());
  onTestFinished(() => void vi.useRealTimers());
  const made = await Promise.all([makeOne(), makeOne()]);
  expect(new Set(made.map(idIn)).size).toBe(2);
  expect(api().provider.chat.calls.filter(isDirectorCall)).toHaveLength(2);
});
