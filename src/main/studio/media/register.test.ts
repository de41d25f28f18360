import { expect, it, onTestFinished } from 'vitest';
import { useFakeHost } from '../../../../test/support/fake-host/use-fake-host.ts';
import { scopeRefusal } from '../../agent/safety/scope-check.ts';
import { registerMedia } from './register.ts';

// The paths are those of the system that the tests run on.
useFakeHost({ os: process.platform });

it('keeps a named agent to its folders, and out of the browser when that is not for it', () => {
  onTestFinished(registerMedia());
  const scopes = { folders: [], apps: [], files: false, browser: false };
  const refusal = (tool: string, args = {}) => scopeRefusal(scopes, ['/work/mine'], tool, args);
  expect(['youtube.transcript', 'clip.transcribe'].map((tool) => refusal(tool))).toEqual([
    'youtube.transcript: this agent may not use the browser.',
    'clip.transcribe: this agent may not use the browser.',
  ]);
  const mine = { pdf: '/work/mine/a.pdf' };
  expect(refusal('pdf.images', mine)).toBeNull();
  for (const key of ['pdf', 'with', 'replacement', 'picture', 'out'])
    expect(refusal('pdf.images', { ...mine, [key]: '/work/other' }), key).toContain('is outside');
  for (const key of ['path', 'video', 'file'])
    expect(refusal('video.frames', { [key]: '/work/other/a.mp4' }), key).toContain('is outside');
});
