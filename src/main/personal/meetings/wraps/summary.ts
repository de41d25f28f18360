// The written summary of a meeting, in the language in which it was held, and in English where the user wants that.
import { asRecord, asString } from '../../../../shared/basics/records.ts';
import { sum } from '../../../../shared/basics/numbers.ts';
import { clock } from '../../../../shared/meetings/display.ts';
import { selfIdOf, speakerLabel } from '../../../../shared/meetings/own-words.ts';
import type { MeetingSummary, Wrap } from '../../../../shared/meetings/wrap.ts';
import { cutText } from '../../../../shared/text/cut.ts';
import { logger } from '../../../core/log/logger.ts';
import { serverPrompt } from '../../../core/routes/server-prompts.ts';
import { getSettings } from '../../../core/store/settings.ts';
import { meetingDate } from './meeting-date.ts';
import { languageName, meetingLanguage, writeIn } from './meeting-language.ts';
import { SUMMARY_TEMPLATES, type SummaryTemplateId } from './summary-templates.ts';
import { openTasks, taskLine } from './task-lines.ts';
import type { AskJson } from './write-up-questions.ts';

const INTRO = serverPrompt('meet-summary-intro', 1);
const FORMAT = serverPrompt('meet-summary-format', 1);
const RULES = serverPrompt('meet-summary-rules', 1);

const TRANSCRIPT_CHARS = 36_000;
const BLOCK_LINES = 12;
const NOTES_CHARS = 4000;
const ANSWER_TOKENS = 1800;
const SUMMARY_CHARS = 12_000;
const MIN_CONTENT_CHARS = 20;

function languageLine(language: string): string {
  if (language === 'ar' || language === 'en') return writeIn(language);
  const name = languageName(language);
  return `Write in ${name}, and translate the headings below into ${name}.`;
}

function summaryPrompt(template: SummaryTemplateId, language: string): string {
  const { en, ar, brief } = SUMMARY_TEMPLATES[template];
  const headings = (language === 'ar' ? ar : en).map((heading) => `## ${heading}`);
  const format = [FORMAT, ...headings].join('\n');
  return [INTRO, brief, languageLine(language), format, RULES].join('\n\n');
}

/** All lines, or blocks that are spread evenly from the first to the last. */
function fitLines(lines: readonly string[], budget: number): string[] {
  const total = sum(lines.map(({ length }) => length + 1));
  if (total <= budget) return [...lines];
  const blocks = Math.ceil(lines.length / BLOCK_LINES);
  const count = Math.max(1, Math.min(blocks, Math.floor((budget * blocks) / total)));
  const kept = Array.from({ length: count }, (_, at) =>
    count === 1 ? 0 : Math.round((at * (blocks - 1)) / (count - 1)),
  );
  return kept.flatMap((block, at) => {
    const isNeighbour = at === 0 || block === (kept[at - 1] ?? 0) + 1;
    const from = block * BLOCK_LINES;
    return [...(isNeighbour ? [] : ['…']), ...lines.slice(from, from + BLOCK_LINES)];
  });
}

function summaryBody(wrap: Wrap): string {
  const selfId = selfIdOf(wrap);
  const names = wrap.participants.map(({ name }) => name).join(', ');
  const notes = (wrap.thoughts ?? '').trim();
  const found = [
    ...(wrap.decisions ?? []).map(({ text }) => `Decision: ${text}`),
    ...openTasks(wrap).map((task) => `Task: ${taskLine(task)}`),
    ...(wrap.openQuestions ?? []).map(({ text }) => `Still open: ${text}`),
  ];
  const lines = wrap.segments
    .filter(({ text }) => text.trim())
    .map((segment) => `[${clock(segment.start)}] ${speakerLabel(segment, selfId)}: ${segment.text.trim()}`);
  return [
    `Meeting: ${wrap.title}`,
    `Date: ${meetingDate(wrap)}`,
    `People: ${names || 'not known'}`,
    ...(notes ? ['', "The user's own notes:", cutText(notes, NOTES_CHARS)] : []),
    ...(found.length > 0 ? ['', 'Already found in it:', ...found] : []),
    '',
    'Transcript:',
    ...fitLines(lines, TRANSCRIPT_CHARS),
  ].join('\n');
}

/** With one kind of heading and one kind of bullet; null for an answer without sections. */
function readSummary(answer: unknown): string | null {
  const { markdown, summary } = asRecord(answer);
  const text = asString(markdown, asString(summary))
    .trim()
    .replace(/^```(?:markdown|md)?\s*/i, '')
    .replace(/```\s*$/, '')
    .split(/\r?\n/)
    .map((line) =>
      line
        .replace(/^#{1,6}\s+/, '## ')
        .replace(/^\s*[*•]\s+/, '- ')
        .trimEnd(),
    )
    .join('\n')
    .replace(/\n{3,}/g, '\n\n')
    .trim();
  const content = text.replace(/^## .*$/gm, '').trim();
  if (!/^## \S/m.test(text) || content.length < MIN_CONTENT_CHARS) return null;
  return text.length > SUMMARY_CHARS ? text.slice(0, text.lastIndexOf('\n', SUMMARY_CHARS)) : text;
}

async function write(
  wrap: Wrap,
  template: SummaryTemplateId,
  language: string,
  ask: AskJson,
): Promise<string | null> {
  const options = { label: 'summary', maxTokens: ANSWER_TOKENS };
  const answer = await ask(summaryPrompt(template, language), summaryBody(wrap), options);
  if (answer === null) return null;
  const markdown = readSummary(answer);
  if (!markdown) logger('meet').warn('the summary came back without any sections — left out');
  return markdown;
}

/** Null when nothing was said, and when the model gave none. */
export async function summarise(
  wrap: Wrap,
  template: SummaryTemplateId,
  ask: AskJson,
): Promise<MeetingSummary | null> {
  if (!wrap.segments.some(({ text }) => text.trim())) return null;
  const language = meetingLanguage(wrap);
  const { wrapLanguage } = getSettings().meet;
  const wantsEnglish = language !== 'en' && (wrapLanguage === 'english' || wrapLanguage === 'both');
  const [markdown, english] = await Promise.all([
    write(wrap, template, language, ask),
    wantsEnglish ? write(wrap, template, 'en', ask) : null,
  ]);
  if (!markdown) return null;
  return { template, language, markdown, ...(english && { english }), createdAt: new Date().toISOString() };
}
