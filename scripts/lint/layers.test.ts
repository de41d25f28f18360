import { spawnSync } from 'node:child_process';
import { cpSync, mkdirSync, mkdtempSync, realpathSync, rmSync, symlinkSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import path from 'node:path';
import { expect, it, onTestFinished } from 'vitest';

const ROOT = path.resolve(import.meta.dirname, '../..');

/** Runs the linter with the project's own configuration over a project made of `imports`: file to specifier. */
function lint(imports: Record<string, string>) {
  const project = realpathSync(mkdtempSync(path.join(tmpdir(), 'dorvane-lint-')));
  onTestFinished(() => rmSync(project, { recursive: true }));
  for (const name of ['.oxlintrc.json', 'package.json', 'scripts/lint']) {
    cpSync(path.join(ROOT, name), path.join(project, name), { recursive: true });
  }
  symlinkSync(path.join(ROOT, 'node_modules'), path.join(project, 'node_modules'), 'junction');
  for (const [file, specifier] of Object.entries(imports)) {
    mkdirSync(path.dirname(path.join(project, file)), { recursive: true });
    writeFileSync(
      path.join(project, file),
      `import { other } from '${specifier}';\nexport const own = other;\n`,
    );
  }
  const oxlint = path.join(ROOT, 'node_modules/oxlint/bin/oxlint');
  const run = spawnSync(process.execPath, [oxlint, '--format=unix', 'src'], {
    cwd: project,
    encoding: 'utf8',
  });
  const refused = Object.keys(imports).filter((file) => run.stdout.includes(`${file}:`));
  return { status: run.status, refused };
}

it('fails on each import against the layers or the order of features, and on no other', () => {
  const against = {
    'src/ui/general/home/page.ts': '../../../main/assistant/grow/streak.ts',
    'src/shared/text/files.ts': 'node:fs',
    'src/main/core/log/upward.ts': '../../dictation/session.ts',
    'src/main/dictation/to-app.ts': '../app/start-up.ts',
    'src/main/agent/loop/to-later.ts': '../../work/jobs/engine/run.ts',
    'src/main/dictation/to-later-part.ts': './quillet/register.ts',
    'src/main/without-place/own.ts': './other.ts',
    'src/main/app/past-register.ts': '../work/jobs/engine/run.ts',
    'src/ui/agent/card/to-later.ts': '../../general/home/notice.ts',
    'src/main/dictation/to-host.ts': '../../platform/electron/host.ts',
    'src/main/app/runtime.ts': 'electron',
    'src/main/language/text/egg.ts': './hen.ts',
    'src/main/language/text/hen.ts': './egg.ts',
  };
  const allowed = {
    'src/ui/general/home/card.ts': '../../../shared/grow/levels.ts',
    'src/main/dictation/downward.ts': '../core/log/logger.ts',
    'src/main/work/jobs/to-earlier.ts': '../../agent/loop/run.ts',
    'src/main/dictation/quillet/to-whole.ts': '../session/session.ts',
    'src/main/app/to-register.ts': '../work/jobs/register.ts',
    'src/ui/general/home/to-earlier.ts': '../../agent/card/run.ts',
    'src/main/app/entry/electron.ts': '../../../platform/electron/host.ts',
    'src/platform/electron/app.ts': 'electron',
  };

  expect(lint({ ...against, ...allowed })).toEqual({ status: 1, refused: Object.keys(against) });
  expect(lint(allowed)).toEqual({ status: 0, refused: [] });
});
