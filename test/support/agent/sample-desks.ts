// A desk for each way in which the agent card can look.
import { sayStep, type StepPhrase } from '../../../src/shared/agent/step-texts.ts';
import { upperFirst } from '../../../src/shared/text/strings.ts';
import { emptyAgentView, type AgentRun, calledBy, type RunStep } from '../../../src/shared/agent/run.ts';

export function runOf(fields: Partial<AgentRun> = {}): AgentRun {
  return { ...emptyAgentView(), id: 'run', startedAt: Date.now() - 42_000, phase: 'acting', ...fields };
}

export function stepsOf(count: number): RunStep[] {
  return Array.from({ length: count }, (_, index) => ({
    tool: 'files.read',
    summary: `Read part ${index + 1}`,
    ok: true,
    ms: 120,
  }));
}

const LONG_COMMAND =
  'Get-ChildItem "C:\\Users\\nora\\Documents" -Recurse -Filter *.log | Where-Object { $_.LastWriteTime -lt (Get-Date).AddDays(-30) -and $_.Length -gt 10MB } | ForEach-Object { Write-Output $_.FullName; Remove-Item -LiteralPath $_.FullName -Force }';

const STEPS: readonly StepPhrase[] = [
  { text: 'look in a folder' },
  { text: 'read "{name}"', values: { name: 'statement (March).xlsx' } },
  { text: 'read "{name}"', values: { name: 'statement (March).xlsx' } },
  { text: 'save "{name}"', values: { name: 'unpaid.csv' } },
];

const WORDS = {
  en: {
    task: 'Chase the three unpaid invoices from March',
    status: 'Reading invoice 2041',
    plan: ['Find the March invoices', 'Check them against the bank', 'Draft the reminders', 'Save a summary'],
    failure: 'The file is open in another program',
    question: 'Which address should the reminders come from?',
    options: ['Work', 'Accounts', 'Personal'],
    to: 'Sara Haddad',
    subject: 'Invoice 2041',
    message: 'Hi Sara,\nA reminder that invoice 2041 was due on 28 March. Could you take a look?',
    answer:
      'I found **three** unpaid invoices and drafted a reminder for each.\n\n- Nile Print — $1,240\n- Delta Foods — $860\n- Studio Noor — $410',
    figure: 'Revenue: $1.2M\nJan: 100\nFeb: 128\nMar: 112\nApr: 150\nMay: 176',
    other: 'Book a table for Thursday',
  },
  ar: {
    task: 'تابع الفواتير الثلاث غير المدفوعة من مارس',
    status: 'أقرأ الفاتورة 2041',
    plan: ['العثور على فواتير مارس', 'مطابقتها مع البنك', 'كتابة التذكيرات', 'حفظ ملخص'],
    failure: 'الملف مفتوح في برنامج آخر',
    question: 'من أي عنوان أرسل التذكيرات؟',
    options: ['العمل', 'الحسابات', 'الشخصي'],
    to: 'سارة حداد',
    subject: 'الفاتورة 2041',
    message: 'مرحبًا سارة،\nأذكّرك بأن الفاتورة 2041 استحقت في 28 مارس. هل يمكنك مراجعتها؟',
    answer:
      'وجدت **ثلاث** فواتير غير مدفوعة وكتبت تذكيرًا لكل منها.\n\n- مطبعة النيل — 1,240\n- أغذية الدلتا — 860\n- استوديو نور — 410',
    figure: 'الإيرادات: $1.2M\nيناير: 100\nفبراير: 128\nمارس: 112\nأبريل: 150\nمايو: 176',
    other: 'احجز طاولة ليوم الخميس',
  },
};

export function sampleDesks(language: 'en' | 'ar'): Record<string, AgentRun[]> {
  const words = WORDS[language];
  const run = (fields: Partial<AgentRun>) =>
    runOf({ task: words.task, status: words.status, mode: 'agent', ...fields });
  const todo = words.plan.map((text, index) => ({ text, done: index < 2 }));
  const steps = STEPS.map((phrase, index): RunStep => {
    const outcome: Partial<RunStep> = [
      {},
      { ok: false, error: words.failure },
      {},
      { proof: 'proved' as const },
    ][index]!;
    return { tool: 'files.read', ...calledBy(phrase), ok: true, ms: 380 * (index + 1), ...outcome };
  });
  const ask = (step: StepPhrase) => upperFirst(sayStep({ text: '{step}?', values: { step } }, language));
  const card = {
    id: 'card',
    title: ask({ text: 'save "{name}"', values: { name: 'unpaid.csv' } }),
    detail: '',
    confirmLabel: 'Go ahead',
    automatic: true,
  };
  const say = (phrase: StepPhrase) => `• ${upperFirst(sayStep(phrase, language))}`;
  const moves = Array.from(
    { length: 20 },
    (_, at) => `C:\\Users\\nora\\Documents\\invoices\\2041-${at + 1}.pdf`,
  );
  const { to, subject, message: text } = words;
  const send = {
    app: 'gmail',
    appName: 'Gmail',
    to,
    toDetail: 'sara@example.com',
    subject,
    text,
    field: { step: 0, key: 'body' },
  };
  return {
    preparing: [run({ phase: 'preparing', status: '' })],
    thinking: [
      run({ phase: 'thinking', todo }),
      runOf({ id: 'other', task: words.other, status: words.status }),
    ],
    acting: [run({ steps, screenUse: 'screen', tab: { id: 1, label: 'Gmail' } })],
    verifying: [run({ phase: 'verifying', mode: 'ask', todo })],
    waiting: [run({ phase: 'waiting', waitUntil: Date.now() + 95_000 })],
    confirm: [run({ phase: 'confirm', confirm: { ...card, detail: 'Folder: Documents\nSize: 4 KB' } })],
    command: [
      run({
        phase: 'confirm',
        confirm: {
          ...card,
          title: ask({ text: 'run a program without knowing what it does' }),
          list: sayStep({ text: 'for experts: {command}', values: { command: LONG_COMMAND } }, language),
        },
      }),
    ],
    paths: [
      run({
        phase: 'confirm',
        confirm: {
          ...card,
          automatic: false,
          title: words.task,
          detail: words.status,
          list: moves
            .map((path) => say({ text: 'move {path} to {to}', values: { path, to: 'D:\\archive\\march' } }))
            .join('\n'),
        },
      }),
    ],
    send: [run({ phase: 'confirm', confirm: { ...card, send } })],
    ask: [run({ phase: 'ask', question: words.question, options: words.options })],
    done: [run({ phase: 'done', result: words.answer, made: ['unpaid.csv', 'reminders.docx'] })],
    figure: [run({ phase: 'done', result: words.figure })],
    error: [run({ phase: 'error', error: words.failure })],
  };
}
