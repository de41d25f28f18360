import { expect, test } from 'vitest';
import { resolveIconName } from '../../../../shared/video/icons/icon-names.ts';
import { PRESET_IDS } from '../../../../shared/video/storyboard.ts';
import { shippedPrompts } from '../../../../../test/support/prompts.ts';
import { renderCatalog } from '../../../../../test/support/video/scene-catalogue.ts';
import { replacePlaceholders, writeReference } from '../../../core/routes/server-prompts.ts';
import { runValidators } from '../checks/validators.ts';
import { parseFactLines } from '../facts/fact-lines.ts';
import { estimateTokens } from '../facts/fact-lists.ts';
import { validateSchema } from '../storyboard/schema.ts';
import { fitTimeline } from '../timing/fit-timeline.ts';
import { CAPS } from './ask.ts';
import { assetsBlock, directorSystem, directorUser, envLine } from './prompts.ts';

const prompts = shippedPrompts();
const core = prompts.get('video-core@6') ?? '';
const answer: unknown = JSON.parse(core.split('\n').findLast((line) => line.startsWith('{')) ?? '');

test('the catalogue that the model reads is that of the templates', () => {
  expect(prompts.get('video-catalog@8')).toBe(renderCatalog());
  const [, icons = ''] = /These exist: ([^.]+)\./.exec(core) ?? [];
  expect(icons.split(', ').filter((name) => !resolveIconName(name))).toEqual([]);
  const styles = prompts.get('video-styles@2') ?? '';
  for (const named of PRESET_IDS) expect(styles).toContain(named);
});

test('the example that the model follows is a storyboard without a fault', () => {
  const facts = parseFactLines(core);
  const { storyboard, errors } = validateSchema(answer);
  expect(errors).toEqual([]);
  const checked = runValidators(storyboard, facts);
  expect(checked.issues).toEqual([]);
  expect(checked.storyboard).toEqual(answer);
  expect(fitTimeline(storyboard, { projectId: 'v1' }).notes).toEqual([]);
});

test('an answer in that form has room for a part of a long video', () => {
  const scenes = checkedScenes();
  const perScene = estimateTokens(JSON.stringify(scenes)) / scenes.length;
  expect(26 * perScene).toBeLessThan(CAPS.director * 1.1);
  const system = replacePlaceholders(
    directorSystem(),
    (reference, placeholder) => prompts.get(writeReference(reference)) ?? placeholder,
  );
  expect(system).not.toContain('<<');
  expect(estimateTokens(system)).toBeLessThan(6000);
});

function checkedScenes() {
  return validateSchema(answer).storyboard.scenes;
}

test('a request has its blocks in order, and leaves out those that are empty', () => {
  const assets = [
    {
      id: 'a1',
      kind: 'video',
      path: '/c.mp4',
      label: 'My|clip\nhere',
      durationSec: 12.6,
      words: ['Thank', 'you.', 'Bye.'].map((text, at) => ({ text, s: 1000 * at, e: 1000 * at + 500 })),
    },
    {
      id: 'a2',
      kind: 'image',
      path: '/p.png',
      label: 'Chart',
      width: 800,
      height: 600,
      taken: '2026-08-14 10:02',
    },
    { id: 'a3', kind: 'image', path: '/q.png', label: 'Old' },
  ] as const;
  expect(assetsBlock(assets)).toBe(
    'a1|video|13s|My clip here|says 0.0-1.5 "Thank you." 2.0-2.5 "Bye."\na2|image|800x600|Chart|taken 2026-08-14 10:02\na3|image|?|Old',
  );
  expect(envLine({})).toBe('ENV: destination=unknown, lang=en, voiceover=off, default_format=9:16');
  const part = { index: 2, total: 3, earlier: ['Why "now"', 'Who'] };
  expect(envLine({ destination: 'my, channel', voiceover: true, scenes: 25.7, part })).toBe(
    `ENV: destination=my_channel, lang=en, voiceover=on, default_format=9:16, scenes≈26, part=2/3, earlier_parts="Why 'now' / Who"`,
  );
  const blocks = {
    brandLine: '',
    avoid: [],
    factsText: ' ',
    assets: [],
    env: {},
    request: ' a  video\n\n of two lines ',
  };
  expect(directorUser(blocks).split('\n\n')).toEqual([
    'FACTS:\n(none: show only what you are told below)',
    envLine({}),
    'REQUEST: a video\nof two lines',
  ]);
  const long = 'Show each of the forty lamps. '.repeat(60).trim();
  expect(directorUser({ ...blocks, request: long })).toMatch(new RegExp(`REQUEST: ${long}$`));
  expect(directorUser({ ...blocks, request: long.repeat(10) })).toMatch(
    /forty lamps\. \[What follows did not fit\. Say so in `not_done`\.\]$/,
  );
  const all = { ...blocks, brandLine: 'BRAND: mode=dark', avoid: ['cheap', 'free'], assets };
  expect(directorUser(all)).toMatch(/^BRAND: mode=dark\n\nAVOID: cheap, free\n\nFACTS:[^]*\n\nASSETS:\na1\|/);
});
