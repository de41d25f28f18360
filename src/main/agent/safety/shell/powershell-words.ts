// The vocabulary of PowerShell, as far as telling a read from a change needs it. All in lower case.
import { splitWords } from '../../../../shared/text/strings.ts';

export const READ_VERBS = splitWords(
  'get test measure select sort where convertto convertfrom compare group resolve split join',
);

export const READ_CMDLETS = splitWords(`
  format-table format-list format-wide format-custom format-hex out-string out-null write-output write-host
  foreach-object`);

export const CHANGING_VERBS = splitWords(`
  add approve assert backup block build checkpoint clear close complete compress confirm connect copy debug deny
  deploy disable disconnect dismount edit enable enter exit expand export format grant hide import initialize
  install invoke limit lock merge mount move new open optimize out ping pop protect publish push read receive
  redo register remove rename repair request reset resize restart restore resume revoke save send set show skip
  start step stop submit suspend switch sync tee trace unblock undo uninstall unlock unprotect unpublish
  unregister update use wait watch write`);

export const NEVER_ALLOWED = splitWords(`
  invoke-expression iex invoke-command icm invoke-webrequest iwr invoke-restmethod irm invoke-item ii
  start-process saps start-job new-object`);

/** Aliases and programs. */
export const READ_WORDS = splitWords(`
  ls dir gci cat type gc gi gp gps gcm gcim gwmi where ? % foreach select sort measure ft fl fw group echo write
  pwd sls hostname whoami systeminfo ipconfig tasklist ver winget git findstr reg netstat driverquery getmac tree
  wmic`);

export const KEYWORDS = splitWords('if else elseif foreach for while switch return in begin process end');

export const READ_METHODS = splitWords(`
  tostring trim trimstart trimend tolower toupper split replace substring contains startswith endswith indexof
  getfolderpath getenvironmentvariable round floor ceiling abs join combine getfilename getextension
  getdirectoryname getfilenamewithoutextension getfullpath format padleft padright getvalue getvaluenames
  getsubkeynames toint32 toint64 todouble tobase64string frombase64string adddays addhours addminutes`);

export const STATIC_CLASSES = splitWords('environment math datetime timespan io.path string convert console');

/** A cast runs a constructor, and that of a stream empties a file. These only hold a value. */
export const VALUE_TYPES = splitWords(`
  int int16 int32 int64 uint32 uint64 long byte double float decimal bool char array hashtable ordered
  pscustomobject psobject regex version guid xml`);
