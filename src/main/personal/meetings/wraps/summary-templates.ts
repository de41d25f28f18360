// The kinds of meeting summary: their headings, and what the model is told about the meeting.
import { SUMMARY_TEMPLATE_LABELS } from '../../../../shared/meetings/display.ts';

export type SummaryTemplateId = keyof typeof SUMMARY_TEMPLATE_LABELS;

interface SummaryTemplate {
  en: readonly string[];
  ar: readonly string[];
  /** Ends the sentence "This meeting is …". */
  focus: string;
}

export const SUMMARY_TEMPLATES: Readonly<Record<SummaryTemplateId, SummaryTemplate>> = {
  general: {
    en: ['Overview', 'Key points', 'Decisions', 'Next steps'],
    ar: ['نظرة عامة', 'أهم النقاط', 'القرارات', 'الخطوات التالية'],
    focus: 'what the meeting was about, what was said that matters, what was settled and who does what next',
  },
  one_on_one: {
    en: ['How things are going', 'What we talked about', 'Feedback', 'Agreed next steps'],
    ar: ['كيف تسير الأمور', 'ما تحدثنا عنه', 'الملاحظات', 'الخطوات المتفق عليها'],
    focus:
      'a conversation between two people: how the other person is doing, the topics raised, feedback given either way, and what each agreed to do',
  },
  standup: {
    en: ['Done', 'Next', 'Blockers'],
    ar: ['ما تم إنجازه', 'ما التالي', 'العوائق'],
    focus:
      'per person where possible: what they finished, what they are doing next, and what is in their way',
  },
  sales: {
    en: ['Their situation', 'What they need', 'Objections and questions', 'Budget and timing', 'Next steps'],
    ar: ['وضع العميل', 'ما يحتاجه', 'الاعتراضات والأسئلة', 'الميزانية والتوقيت', 'الخطوات التالية'],
    focus:
      'a call with a prospect or customer: their context, the problem they want solved, their doubts, money and dates if they were mentioned, and the agreed next step',
  },
  interview: {
    en: ['Background', 'Strengths', 'Concerns', 'Notable answers', 'Next steps'],
    ar: ['الخلفية', 'نقاط القوة', 'المخاوف', 'إجابات لافتة', 'الخطوات التالية'],
    focus:
      "a job interview: the candidate's background as they told it, what came across well, what did not, answers worth remembering, and what happens next. Never give a hiring verdict nobody in the meeting gave",
  },
};

export function isSummaryTemplate(value: unknown): value is SummaryTemplateId {
  return typeof value === 'string' && Object.hasOwn(SUMMARY_TEMPLATES, value);
}
