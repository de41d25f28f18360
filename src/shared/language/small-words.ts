// Arabic words that a search does without: they say nothing of what is looked for. In the spelling of `searchForm`.
import { wordSet } from '../text/word-sets.ts';
import { searchForm } from './search.ts';

export const ARABIC_SMALL_WORDS: ReadonlySet<string> = wordSet(
  searchForm(`في من على إلى عن أن إن ما ماذا لا هل و يا ده دي دا اللي إلي التي الذي هو هي أنا أنت احنا نحن هم كان كانت مع
    بس كده ايه مين امتى متى كيف ازاي فين أين ليه لماذا كم كام كل أو لم لن قد هذا هذه ذلك تلك عند بعد قبل يعني حسب يمكن ممكن`),
);
