import { execFileSync } from 'node:child_process';
import { expect, test } from 'vitest';
import { inHome, putFile } from '../../../../../../test/support/agent/files.ts';
import { useFakeHost } from '../../../../../../test/support/fake-host/use-fake-host.ts';
import { plainWord } from '../words.ts';
import { pythonReads } from './reads-only.ts';

useFakeHost();

const reads = (program: string, folder = inHome('Documents')) =>
  pythonReads([plainWord('-c'), plainWord(program)], { folder, windows: false });

const LOOKS = [
  'import pypdf; print(pypdf.__version__)',
  "try:\n  import openpyxl; print('yes')\nexcept ImportError as e: print('no', e)",
  "import json,sys; d=json.load(sys.stdin); print(d['items'][0]['name'])",
  "import csv\nwith open('list.csv', encoding='utf-8-sig', newline='') as f:\n  rows = list(csv.DictReader(f))\nprint(len(rows), sum(float(r['amount'].replace(',', '')) for r in rows))",
  "p='list.csv'; print(open(p, 'rb').read()[:20])",
  "import glob\nfor f in sorted(glob.glob('*.csv')): print(f, len(open(f).readlines()))",
  "import os; d=os.path.expanduser('~/Documents')\nfor f in os.listdir(d): print(f, open(os.path.join(d, f)).readline())",
  "from pathlib import Path; print(Path('list.csv').read_text().count('x'))",
  "from datetime import date, timedelta as t; print((date.today() + t(days=3)).strftime('%A'))",
  "print('{:.2f} {name}'.format(3, name='x'), f'{1/3:>{8}.2f} {{}}', sorted([3, 1], key=lambda n: -n))",
  "from collections import defaultdict; d = defaultdict(int); d['a'] += 1; print(dict(d))",
];

const ASKS = [
  "open('list.csv', 'w')",
  "open('list.csv', mode='a')",
  "open('list.csv', **{'mode': 'w'})",
  "open('list.csv', opener=print)",
  "file='list.csv'; print(open(file='/etc/shadow').read())",
  'print(list(map(open, [3])))',
  "print(open('../.ssh/id_rsa').read())",
  "import os; print(open(os.path.expanduser('~/.ssh/id_rsa')).read())",
  "p='list.csv'; p='../.ssh/id_rsa'; print(open(p).read())",
  "p='list.csv'; print([open(p).read() for x in [1] for p in ['../.ssh/id_rsa']])",
  "for p in ['list.csv'], '../.ssh/id_rsa': print(p) or p[1:] and open(p)",
  "sorted = lambda x: ['../.ssh/id_rsa']\nfor p in sorted(['list.csv']): print(open(p).read())",
  "import os; os.path.join = lambda *a: '../.ssh/id_rsa'; print(open(os.path.join('list.csv')).read())",
  "import glob; print([open(f).read() for f in glob.glob('../.ssh/*')])",
  "import glob; print([open(f).read() for f in glob.glob('../**', recursive=True)])",
  "import os; os.remove('list.csv')",
  "import os as o; x = o; x.remove('list.csv')",
  "from os import remove; remove('list.csv')",
  "from os import remove as print; print('list.csv')",
  "import os, json as os; os.remove('list.csv')",
  'import os; print(os.environ)',
  "import json; print(json.codecs.builtins.open('list.csv', 'w'))",
  "import sys; sys.path.insert(0, '/tmp'); import x",
  "import subprocess; subprocess.run('reboot')",
  "from pathlib import Path; Path('list.csv').replace('b')",
  "from pathlib import Path; p = Path('list.csv'); p.replace('b')",
  "exec('x')",
  "print.__self__.exec('x')",
  "__builtins__.exec('x')",
  "__import__('os').remove('list.csv')",
  "print('{0.__self__}'.format(print))",
  String.raw`print('\x7b0.__self__}'.format(print))`,
  "f'{exec(1)}'",
  "F'{exec(1)}'",
  "Rf'{exec(1)}'",
  "t'{exec(1)}'",
  String.raw`f'\{exec(1)}'`,
  "f'{{{exec(1)}}}'",
  "f'{1:{exec(1)}}'",
  "f'{1:{{exec(1)}}}'",
  "f'''{\nexec(1)}'''",
  "# x\rexec('x')",
  "# x\fexec('x')",
  "ｅxec('x')",
  'class A: exec(1)',
  '@exec\ndef f(): pass',
  'print(1',
  'p = p; open(p)',
  `import os\na0='x'\n${Array.from({ length: 60 }, (_, at) => `a${at + 1}=os.path.join(a${at},a${at})`).join('\n')}\nopen(b)`,
];

test('a program that only reads what may be shown is told from all others', () => {
  putFile('Documents/list.csv', 'a,b\n1,2\n');
  putFile('.ssh/id_rsa');
  expect(LOOKS.filter((program) => !reads(program))).toEqual([]);
  expect(ASKS.filter((program) => reads(program))).toEqual([]);
});

test('a module of the folder could take the place of any other', () => {
  for (const file of ['project/csv.py', 'package/csv/__init__.py']) putFile(file);
  expect(['project', 'package', 'empty'].map((name) => reads('import csv', inHome(name)))).toEqual([
    false,
    false,
    true,
  ]);
});

/** Only what is harmless whatever it is given. */
const HARMLESS = `abs all any ascii bin bool bytearray bytes callable chr complex dict dir divmod enumerate exit filter
  float format frozenset hasattr hash hex id int isinstance issubclass iter len list map max min next object oct ord pow
  print quit range repr reversed round set slice sorted str sum tuple zip aiter anext classmethod staticmethod property`;

test.runIf(process.platform === 'linux')('each function that Python has by itself was thought of', () => {
  const listed = execFileSync('python3', ['-c', 'print(*(n for n in dir(__builtins__) if n[0].islower()))']);
  const names = listed.toString().trim().split(/\s+/);
  const known = new Set(HARMLESS.split(/\s+/));
  expect(names.filter((name) => reads(name) && !known.has(name))).toEqual([]);
});
