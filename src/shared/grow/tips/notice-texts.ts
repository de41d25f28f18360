// What the notifications about progress say, in both languages. Nothing yet sends those of milestones and moments.
import { countedArabic, type ArabicForms } from '../../language/counted-arabic.ts';
import type { UiLanguage } from '../../settings/settings.ts';
import { counted } from '../../text/strings.ts';
import { momentKind } from '../moments.ts';
import { CHEST_XP, type PlayState } from '../play/state.ts';

export interface NoticeText {
  title: string;
  body: string;
}

const DAYS: ArabicForms = ['يوم واحد', 'يومان', 'أيام', 'يومًا'];

type Wording = Record<UiLanguage, [title: string, body: string]>;

function say(wording: Wording, language: UiLanguage): NoticeText {
  const [title, body] = wording[language];
  return { title, body };
}

export function streakReminderText(days: number, language: UiLanguage): NoticeText {
  const wording: Wording = {
    en: [`Your ${days}-day streak`, 'One dictation today keeps it going.'],
    ar: [`سلسلتك ${countedArabic(days, DAYS)}`, 'إملاء واحد اليوم يُبقيها مستمرة.'],
  };
  return say(wording, language);
}

export function missedYouText(key: string, days: number, language: UiLanguage): NoticeText {
  const lost: Wording = {
    en: ['Tiko misses you', `Our ${days}-day streak ended. I'm not mad. One dictation starts a new one?`],
    ar: ['تيكو يفتقدك', `انتهت سلسلتنا (أيامها: ${days}). لستُ غاضبًا، وإملاء واحد يبدأ سلسلة جديدة.`],
  };
  const idle: Wording = {
    en: ['We missed you', "It's so quiet without you. Say something?"],
    ar: ['اشتقنا إليك', 'المكان هادئ جدًا من دونك. هل تقول شيئًا؟'],
  };
  return say(key.startsWith('lost:') ? lost : idle, language);
}

/** By the id's beginning. `count` is the number that the id ends in. */
function milestoneWordings(count: number): Record<string, Wording> {
  return {
    first_dictation: {
      en: ['Your first dictation', "Your words, typed. You're off."],
      ar: ['أول إملاء!', 'كُتبت كلماتك. وهكذا بدأت.'],
    },
    first_agent_task: {
      en: ['Your first agent task', 'Dorvane did something for you for the first time.'],
      ar: ['أول مهمة للوكيل', 'أنجز Dorvane شيئًا نيابةً عنك لأول مرة.'],
    },
    first_service: {
      en: ["You're connected", 'The agent can work in it now.'],
      ar: ['رُبط حسابك', 'يستطيع الوكيل الآن العمل فيه.'],
    },
    dictations_: {
      en: [`${count.toLocaleString('en-US')} dictations`, 'All of it without typing.'],
      ar: [countedArabic(count, ['إملاء واحد', 'إملاءان', 'إملاءات', 'إملاء']), 'كل ذلك دون أن تكتب.'],
    },
    agent_: {
      en: [`${count} agent tasks`, 'Work done for you.'],
      ar: [`${countedArabic(count, ['مهمة', 'مهمتان', 'مهام', 'مهمة'])} للوكيل`, 'عمل أُنجز نيابةً عنك.'],
    },
    saved_: {
      en: [`${counted(count, 'hour')} saved`, "Time you didn't spend typing."],
      ar: [`وفّرت ${countedArabic(count, ['ساعة', 'ساعتين', 'ساعات', 'ساعة'])}`, 'وقت لم تقضه في الكتابة.'],
    },
    streak_: {
      en: [`${count} days in a row`, 'Keep it going.'],
      ar: [count > 10 ? `أيام متتالية: ${count}` : `${count} أيام متتالية`, 'واصل هكذا.'],
    },
  };
}

export function milestoneText(id: string, language: UiLanguage): NoticeText {
  const count = Number.parseInt(id.slice(id.lastIndexOf('_') + 1), 10);
  const known = Object.entries(milestoneWordings(count)).find(([start]) => id.startsWith(start));
  return say(known?.[1] ?? { en: ['A new milestone', ''], ar: ['إنجاز جديد', ''] }, language);
}

function momentWording(key: string, { level, goal, streak }: PlayState): Wording {
  switch (momentKind(key)) {
    case 'level': {
      const reached = Number(key.split(':')[1]) || level.level;
      return {
        en: [`Level ${reached}`, "You reached a new level. Open Progress to see what's next."],
        ar: [`المستوى ${reached}`, 'وصلت إلى مستوى جديد. افتح التقدّم لترى ما يليه.'],
      };
    }
    case 'goal': {
      const isFreeze = goal.chest === 'freeze';
      return {
        en: [
          'Daily goal reached',
          isFreeze ? 'In the chest: a streak freeze.' : `In the chest: ${CHEST_XP} XP.`,
        ],
        ar: [
          'تحقّق الهدف اليومي',
          isFreeze ? 'في الصندوق: تجميد للسلسلة.' : `في الصندوق: ${CHEST_XP} نقاط خبرة.`,
        ],
      };
    }
    case 'wager':
      return {
        en: ['Double or Nothing: won', 'Seven days in a row: your stake is doubled.'],
        ar: ['ربحت الرهان', 'سبعة أيام متتالية، فتضاعف رهانك.'],
      };
    default:
      return {
        en: ['New progress', `Your streak is ${streak.current} days.`],
        ar: ['تقدّم جديد', `أيام سلسلتك: ${streak.current}.`],
      };
  }
}

/** @public Nothing calls it yet */
export function momentText(key: string, language: UiLanguage, play: PlayState): NoticeText {
  return say(momentWording(key, play), language);
}
