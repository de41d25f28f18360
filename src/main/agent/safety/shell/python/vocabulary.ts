// What a Python program may use and still only read: whatever is not listed here may do anything, and asks.
import { splitWords } from '../../../../../shared/text/strings.ts';
import { wordSet } from '../../../../../shared/text/word-sets.ts';

/** Its own functions that open files, run text as a program, or lead to what is not listed here. */
export const REACHES_OUT = wordSet(`
  open exec eval compile input help breakpoint getattr setattr delattr vars locals globals type super memoryview
  copyright credits license`);

/** What may be used of each module. The names are functions, types and values that leave everything as it is. */
const MODULES: Readonly<Record<string, string>> = {
  calendar: 'monthrange isleap month_name day_name',
  collections: 'Counter defaultdict OrderedDict deque',
  csv: 'reader DictReader writer DictWriter',
  datetime: 'date datetime time timedelta timezone',
  decimal: 'Decimal',
  fractions: 'Fraction',
  functools: 'reduce',
  hashlib: 'md5 sha1 sha256 sha512',
  'importlib.metadata': 'version',
  'importlib.util': 'find_spec',
  itertools: 'chain groupby islice zip_longest accumulate combinations permutations product',
  json: 'load loads dump dumps JSONDecodeError',
  math: 'ceil floor sqrt log log10 exp pow pi e isclose prod hypot gcd',
  operator: 'itemgetter',
  os: 'getcwd sep linesep',
  'os.path': 'basename dirname join splitext expanduser abspath exists isfile isdir getsize getmtime',
  platform: 'platform system release machine python_version',
  re: 'compile search match fullmatch findall finditer sub split escape I IGNORECASE M MULTILINE S DOTALL',
  shutil: 'which disk_usage',
  statistics: 'mean median mode stdev pstdev',
  sys: 'version version_info platform executable maxsize stdin stderr exit',
  textwrap: 'wrap fill shorten dedent',
  time: 'time strftime localtime gmtime',
  unicodedata: 'normalize name category',
};

/** Whole names: "os.path.exists". */
export const KNOWN_MEMBERS: ReadonlySet<string> = new Set(
  Object.entries(MODULES).flatMap(([module, members]) =>
    splitWords(members).map((member) => `${module}.${member}`),
  ),
);
export const KNOWN_MODULES: ReadonlySet<string> = new Set(Object.keys(MODULES));

/** What may be asked of any value that can be had: none of them is a module or a path, and files are judged as they open. */
export const PLAIN_MEMBERS = wordSet(`
  append extend insert remove pop clear index count sort reverse copy get items keys values setdefault update popitem
  fromkeys add discard union intersection difference symmetric_difference issubset issuperset most_common elements
  appendleft popleft
  capitalize casefold center decode encode endswith expandtabs find format isalnum isalpha isdecimal isdigit islower
  isnumeric isspace istitle isupper join ljust lower lstrip maketrans partition removeprefix removesuffix replace rfind
  rindex rjust rpartition rsplit rstrip split splitlines startswith strip swapcase title translate upper zfill
  read readline readlines close seek tell fieldnames line_num write writelines writerow writerows writeheader
  group groups groupdict start end span match search fullmatch findall finditer sub hexdigest digest
  year month day hour minute second weekday isoweekday isocalendar isoformat strftime strptime date time timestamp now
  today utcnow fromisoformat fromtimestamp combine astimezone total_seconds days seconds
  total used free major minor micro real numerator denominator quantize from_iterable`);

/** Of a path that stands there as text. */
export const READS_PATH = wordSet('read_text read_bytes exists is_file is_dir name stem suffix');
export const WRITES_PATH = wordSet('write_text write_bytes');

/** The parts of a program. Others define, delete or wait for something. */
export const KNOWN_PARTS = wordSet(`
  Script StatementGroup Body ImportStatement ExpressionStatement AssignStatement UpdateStatement ForStatement
  WhileStatement IfStatement WithStatement TryStatement PassStatement BreakStatement ContinueStatement AssertStatement
  VariableName PropertyName Number Boolean None Ellipsis String FormatString ContinuedString FormatReplacement
  FormatSpec FormatConversion FormatSelfDoc ArrayExpression TupleExpression SetExpression DictionaryExpression
  ParenthesizedExpression ComprehensionExpression ArrayComprehensionExpression SetComprehensionExpression
  DictionaryComprehensionExpression ConditionalExpression LambdaExpression ParamList NamedExpression BinaryExpression
  UnaryExpression CallExpression ArgList MemberExpression Subscript Slice
  AssignOp UpdateOp ArithOp BitOp CompareOp
  import from as for in while if elif else with try except finally pass break continue assert lambda not and or is
  ( ) [ ] { } , : ; . * **`);
