// Whether "yes" can answer a question of the write-up's.

const ASKS_FOR_MORE =
  /^(?:(?:and|so|for|to|by|on|in|at|with|from|until) )?(?:who|whom|whose|what|which|when|where|why|how)\b/i;
/** Also with the little words that Arabic puts before it. */
const ASKS_FOR_MORE_AR =
  /^(?:(?:و|ف|ل|ب|من|في|على|إلى|مع) ?)?(?:من|مين|ما|ماذا|متى|امتى|إمتى|أين|اين|فين|وين|كيف|إزاي|ازاي|لماذا|ليه|كم|كام|أي|أيّ|إيه|ايه)(?=\s)/;

export function isOpenQuestion(text: string): boolean {
  const asked = text.trim();
  return ASKS_FOR_MORE.test(asked) || ASKS_FOR_MORE_AR.test(asked);
}
