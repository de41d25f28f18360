import { describe, expect, it } from 'vitest';
import { lookedUpInSource, lookedUpTexts } from '../../../../test/support/ui/looked-up-texts.ts';
import { WORK_ROLES } from '../../../shared/agent/roles.ts';
import {
  AGENT_MODES,
  SECURITY_LEVELS,
  TASK_APPROVALS,
} from '../../../shared/agent/safety/approval-levels.ts';
import { CARD_TEXTS } from '../../../shared/connections/cards.ts';
import { isLiveService, SERVICE_ORDER, SERVICES } from '../../../shared/connections/catalogue.ts';
import { GOOGLE_ACCESS, GOOGLE_DATA_USE, LOCAL_DATA_USE } from '../../../shared/connections/google-access.ts';
import { INDICATOR_TEXTS } from '../../../shared/agent/views/indicator.ts';
import { ETA_TEXTS, HANDOFF_LINE } from '../../../shared/jobs/wait-estimate.ts';
import { SYSTEM_TROUBLES } from '../../../shared/basics/plain-trouble.ts';
import { sendCategories } from '../../../shared/account/send-categories.ts';
import { GDOCS_TEXT } from '../../../shared/gdocs/outcome.ts';
import { FEEDBACK_LABELS } from '../../../shared/feedback/report.ts';
import { CHORD_OWNERS } from '../../../shared/hotkeys/conflicts.ts';
import { HOTKEY_LABELS } from '../../../shared/hotkeys/fields.ts';
import { RIGHT_CLICK, shortcutSheet } from '../../../shared/hotkeys/shortcut-sheet.ts';
import { defaultSettingsFor } from '../../../shared/settings/defaults.ts';
import { MASCOT_TIERS } from '../../../shared/mascot/looks.ts';
import { AGENT_MOOD_LINES, MOOD_LINES } from '../../../shared/mascot/moods.ts';
import { DEMO_JOBS } from '../../../shared/onboarding/demo-jobs.ts';
import { PAGES } from '../../../shared/settings/pages.ts';
import { SETTINGS_PANES } from '../../../shared/settings/panes.ts';
import { SETTING_RECORDS } from '../../../shared/settings/records.ts';
import type { Setting } from '../../../shared/settings/setting.ts';
import { INTERVIEW_PROMPTS } from '../../../shared/style/interview.ts';
import { ARABIC_STRINGS, AREA_TABLES } from './arabic-table.ts';
import { LANGUAGE_VOICES } from '../../../shared/speech/voices.ts';
import { CLAUDE_TOOLS } from '../../../shared/team/claude-tools.ts';
import { translateFor } from './ui-language.ts';

/** Between them, the defaults and these show every entry of the shortcut sheet in both of its wordings. */
const OTHER_SHORTCUTS = {
  hotkey: 'f1',
  hotkeyMode: 'hold',
  agentHotkey: 'f2',
  agentKeyMode: 'toggle',
  handsFreeHotkey: 'f3',
  liveHotkey: 'f4',
  modifierShortcuts: true,
} as const;
const SHEET_GROUPS = [defaultSettingsFor('win32'), OTHER_SHORTCUTS].flatMap((settings) =>
  shortcutSheet(settings),
);

const SENT_DATA = sendCategories({
  signedIn: true,
  agreed: true,
  datasetOptIn: true,
  transcription: 'auto',
  speech: 'elsewhere',
  language: 'elsewhere',
  wakeWord: true,
  connectedServices: 0,
  toolServers: true,
  telegramLinked: false,
  codingAgent: true,
  assistants: true,
  awayAnswers: true,
  songLookups: true,
  improvement: true,
  hosted: true,
});

/** Texts that screens look up out of shared tables, where reading the screens' source cannot find them. */
const SHARED_TEXTS = [
  ...Object.values<Setting>(SETTING_RECORDS).flatMap((record) => [
    record.label,
    ...(record.detail ? [record.detail] : []),
    ...(record.kind === 'choice'
      ? record.options.flatMap(({ label, detail = [] }) => [label, detail].flat())
      : []),
  ]),
  ...Object.values(SYSTEM_TROUBLES),
  ...PAGES.flatMap(({ label, summary }) => [label, summary]),
  ...SETTINGS_PANES.map(({ title }) => title),
  RIGHT_CLICK,
  ...SHEET_GROUPS.map(({ title }) => title),
  ...Object.values(HOTKEY_LABELS),
  ...CHORD_OWNERS,
  ...[...SENT_DATA, ...AGENT_MODES, ...SECURITY_LEVELS, ...WORK_ROLES].flatMap(({ label, detail }) => [
    label,
    detail,
  ]),
  ...DEMO_JOBS.map(({ label }) => label),
  ...Object.values(FEEDBACK_LABELS),
  ...SHEET_GROUPS.flatMap(({ items }) => items).flatMap(({ title, line }) => [title, line]),
  ...MASCOT_TIERS.map(({ name }) => name),
  ...Object.values(MOOD_LINES),
  ...Object.values(AGENT_MOOD_LINES),
  ...TASK_APPROVALS.flatMap(({ label, detail }) => [label, detail]),
  ...Object.values(INDICATOR_TEXTS).filter(Boolean),
  ...Object.values(ETA_TEXTS).flatMap((texts) => Object.values(texts)),
  HANDOFF_LINE,
  ...Object.values(GDOCS_TEXT),
  ...INTERVIEW_PROMPTS.map(({ prompt }) => prompt),
  ...Object.values(CARD_TEXTS),
  ...CLAUDE_TOOLS.map(({ label }) => label),
  ...LANGUAGE_VOICES.map(({ label }) => label),
  ...SERVICE_ORDER.filter(isLiveService).flatMap((id) => [SERVICES[id].connected, SERVICES[id].offer]),
  ...Object.values(GOOGLE_DATA_USE),
  ...Object.values(LOCAL_DATA_USE),
  ...GOOGLE_ACCESS.flatMap(({ enables, reads, never, limits, changes, asksFirst, withoutAsking }) =>
    [enables, reads, never, limits].concat(changes, asksFirst, withoutAsking),
  ),
];

