// The kinds of meeting summary: their headings, and what the model is told about the meeting.
import { SUMMARY_TEMPLATE_LABELS } from '../../../../shared/meetings/display.ts';

export type SummaryTemplateId = keyof typeof SUMMARY_TEMPLATE_LABELS;

interface SummaryTemplate {
  en: readonly string[];
  ar: readonly string[];
  /** What the meeting was, and what its summary is to tell. */
  brief: string;
}

export const SUMMARY_TEMPLATES: Readonly<Record<SummaryTemplateId, SummaryTemplate>> = {
  general: {
    en: ['Overview', 'Key points', 'Decisions', 'Next steps'],
    ar: ['نظرة عامة', 'أهم النقاط', 'القرارات', 'الخطوات التالية'],
    brief:
      'Tell what the meeting was about, what was said that matters, what was settled and who does what next.',
  },
  one_on_one: {
    en: ['How things are going', 'What we talked about', 'Feedback', 'Agreed next steps'],
    ar: ['كيف تسير الأمور', 'ما تحدثنا عنه', 'الملاحظات', 'الخطوات المتفق عليها'],
    brief:
      'This was a conversation between two people. Tell how the other person is doing, the topics raised, feedback given either way, and what each agreed to do.',
  },
  standup: {
    en: ['Done', 'Next', 'Blockers'],
    ar: ['ما تم إنجازه', 'ما التالي', 'العوائق'],
    brief:
      'This was a short round of a team. Tell, person by person where possible, what they finished, what they do next, and what is in their way.',
  },
  sales: {
    en: ['Their situation', 'What they need', 'Objections and questions', 'Budget and timing', 'Next steps'],
    ar: ['وضع العميل', 'ما يحتاجه', 'الاعتراضات والأسئلة', 'الميزانية والتوقيت', 'الخطوات التالية'],
    brief:
      'This was a call with a customer, or with somebody who may become one. Tell their context, the problem they want solved, their doubts, money and dates if they were mentioned, and the agreed next step.',
  },
  interview: {
    en: ['Background', 'Strengths', 'Concerns', 'Notable answers', 'Next steps'],
    ar: ['الخلفية', 'نقاط القوة', 'المخاوف', 'إجابات لافتة', 'الخطوات التالية'],
    brief:
      "This was a job interview. Tell the candidate's background as they told it, what came across well, what did not, answers worth remembering, and what happens next. Give no verdict on hiring that nobody in the meeting gave.",
  },
};

export function isSummaryTemplate(value: unknown): value is SummaryTemplateId {
  return typeof value === 'string' && Object.hasOwn(SUMMARY_TEMPLATES, value);
}
