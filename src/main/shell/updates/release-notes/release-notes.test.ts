import fs from 'node:fs';
import path from 'node:path';
import { expect, it } from 'vitest';
import { useFakeHost } from '../../../../../test/support/fake-host/use-fake-host.ts';
import { parseChangelog } from './parse.ts';
import { readChangelog, runningVersionNotes } from './read.ts';

const host = useFakeHost();

const NOTES = `# Title
Not collected.
## Unreleased
- nor this
# v2.0.0-beta.1 (2025-04-01)
## 1.4.0 — 2025-03-02
A **bold** [link](https://example.com)
1. in one paragraph
### Empty
### \`Fixed\`
- one
  goes *on*

After.
~~~js
  kept **as is**
\`\`\`
~~~
#12 is a heading
- dropped
## 1.3
~~~
unclosed`;

it('parses releases, their sections and their code', () => {
  const code = '  kept **as is**\n```';
  expect(parseChangelog(NOTES.replaceAll('\n', '\r\n'))).toEqual([
    { version: '2.0.0-beta.1', date: '2025-04-01', sections: [] },
    {
      version: '1.4.0',
      date: '2025-03-02',
      sections: [
        { heading: '', bullets: [], prose: ['A bold link 1. in one paragraph'] },
        { heading: 'Fixed', bullets: ['one goes on'], prose: ['After.', code], code: [code] },
      ],
    },
    {
      version: '1.3',
      date: '',
      sections: [{ heading: '', bullets: [], prose: ['unclosed'], code: ['unclosed'] }],
    },
  ]);
});

it('ships notes for the running version', () => {
  expect(readChangelog()[0]?.version).toBe(host().app.version);
  expect(runningVersionNotes()).not.toEqual([]);
});

it('prefers the release notes, follows their changes, and takes twelve notes of exactly the running version', () => {
  const { app } = host();
  Object.assign(app, { version: '1.0.1' }).paths.root = app.paths.temp;
  const write = (name: string, text: string) => fs.writeFileSync(path.join(app.paths.root, name), text);
  expect([readChangelog(), runningVersionNotes()]).toEqual([[], []]);

  write('CHANGELOG.md', `## v1.0.10\n- other\n## v1.0.1\n${'- **ours**\n'.repeat(20)}`);
  expect(runningVersionNotes()).toEqual(Array(12).fill('ours'));
  for (const version of ['3.0', '3.0.1']) {
    write('RELEASE-NOTES.md', `## ${version}`);
    expect(readChangelog()).toMatchObject([{ version }]);
  }
});
