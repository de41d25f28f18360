// Planning runs when a video is asked for. Until then, it only listens for the reports that the agent writes.
import { toolWrapper } from '../../agent/tools/registry.ts';
import { brandColour } from '../../abilities/writing/design/brand-colour.ts';
import { loadBrandKit } from './brand/brand-kit.ts';
import { stopFactsWorker } from './reading/facts-worker.ts';
import { withResearchSidecar } from './sources/report-sidecars.ts';

export function registerVideo(): void {
  toolWrapper.fill(withResearchSidecar);
  brandColour.fill(() => loadBrandKit()?.seed);
}

export function stopVideo(): void {
  stopFactsWorker();
}
