import { writeFileSync } from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import type { VideoAsset, VideoProject } from '../../../shared/video/project.ts';
import { fitTimeline } from '../video/timing/fit-timeline.ts';
import { validateSchema } from '../video/storyboard/schema.ts';
import { grantedFile, revokeMedia } from './media/grants.ts';
import { storyboardRequest } from './render-video.ts';
import { voiceStartSec } from './spoken-words.ts';

const host = useFakeHost();

const projectOf = (own: Pick<VideoProject, 'storyboard' | 'assets' | 'brand'>): VideoProject => ({
  id: 'v1234567',
  createdAt: 0,
  request: '',
  facts: [],
  source: { kind: 'prompt', digested: false },
  dir: '',
  ...own,
});

it('grants the user’s own pictures, brings the logo along, and places the voices and the sound of clips', () => {
  const logo = path.join(host().app.paths.pictures, 'logo.png');
  writeFileSync(logo, 'a picture');
  const asset = { kind: 'image' as const, label: '' };
  const assets = [
    { ...asset, id: 'a1', path: logo },
    { ...asset, id: 'a2', path: 'HTTPS://example.com/a.png' },
    { ...asset, id: 'a3', kind: 'video' as const, path: logo },
  ];
  const scenes = [
    { id: 's1', t: 'hook_headline', slots: { headline: 'Why now?' } },
    { id: 's2', t: 'stat', slots: { value: 42, label: 'things to see' } },
    { id: 's3', t: 'clip', slots: { video: 'a3', from: 2, to: 5 } },
  ];
  const { storyboard } = validateSchema({ scenes }, { assets });
  const voClips = new Map([['s2', { path: '/voices/s2.wav', durSec: 2 }]]);
  const timeline = fitTimeline(storyboard, { projectId: 'v1', voClips });
  const project = projectOf({ storyboard, assets, brand: { logo } });
  const audio = { sfx: true, voiceover: true };
  const request = storyboardRequest({ project, timeline, outPath: '/out.mp4', audio });
  const [grant = ''] = request.grants ?? [];
  expect(request.payload).toMatchObject({
    assetUrls: { a1: grant },
    project: { brand: { logo: `data:image/png;base64,${Buffer.from('a picture').toString('base64')}` } },
  });
  expect(grantedFile(grant.split('/').at(-1) ?? '')).toBe(logo);
  expect(request.audio?.voice).toEqual([
    { at: voiceStartSec(timeline.scenes[1] ?? { start: 0, crossIn: 0 }, 30), path: '/voices/s2.wav' },
  ]);
  const { start = 0 } = timeline.scenes[2] ?? {};
  expect(request.audio?.sources).toEqual([{ key: 'a3', path: logo, maySkip: true }]);
  expect(request.audio?.segments).toEqual([
    { key: 'a3', at: start / 30, from: 2, to: 5, dialog: false, plain: false, fadeMs: 500, fadeOutMs: 200 },
  ]);
  // Without a voice-over, music goes down where somebody speaks in a clip: here from its third second on.
  const heard = (words?: VideoAsset['words']) => {
    const heardAssets = assets.map((asset) => (asset.id === 'a3' ? { ...asset, words } : asset));
    const video = { project: { ...project, assets: heardAssets }, timeline, outPath: '/out.mp4' };
    const made = storyboardRequest({ ...video, audio: { sfx: true, voiceover: false } });
    revokeMedia(made.grants ?? []);
    // Its voice is brought to the level of the others.
    expect(made.audio?.sources?.[0]?.least !== undefined).toBe(Boolean(words?.length));
    return made.audio?.speech?.map((span) => span.map((second) => second - start / 30));
  };
  const said = [1000, 3000, 3400].map((s) => ({ text: 'word', s, e: s + 300 }));
  expect(heard(said)).toEqual([[expect.closeTo(1), expect.closeTo(1.7)]]);
  expect(heard([])).toEqual([]);
  expect(heard()).toEqual([[expect.closeTo(0), expect.closeTo(3)]]);
  // A clip may be without its own sound, or louder than the others.
  const soundOf = (volume: number, voiceover: boolean) => {
    const own = storyboard.scenes.map((scene) => ({ ...scene, slots: { ...scene.slots, volume } }));
    const video = { project: { ...project, storyboard: { ...storyboard, scenes: own } }, timeline };
    return storyboardRequest({ ...video, outPath: '/out.mp4', audio: { sfx: true, voiceover } }).audio;
  };
  expect(soundOf(0, false)).toMatchObject({ sources: [], segments: [] });
  expect(soundOf(2, false)?.sources?.[0]?.parts).toEqual([
    { start: start / 30, end: start / 30 + 3, gain: 2 },
  ]);
  expect(soundOf(0.5, true)?.segments?.[0]?.gain).toBe(0.5);
  expect(voiceStartSec({ start: 30, crossIn: 15 }, 30)).toBeCloseTo(38 / 30);
  expect(voiceStartSec({ start: 30, crossIn: 3 }, 30)).toBeCloseTo(1.1);
  revokeMedia(request.grants ?? []);
});

it('writes what is said below the picture, by a voice and in the part of a clip that is played', () => {
  const words = ['It', 'is', 'late.', 'Good', 'night.'].map((text, at) => ({
    text,
    s: 1000 * at,
    e: 1000 * at + 400,
  }));
  const assets = [{ id: 'a1', kind: 'video' as const, label: '', path: '/clip.mp4', durationSec: 5, words }];
  const scenes = [
    { id: 's1', t: 'clip', slots: { video: 'a1', from: 1, to: 90 } },
    { id: 's2', t: 'title_card', slots: { title: 'Bye' }, vo: 'See you.' },
  ];
  const { storyboard } = validateSchema({ meta: { subtitles: true }, scenes }, { assets, voiceover: true });
  const voClips = new Map([['s2', { path: '/voices/s2.wav', durSec: 1 }]]);
  const timeline = fitTimeline(storyboard, { projectId: 'v1', voClips });
  const project = projectOf({ storyboard, assets, brand: null });
  const { payload, grants = [] } = storyboardRequest({
    project,
    timeline,
    outPath: '/out.mp4',
    audio: { sfx: false, voiceover: true },
  });
  revokeMedia(grants);
  expect(payload).toMatchObject({
    subtitles: [
      { text: 'Is late.', startMs: 0 },
      { text: 'Good night.', startMs: 2000 },
      { text: 'See you.', startMs: expect.closeTo(3767, 0) },
    ],
  });
});