const placeholdersOf = (text: string) => [...new Set(text.match(/\{\w+\}/g))].sort().join();

describe('the Arabic table', () => {
  it('has a row for every text that is looked up', () => {
    const texts = [...lookedUpTexts(), ...SHARED_TEXTS.map((text) => ({ file: 'shared', text }))];
    const missing = texts.filter(({ text }) => !ARABIC_STRINGS.has(text));
    expect(missing.map(({ file, text }) => `${file}: ${text}`)).toEqual([]);
  });

  it('keeps the placeholders of every key', () => {
    expect(
      [...ARABIC_STRINGS].filter(([key, value]) => placeholdersOf(key) !== placeholdersOf(value)),
    ).toEqual([]);
  });

  it('gives one English text one Arabic text', () => {
    const overruled = Object.entries(AREA_TABLES).flatMap(([file, rows]) =>
      Object.entries(rows)
        .filter(([key, value]) => ARABIC_STRINGS.get(key) !== value)
        .map(([key]) => `${file}: "${key}" is ${ARABIC_STRINGS.get(key)} elsewhere`),
    );
    expect(overruled).toEqual([]);
  });

  it('is checked against calls, marked phrases and the components that translate', () => {
    const source = `const rows = [phrase('A'), t(on ? 'B' : name || 'C'), translateFor(code, \`D\`), other('no')];
      const view = <ChoiceRow title="E" options={[{ value: 'no', label: 'F' }]}><Button title="no" /></ChoiceRow>;`;
    expect(lookedUpInSource('sample.tsx', source)).toEqual(['A', 'B', 'C', 'D', 'E', 'F']);
    const main = `t('one'); return said(isNew ? 'Made {n}' : 'Kept', { n });`;
    expect(lookedUpInSource('sample.ts', main, ['said'])).toEqual(['Made {n}', 'Kept']);
  });
});

it.each([
  ['ar', 'Open {app}', { app: 'Notepad' }, 'افتح Notepad'],
  ['AR', 'Open {app}', { app: 'Notepad' }, 'Open Notepad'],
  // Its own direction is not that of the name which it opens with.
  ['ar', '{n} of {total}', { n: 'Chrome', total: 2 }, '\u200fChrome من 2'],
  // An address, a path or a key among Arabic words keeps its marks on their side.
  ['ar', 'could not open {url}', { url: 'https://a.example/' }, 'تعذّر فتح \u2066https://a.example/\u2069'],
  ['ar', 'could not open {url}', { url: '/home/منى' }, 'تعذّر فتح \u2066/home/منى\u2069'],
  ['ar', 'could not open {url}', { url: 'Ctrl+/' }, 'تعذّر فتح \u2066Ctrl+/\u2069'],
  ['ar', '{n} steps', { n: 2 }, 'خطوتان'],
  ['ar', 'Found {count} things', { count: 2 }, 'عُثر على نتيجتين'],
  ['ar', 'Found {count} things', { count: 4 }, 'عُثر على 4 نتائج'],
  ['ar', 'Found {count} things', { count: 11 }, 'عُثر على 11 نتيجة'],
  ['ar', 'Found {count} things', { count: 100 }, 'عُثر على 100 نتيجة'],
  ['ar', '{n} steps', { n: 12 }, '12 خطوة'],
  ['ar', '{n}m ago', { n: 1 }, 'قبل دقيقة واحدة'],
  ['ar', '{n}m ago', { n: 2 }, 'قبل دقيقتين'],
  ['ar', '{n}m ago', { n: 7 }, 'قبل 7 دقائق'],
  ['ar', '{n}m ago', { n: 45 }, 'قبل 45 دقيقة'],
  ['ar', '{n} days', { n: 103 }, '103 أيام'],
  ['ar', '{n} days', { n: 11 }, '11 يومًا'],
  ['ar', "I've clicked {n} times without getting anywhere.", { n: 12 }, 'نقرت 12 مرة دون أن أصل إلى شيء.'],
  ['ar', "I've clicked {n} times without getting anywhere.", { n: 2 }, 'نقرت مرتين دون أن أصل إلى شيء.'],
  ['ar', '{n} follow-up rounds used', { n: 11 }, 'استُخدمت 11 جولة للمتابعة'],
  ['ar', '{n} XP', { n: '1,200' }, '1,200 نقطة'],
  ['ar', '+{n} XP', { n: 7 }, '\u200e+7\u200f نقاط'],
  ['ar', '+{n} XP', { n: 2 }, 'نقطتان'],
  ['ar', 'Usually {low} to {high} hours.', { low: 2, high: 5 }, 'عادةً من ساعتين إلى 5 ساعات.'],
  ['ar', 'Settings ', undefined, 'Settings '],
  ['ar', 'constructor', undefined, 'constructor'],
  ['en', '{a} {b} {toString}', { a: '{b}', b: '$&' }, '{b} $& {toString}'],
])('in %s, %j with %j reads %j', (code, text, values, shown) => {
  expect(translateFor(code, text, values)).toBe(shown);
});
