// How a call marks the user among its participants: "Sam Cole (You)" in Teams and Google Meet, "Sam Cole (Host, me)" in
// Zoom, and the same in the languages of those programs.
import { wordSet } from '../text/word-sets.ts';

const OWN_WORDS = wordSet(`
  you me أنت أنا du sie ich vous toi moi tú usted yo você eu tu lei io jij u ik вы ты я siz sen ben ty ja jag bạn tôi anda
  saya 你 您 我 自分 あなた 나 사용자`);

const TAGS = /[(（]([^()（）]*)[)）]/g;
const BETWEEN_TAGS = /\s*[,،、，]\s*/;

/** The user's name as the call has it; null when the text is not marked as the user's. */
export function ownNameIn(text: string): string | null {
  const tags = [...text.matchAll(TAGS)];
  const isOwn = tags.some(([, tag = '']) =>
    tag.split(BETWEEN_TAGS).some((word) => OWN_WORDS.has(word.trim().toLowerCase())),
  );
  return isOwn ? text.slice(0, tags[0]?.index).trim() : null;
}
