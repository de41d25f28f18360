// The results as Markdown: a table for each benchmark, and their place in docs/benchmarks.md.
import type { Figure } from '../measure.ts';

export interface Result {
  benchmark: string;
  conditions: string;
  /** Absent when the benchmark threw, crashed or hung. */
  figures?: Figure[];
}

const START = '<!-- Written by `npm run bench -- --write`, from here -->';
const END = '<!-- to here. -->';
const HEADING = '### ';
const MET = 'met';
const MISSED = '**missed**';
const FAILED = '**failed**';

export function hasFailed({ figures }: Result): boolean {
  return !figures || figures.some(({ value }) => !Number.isFinite(value));
}

function row(...cells: string[]): string {
  return `| ${cells.map((cell) => cell.replaceAll('|', '\\|')).join(' | ')} |`;
}

function figureRow({ name, value, unit, goal }: Figure): string {
  const amount = (number: number) =>
    `${number.toLocaleString('en', { maximumSignificantDigits: 4 })} ${unit}`;
  const target = goal === undefined ? '' : amount(goal);
  if (!Number.isFinite(value)) return row(name, '', target, FAILED);
  const verdict = goal === undefined ? '' : value <= goal ? MET : MISSED;
  return row(name, amount(Number(value.toPrecision(3))), target, verdict);
}

export function sectionOf({ benchmark, conditions, figures }: Result): string {
  const table = [
    row('Measure', 'Result', 'Goal, at most', ''),
    row('---', '--:', '--:', '---'),
    ...(figures?.map(figureRow) ?? [row('the benchmark did not run to its end', '', '', FAILED)]),
  ];
  return [HEADING + benchmark, conditions, table.join('\n')].join('\n\n');
}

/** Counted from the text, since a section may come from an earlier run. */
function summaryOf(sections: Map<string, string>): string {
  const rows = [...sections].flatMap(([benchmark, section]) =>
    section.split('\n').map((line) => {
      const cells = line.split(/(?<!\\)\|/).map((cell) => cell.trim());
      return { benchmark, measure: cells[1], verdict: cells.at(-2) };
    }),
  );
  const count = (verdict: string) => rows.filter((each) => each.verdict === verdict).length;
  const faults = rows
    .filter(({ verdict }) => verdict === MISSED || verdict === FAILED)
    .map(({ benchmark, measure, verdict }) => `- [${benchmark}](#${benchmark}), ${verdict}: ${measure}`);
  const totals = `Goals met: ${count(MET)}. Missed: ${count(MISSED)}. Failed to run: ${count(FAILED)}.`;
  return [totals, faults.join('\n')].join('\n\n').trim();
}

/** The document with the sections of `results` replaced. Of the others, those of `benchmarks` are kept. */
export function withResults(document: string, results: Result[], benchmarks: string[]): string {
  const [start, end] = [document.indexOf(START), document.indexOf(END)];
  if (start < 0 || end < start) throw new Error(`The document has lost its marks: ${START} and ${END}`);
  const written = document.slice(start, end).split(new RegExp(`^(?=${HEADING})`, 'm'));
  const sections = new Map<string, string>();
  for (const benchmark of benchmarks) {
    const result = results.find((each) => each.benchmark === benchmark);
    const earlier = written.find((section) => section.startsWith(`${HEADING}${benchmark}\n`));
    const section = result ? sectionOf(result) : earlier?.trim();
    if (section) sections.set(benchmark, section);
  }
  const parts = [document.slice(0, start) + START, summaryOf(sections), ...sections.values()];
  return [...parts, document.slice(end)].join('\n\n');
}
