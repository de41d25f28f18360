// Taking people's names apart. Some words of a name mean nothing without the next one: «أبو حسن» is the father of
// Hassan, and "Abdul" somebody's servant.

const NEVER_ALONE = String.raw`(?:abd(?:\s+[ae]l)?|abd[eu]l|abu|abou|umm|ibn|عبد|[أا]بو|[أا]م|ابن)`;
const PART = new RegExp(String.raw`(?<![^\s,،])(?:${NEVER_ALONE}\s+)?[^\s,،]+`, 'gi');
const TITLE = /^(?:dr|mr|mrs|ms|prof|eng|د|أ|م)\.?$/i;

/** "Mary", "Ann"; but «عبد الله», «حسين». */
export function partsOfName(name: string): string[] {
  return name.match(PART) ?? [];
}

/** What somebody is called: "Omar", "Abdul Rahman", and "Dr. Sara" with her title. Empty without a name. */
export function firstName(name: string): string {
  const [first = '', second] = partsOfName(name);
  return second && TITLE.test(first) ? `${first} ${second}` : first;
}
