import { expect, it } from 'vitest';
import { entryFor } from '../project/name-entry.ts';
import { readQuilletCue } from './cues.ts';
import { resolveFileMentions } from './file-mentions.ts';
import { readCodeHandoff } from './handoff-phrases.ts';
import { normalizeQuilletCue } from './misheard-cues.ts';

const strong = (body: string) => ({ kind: 'code', body, strong: true });
const weak = (body: string) => ({ kind: 'code', body, strong: false });
const NONE = { kind: 'none' };

it.each([
  ['Quillet, a login form', strong('a login form')],
  ['a login form, Quillet.', strong('a login form')],
  ['Hey dorvane quill it write a parser', strong('write a parser')],
  ['كويليت، اعمل فورم', strong('اعمل فورم')],
  ['code: a login form', strong('a login form')],
  ['add a retry loop, and code this up, please', strong('add a retry loop')],
  ['Code me a login form', weak('a login form')],
  ['a login form. Code.', weak('a login form')],
  ['Quillet', NONE],
  ['code review is done', NONE],
  ['code is broken', NONE],
  ['we should refactor the code this', NONE],
  ['code snippet fetch user', { kind: 'snippet-use', name: 'fetch user' }],
  ['delete code snippet "fetch user".', { kind: 'snippet-delete', name: 'fetch user' }],
  [
    'new code snippet called header as a page header',
    { kind: 'snippet-save', name: 'header', body: 'a page header' },
  ],
  [
    'save code snippet fetch user: loads a user',
    { kind: 'snippet-save', name: 'fetch user', body: 'loads a user' },
  ],
  ['the code snippet is broken', NONE],
])('reads "%s"', (said, cue) => {
  expect(readQuilletCue(said)).toEqual(cue);
});

it.each([
  ['a sort function. cold it', false, 'a sort function. code it.'],
  ['a sort function, Kwillet', false, 'a sort function, Quillet.'],
  ['quilet write a parser', false, 'Quillet write a parser'],
  ['اعمل فورم، كوده', false, 'اعمل فورم, code it.'],
  ['Cold up a login form', true, 'Code up a login form'],
  ['Cold up a login form', false, 'Cold up a login form'],
  ['write a parser codit', true, 'write a parser codit'],
])('mends "%s" (in an editor: %s)', (said, inCodeEditor, text) => {
  expect(normalizeQuilletCue(said, inCodeEditor)).toEqual({ text, changed: text !== said });
});

it.each([
  ['ask codex to add tests', { agent: 'codex', brief: 'add tests' }],
  ['hand this to Claude Code: add logging', { agent: 'claude code', brief: 'add logging' }],
  ['fix the form, and give it to my coding agent.', { agent: '', brief: 'fix the form' }],
  ['fix the form using gemini cli', { agent: 'gemini cli', brief: 'fix the form' }],
  ['خلي كودكس يصلح الفورم', { agent: 'كودكس', brief: 'يصلح الفورم' }],
  ['fix the form using gemini', null],
  ['ask claude to refactor', null],
])('hands off "%s"', (said, handoff) => {
  expect(readCodeHandoff(said)).toEqual(handoff);
});

const ENTRIES = [
  'README.md',
  'config.yaml',
  'tests/user_card.py',
  'src/ui/user_card.py',
  'src/api.py',
  'src/api.ts',
  'src/UserProfileSettings.tsx',
  'src/Checkout/index.tsx',
  'db.py',
].map(entryFor);

it.each([
  ['update the user card component to call api dot py', 'update @src/ui/user_card.py to call @src/api.py'],
  ['see api.ts, then the config file.', 'see @src/api.ts, then @config.yaml.'],
  ['check README', 'check @README.md'],
  ['user profil settings component', '@src/UserProfileSettings.tsx'],
  ['go to user profile settings page', 'go to @src/UserProfileSettings.tsx'],
  ['fix our checkout page', 'fix @src/Checkout/index.tsx'],
  ['عدل user card بسرعة', 'عدل @src/ui/user_card.py بسرعة'],
  ['call the api from db dot py', 'call the api from db dot py'],
])('resolves "%s"', (said, text) => {
  expect(resolveFileMentions(said, ENTRIES, 'at-path').text).toBe(text);
});
