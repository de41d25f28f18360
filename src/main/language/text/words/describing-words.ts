// Words that describe a thing and are hardly ever one: "a sudden full stop", "the first comma". Those that often end a
// sentence behind "the" are missing on purpose ("You are the best", "in the dark").
import { splitWords } from '../../../../shared/text/strings.ts';
import { wordSet } from '../../../../shared/text/word-sets.ts';

export const DESCRIBING_WORDS = wordSet(`
  absolute accidental accurate active actual additional adorable aggressive alleged amazing ambitious amusing
  ancient angry annoying annual anonymous anxious apparent appropriate arabic arrogant artificial artistic ascending
  ascii athletic attractive authentic automatic awesome awful awkward bad bare basic beautiful big bigger biggest
  biological bitter black blank blessed blind bloody blue blunt bold boring brand brave brief bright brilliant broad
  broken brown brutal busy calm capable careful careless casual cautious central certain charming cheap cheerful
  childish chronic classical clean clear clever close closing clumsy colorful comfortable common competitive
  complete confident confidential conscious considerable consistent constant contagious convenient convincing cool
  correct corrupt cosmic cozy crazy creative critical crooked crucial cruel cultural curious curly curved cute
  cynical daily dangerous dead deadly decent dedicated deep default defensive delicate delicious delighted
  delightful democratic depressing descending desperate determined devoted different difficult dim diplomatic direct
  dirty disgusting distant disturbing domestic double dramatic dreadful drunken dull dumb eager early easy eccentric
  economic educational effective efficient elaborate electric electrical electronic elegant embarrassing emotional
  empty endless english enormous entertaining entire environmental equal essential eternal exact excellent excited
  exciting exclusive existing exotic expensive experimental extensive extra extraordinary extreme facial faint fair
  faithful famous fancy fantastic fascinating fatal federal fierce fifth filthy final financial firm first fixed
  following fond foolish foreign forensic forgotten formal fortunate foul fourth fresh friendly frightened
  frightening full full-width fundamental funny furious fuzzy general generous genetic gentle giant global glorious
  golden good goofy gorgeous gracious grammatical grand grateful grave gray greasy great greedy green grey gross
  handsome handy happy hard harmless harsh hasty healthy heartless heavy helpful helpless heroic hidden hideous high
  hilarious historic historical honorable hopeless horrible hot huge humble humiliating hysterical ideal identical
  idiotic ignorant ill illegal immediate immortal impatient important impossible impressive inappropriate
  incompetent increasing incredible independent inevitable initial inner innocent insensitive instant intelligent
  interesting internal international intimate invisible inviting ironic irresistible irresponsible jealous jolly
  keen lame large larger largest last late latin lazy leading left-over leftover legal legitimate lethal little live
  logical lone lonely long longer loose loud lovely low lower loyal lucky mad magical magnetic magnificent main
  major marvelous massive meaningful mechanical medical mental merciful mere merry messy mighty mild minor miserable
  missed missing modern monthly moral mutual mysterious naive naked narrow nasty national natural naughty neat
  necessary needless negative nervous neutral new next nice noble noisy normal notorious numb obnoxious obvious
  occasional odd offensive old open optimistic optional oral ordinary outer outrageous outstanding overwhelming own
  painful pale partial particular passionate pathetic peaceful perfect permanent personal petty phony pink pitiful
  plain plastic pleasant polite political poor popular positive possible powerful practical precious preliminary
  pretty previous primary printed probable profound promising proper proud psychological pure purple quarterly quick
  quiet random rare rash rational raw ready real realistic reasonable recent reckless red redundant refreshing
  reliable religious remarkable remote required respectable rich ridiculous ripe romantic rotten rough royal rude
  ruthless sad safe same sane scary scientific second secondary selfish sensational sensible sensitive sentimental
  separate serial serious severe shallow sharp shocking short shorter sick significant silent silly silver simple
  sincere single sleepy slight sloppy slow small smaller smallest smart smooth sneaky so-called sober social soft
  sore sour spare special specific spectacular spiritual spoken spontaneous stable steady stern sticky stiff
  straight strange stray strict striking strong stubborn stunning stupid substantial subtle successful such sudden
  sufficient suitable supernatural surgical surprising suspicious swift sympathetic tactical tall technical
  temporary tender tense terrible terrific terrifying thankful thick thin third thorough thoughtful thrilling tidy
  tight tiny tired tough traditional tragic trailing tremendous triple tropical typed typical ugly ultimate
  unbelievable uncomfortable understandable unexpected unfair unfortunate unhappy unique universal unlucky
  unnecessary unneeded unpleasant unpredictable unreasonable unstable unusual upper urgent useful useless usual
  vague vain various vast vicious vile violent visible visual vital vulgar waiting warm weak wealthy weary weekly
  weird wet white whole wicked wide wild willing wise witty wonderful wooden worried worse worthy wretched written
  wrong yearly yellow young`);

/** These describe a period alone: "the notice period" */
export const DESCRIBES_PERIOD = wordSet(`
  notice trial grace probation probationary rest time exam retention warranty billing return transition recovery reporting incubation cooling-off off christmas easter ramadan festive ottoman roman byzantine islamic victorian
  georgian edwardian elizabethan mamluk abbasid umayyad fatimid colonial medieval jurassic cretaceous neolithic`);

/** What holds the name of a mark or of a layout as one of its words. */
export const TERMS: ReadonlySet<string> = new Set(
  splitWords(`
    next-period last-period first-period second-period third-period fourth-period fifth-period sixth-period seventh-period eighth-period
    period-pain period-pains period-drama period-dramas period-piece period-cramps colon-cancer colon-surgery
    colon-polyp colon-polyps sigmoid-colon transverse-colon oxford-comma serial-comma comma-splice new-line-manager new-line-managers
    new-line-management new-line-item new-line-items dash-cam dash-home metre-dash meter-dash yard-dash نقطة-فاصلة`),
);
