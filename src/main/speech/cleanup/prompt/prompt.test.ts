import { describe, expect, it } from 'vitest';
import { forRoute } from '../../../core/routes/server-prompts.ts';
import { buildContextInstructions, buildRecognizerPrompt, topicFromTitle } from './context.ts';
import { correctionPrompt } from './correction-prompt.ts';
import { knownTermsFor } from './known-terms.ts';
import { type FocusedPlace, resolveFormatMode, resolveStyle } from './style.ts';

const place = (more: Partial<FocusedPlace>): FocusedPlace => ({
  process: '',
  title: '',
  fieldName: '',
  kind: 'unknown',
  ...more,
});
const shorthand = (prompt: string) =>
  forRoute(prompt).replace(/<<dorvane:prompt:cleanup-([a-z-]+)@\d+>>/g, '$1');

describe('the brief', () => {
  it('holds only the blocks that the text needs', () => {
    expect(shorthand(correctionPrompt('prose', '', '', 'hello'))).toBe('compact\n\nformat-prose');
    expect(shorthand(correctionPrompt('email'))).toBe('full\n\nformat-email');
    expect(shorthand(correctionPrompt('numbered', 'as a list', 'RULES', 'clode ،'))).toMatch(
      /^compact\n\nKnown terms.*\n- Claude\n\nformat-numbered\n\nRULES\n\narabic\n\nThe speaker asked .*\("as a list"\)/,
    );
  });

  it('names the terms that the text seems to hold', () => {
    expect(knownTermsFor('my api returns json')).toEqual(['Written exactly as: API, JSON.']);
    expect(knownTermsFor('grok, dor vane and GBT-o.s.s')).toHaveLength(3);
    expect(knownTermsFor('how did he react to the python')).toEqual([]);
  });
});

describe('the style', () => {
  const defaults = {
    'VS Code': 'code',
    Notion: 'bullets',
    'Notion Mail': 'email',
    X: 'caption',
    Odd: 'sonnet',
  };

  it.each([
    [{ process: 'Code', title: 'main.ts - app' }, 'code'],
    [{ process: 'Code', title: 'main.ts - README.md' }, 'code'],
    [{ process: 'Code', title: '● docs/README.md (Working Tree) - app' }, 'prose'],
    [{ process: 'Code', fieldName: 'Ask Copilot' }, 'prose'],
    [{ process: 'chrome', title: 'Inbox | Notion Mail' }, 'email'],
    [{ process: 'X', title: 'X' }, 'prose'],
    [{ process: 'Odd' }, 'prose'],
  ])('of %j is %s', (focus, mode) => {
    expect(resolveFormatMode(place(focus), defaults)).toBe(mode);
  });

  it('takes the tone that the user chose for that kind of application', () => {
    const settings = { activeStylePreset: { email: 'formal' }, formatDefaults: {} } as const;
    expect(resolveStyle(place({ kind: 'email' }), settings).instruction).toContain('professional register');
    expect(resolveStyle(null, settings)).toMatchObject({
      appContext: 'other',
      tone: 'casual',
      formatMode: 'prose',
    });
  });
});

describe('the context', () => {
  it('tells the place, the tone and the previous dictation', () => {
    const focus = place({
      process: 'msedge',
      fieldName: 'Reply',
      title: 'Budget and 3 more pages - Work - Microsoft Edge',
      kind: 'browser',
    });
    expect(
      buildContextInstructions(focus, [{ correctedText: 'x'.repeat(250) }], 'Be brief.').split('\n- '),
    ).toEqual([
      '\n\nContext:',
      'The text will be typed into the app "msedge", in the field "Reply".',
      expect.stringContaining('is "Budget" —'),
      'The text is going into a web page field.',
      'Be brief.',
      expect.stringContaining(`"${'x'.repeat(197)}…"`),
    ]);
    expect(buildContextInstructions(place({ title: 'Google Chrome' }), [])).toBe('');
  });

  it('keeps to its limits', () => {
    expect(topicFromTitle('x'.repeat(200))).toHaveLength(118);
    expect(buildRecognizerPrompt('x'.repeat(900))).toHaveLength(850);
  });
});
