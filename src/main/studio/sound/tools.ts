// The agent's tools for sound and music. What does the work is loaded when one is first called.
import { onFile, quoting } from '../../../shared/agent/step-words.ts';
import { pathsAmong } from '../../../shared/agent/tool-facts.ts';
import { MINUTE_MS } from '../../../shared/basics/time.ts';
import { ONLY_READS, unverified } from '../../agent/reasoning/goal/coverage.ts';
import { KEEPS_TO_ITSELF, type Tool } from '../../agent/tools/tool.ts';
import { serverPrompt } from '../../core/routes/server-prompts.ts';
import { loadedRun } from '../footage/tools/loaded-run.ts';

/** These may open a recording, which is heard as a whole, and play it to see it move. */
const OPENS_VIDEOS_MS = 20 * MINUTE_MS;

/** `path` also stands for files that no call names, which are held to the same limits: an edit's, and the user's sounds. */
const READS = { lane: 'quiet', actionClass: 'read', verifier: ONLY_READS, ...KEEPS_TO_ITSELF } as const;

const finding = () => import('./tools/find-tools.ts');
const editing = () => import('./tools/edit-tools.ts');
const measuring = () => import('./tools/measure-tools.ts');

export const soundToolSpecs: readonly Tool[] = [
  {
    name: 'sound.find',
    summary: serverPrompt('tool.sound.find', 1),
    args: '{ "what": "heavy wooden door slam", "kind"?: "sfx", "moment"?: "impact", "seconds"?: 1.5, "bpm"?: 140, "key"?: "F minor", "where"?: "anywhere", "under_speech"?: true, "commercial"?: true }',
    step: quoting('look for the sound "{name}"', 'look for a sound', 'what'),
    ...READS,
    paths: ['path'],
    run: loadedRun('sound.find', async () => (await finding()).runFind),
  },
  {
    name: 'sound.spot',
    summary: serverPrompt('tool.sound.spot', 1),
    args: String.raw`{ "id"?: "f…", "media"?: ["C:\\Users\\me\\Videos\\talk.mp4"], "look"?: true }`,
    step: 'find where your video wants sound',
    ...READS,
    timeoutMs: OPENS_VIDEOS_MS,
    paths: pathsAmong('media', 'path'),
    run: loadedRun('sound.spot', async () => (await editing()).runSpot),
  },
  {
    name: 'sound.music',
    summary: serverPrompt('tool.sound.music', 1),
    args: '{ "for"?: "f… or a video path", "what"?: "hopeful but tense, piano", "seconds"?: 45, "climax"?: "0:32", "where"?: "anywhere", "under_speech"?: true }',
    step: 'choose music',
    ...READS,
    timeoutMs: OPENS_VIDEOS_MS,
    paths: pathsAmong('for', 'path'),
    run: loadedRun('sound.music', async () => (await editing()).runMusic),
  },
  {
    name: 'sound.like',
    summary: serverPrompt('tool.sound.like', 1),
    args: String.raw`{ "path"?: "C:\\Users\\me\\Sounds\\hit.wav", "url"?: "https://…/preview.mp3", "kind"?: "oneshot", "same_key"?: true }`,
    step: 'find similar sounds',
    ...READS,
    paths: ['path'],
    run: loadedRun('sound.like', async () => (await measuring()).runLike),
  },
  {
    name: 'sound.measure',
    summary: serverPrompt('tool.sound.measure', 1),
    args: String.raw`{ "path"?: "C:\\Users\\me\\Sounds\\hit.wav", "url"?: "https://…/preview.mp3" }`,
    step: 'measure a sound',
    ...READS,
    paths: ['path'],
    run: loadedRun('sound.measure', async () => (await measuring()).runMeasure),
  },
  {
    name: 'sound.check',
    summary: serverPrompt('tool.sound.check', 1),
    args: String.raw`{ "path": "C:\\Users\\me\\Sounds\\hit.wav", "target"?: "youtube", "under_voice"?: true, "premaster"?: true }`,
    step: onFile('check the mix of "{name}"', 'check the mix of a file'),
    counts: null,
    ...READS,
    paths: ['path'],
    run: loadedRun('sound.check', async () => (await measuring()).runCheck),
  },
  {
    name: 'sound.library',
    summary: serverPrompt('tool.sound.library', 1),
    args: String.raw`{ "add"?: "D:\\SFX", "remove"?: "D:\\Old", "scan"?: true, "services"?: ["epidemic", "splice"] }`,
    step: 'look after your sound folders',
    ...READS,
    actionClass: 'write',
    verifier: unverified('it changes which folders and services are searched, and touches no file'),
    paths: ['add', 'remove'],
    run: loadedRun('sound.library', async () => (await finding()).runLibrary),
  },
];
