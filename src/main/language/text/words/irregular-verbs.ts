// English verbs whose past no ending makes.
import { splitWords } from '../../../../shared/text/strings.ts';

/** The plain form, the past, and the participle where it differs. */
export const IRREGULAR_VERBS: readonly (readonly string[])[] = `
  bear bore borne, beat beat beaten, become became become, begin began begun, bend bent, bet bet, bite bit bitten, bleed bled, blow blew blown,
  break broke broken, breed bred, bring brought, build built, burst burst, buy bought, cast cast, catch caught,
  choose chose chosen, come came come, cost cost, creep crept, cut cut, deal dealt, dig dug, do did done, draw drew drawn,
  drink drank drunk, drive drove driven, eat ate eaten, fall fell fallen, feed fed, feel felt, fight fought, find found,
  fit fit, flee fled, fly flew flown, forbid forbade forbidden, forget forgot forgotten, forgive forgave forgiven,
  freeze froze frozen, get got, give gave given, go went gone, grind ground, grow grew grown, hang hung, have had, hear heard,
  hide hid hidden, hit hit, hold held, hurt hurt, keep kept, know knew known, lay laid, lead led, leave left, lend lent,
  let let, lie lay lain, light lit, lose lost, make made, mean meant, meet met, pay paid, put put, quit quit, read read,
  ride rode ridden, ring rang rung, rise rose risen, run ran run, say said, see saw seen, seek sought, sell sold, send sent,
  set set, shake shook shaken, shine shone, shoot shot, show showed shown, shrink shrank shrunk, shut shut, sing sang sung,
  sink sank sunk, sit sat, sleep slept, slide slid, slit slit, speak spoke spoken, spend spent, spin spun, spit spat, split split,
  spread spread, spring sprang sprung, stand stood, steal stole stolen, stick stuck, strike struck, swear swore sworn,
  sweep swept, swim swam swum, swing swung, take took taken, teach taught, tear tore torn, tell told, think thought,
  throw threw thrown, thrust thrust, understand understood, upset upset, wake woke woken, wear wore worn, weep wept, win won, wind wound,
  write wrote written`
  .split(',')
  .map(splitWords);

const PASTS = new Set(IRREGULAR_VERBS.map(([, past = '']) => past));
/** Also "misread" and "overlay" */
export const isPast = (word: string) =>
  PASTS.has(word) || PASTS.has(word.replace(/^(?:re|mis|out|over|under|fore)/, ''));

const PARTICIPLES = new Set(IRREGULAR_VERBS.map((forms) => forms.at(-1)));
/** "Made", "known", "based" */
export const isParticiple = (word: string) => /..ed$/.test(word) || PARTICIPLES.has(word);
