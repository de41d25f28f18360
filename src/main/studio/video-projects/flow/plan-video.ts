// From a source to a planned project: its facts, its storyboard, and the record of how it was planned.
import { join } from 'node:path';
import type { BrandKit } from '../../../../shared/video/brand-kit.ts';
import type { Fact } from '../../../../shared/video/fact.ts';
import type { VideoAsset, VideoProject } from '../../../../shared/video/project.ts';
import type { Timeline } from '../../../../shared/video/timeline.ts';
import { writeFileAtomic } from '../../../core/store/atomic-file.ts';
import { factLine } from '../../video/facts/fact-lines.ts';
import { factsFromText } from '../../video/facts/from-text.ts';
import { createTelemetry, noteVideo, type VideoTelemetry } from '../../video/model/telemetry.ts';
import { direct, type DirectOptions } from '../../video/plan/direct.ts';
import { buildFacts, type VideoInput } from '../../video/sources/build-facts.ts';
import type { Issue } from '../../video/storyboard/issue.ts';
import { findFaces, hearClips } from './know-clips.ts';

export interface PlanOptions extends Pick<DirectOptions, 'request' | 'topic' | 'env' | 'ask' | 'signal'> {
  projectId: string;
  brand: BrandKit | null;
  /** The project's folder. */
  dir: string;
  /** What was handed over beside the input. */
  beside?: readonly VideoInput[];
  /** Told how many scenes have been written. */
  onScene?: (count: number) => void;
}

export interface PlannedProject {
  project: VideoProject;
  timeline: Timeline;
  issues: Issue[];
  /** What was planned and is not shown. */
  leftOut: string[];
  /** What the checks added. */
  rearranged: string[];
  telemetry: VideoTelemetry;
  /** In milliseconds from the start. */
  timings: { factsMs: number; firstSceneMs: number | null; planMs: number };
}

/** What is said in a clip carries a figure as well as a text does. The plan is told of it beside the clip. */
function withWhatIsSaid(facts: readonly Fact[], assets: readonly VideoAsset[]): Fact[] {
  const said = assets.flatMap(({ words = [] }) => factsFromText(words.map(({ text }) => text).join(' ')));
  return [...facts, ...said.map((fact, at) => ({ ...fact, id: `f${facts.length + at + 1}` }))];
}

/** Throws a sentence for the log when no plan can be made. */
export async function planVideo(input: VideoInput, options: PlanOptions): Promise<PlannedProject> {
  const { request, topic, env, brand, projectId, dir, beside, ask, signal, onScene } = options;
  const createdAt = Date.now();
  const telemetry = createTelemetry(projectId, env.targetSec ?? 0);
  const sinceStart = () => Date.now() - createdAt;
  const built = await buildFacts(input, { beside, ask, signal, telemetry });
  const assets = await hearClips(built.assets, signal);
  const facts = { ...built, assets, facts: withWhatIsSaid(built.facts, assets) };
  const factsMs = sinceStart();
  // While the plan is written there is time for it.
  const known = findFaces(assets, signal);
  let firstSceneMs: number | null = null;
  const { storyboard, timeline, issues, leftOut, rearranged } = await direct(facts, {
    request,
    topic,
    env,
    brand,
    projectId,
    ask,
    signal,
    telemetry,
    onScene(_scene, index) {
      firstSceneMs ??= sinceStart();
      telemetry.firstPreviewMs = firstSceneMs;
      onScene?.(index + 1);
    },
  });
  const { source } = facts;
  const project = {
    id: projectId,
    createdAt,
    request,
    storyboard,
    facts: facts.facts,
    assets: await known,
    source,
    brand,
    dir,
  };
  const timings = { factsMs, firstSceneMs, planMs: sinceStart() };
  return { project, timeline, issues, leftOut, rearranged, telemetry, timings };
}

/** How the video was first planned, for whoever looks into it. Nothing reads these files back. */
export function writeProject({ project, timeline, issues, telemetry }: PlannedProject): void {
  const { dir, storyboard, facts } = project;
  const records = { 'storyboard.json': storyboard, 'timeline.json': timeline, 'issues.json': issues };
  for (const [name, record] of Object.entries(records))
    writeFileAtomic(join(dir, name), JSON.stringify(record, null, 2));
  writeFileAtomic(join(dir, 'facts.txt'), facts.map(factLine).join('\n'));
  noteVideo(dir, telemetry);
}
