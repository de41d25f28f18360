// The model's side of planning a video, for the scripted provider.
import type { UnknownRecord } from '../../../src/shared/basics/records.ts';
import type { ChatCall, ScriptedProvider } from '../local-api/scripted-provider.ts';

export const isDirectorCall = ({ system }: ChatCall) => system.startsWith('You direct short videos');
export const isPatchCall = ({ system }: ChatCall) => system.startsWith('You change a finished storyboard');

/**
 * Two short scenes in a small format. `more` is laid over each. Both name their accent: whether a scene finds one of its own
 * depends on its layout, which the project's id decides.
 */
export function shortStoryboard(more: UnknownRecord = {}): UnknownRecord {
  return {
    v: 1,
    meta: { title: 'Volcanoes', lang: 'en', format: '360x640', target_sec: 5 },
    style: { preset: 'midnight', mode: 'dark', seed: '#2f6bff', energy: 2 },
    scenes: [
      { id: 's1', t: 'hook_headline', slots: { headline: 'Why they erupt', accent: 'erupt' } },
      { id: 's2', t: 'insight', slots: { statement: 'Gas pushes the rock up', accent: 'rock' } },
    ].map((scene) => ({ ...scene, p: 1, src: [], ...more })),
  };
}

/** Answers every plan, however often one is asked for. */
export function answerPlans({ chat }: ScriptedProvider, storyboard = shortStoryboard()): void {
  chat.when(isDirectorCall, { json: storyboard });
}
