// The words of PowerShell that only look at things. What is not here may do anything, and asks. All in lower case.
import { wordSet } from '../../../../../shared/text/word-sets.ts';
import type { KnownFolder } from '../../../../core/files/known-folders.ts';

/** They say something about files and folders. */
export const ABOUT_PLACES = wordSet(`
  get-childitem get-item get-itemproperty get-itempropertyvalue test-path resolve-path convert-path get-acl
  get-filehash get-authenticodesignature`);

/** They print what is in files. */
export const PRINT_FILES = wordSet('get-content select-string import-csv format-hex');

/** What they are given names no file. */
export const OTHERS = wordSet(`
  where-object select-object sort-object group-object measure-object foreach-object compare-object get-member get-unique
  format-table format-list format-wide out-string out-null out-host out-default write-output write-host
  convertto-json convertto-csv convertto-html convertfrom-json convertfrom-csv join-path split-path new-timespan
  get-process get-service get-date get-location get-command get-module get-alias get-psdrive get-psprovider get-host
  get-computerinfo get-culture get-uiculture get-timezone get-random get-hotfix get-eventlog get-winevent
  get-ciminstance get-wmiobject get-counter get-executionpolicy get-netadapter get-netipaddress get-netipconfiguration
  get-nettcpconnection get-netroute get-netconnectionprofile get-dnsclientserveraddress get-volume get-disk
  get-partition get-physicaldisk get-printer get-printjob get-scheduledtask get-scheduledtaskinfo get-startapps
  get-appxpackage get-package get-pnpdevice get-localuser get-localgroup get-localgroupmember get-mpcomputerstatus
  get-windowsoptionalfeature get-smbshare get-uptime get-winuserlanguagelist get-winsystemlocale get-winhomelocation
  get-displayresolution get-printerport get-printconfiguration get-netfirewallprofile get-netfirewallrule
  get-netneighbor get-dnsclientcache get-vpnconnection get-smbconnection get-mpthreat get-mpthreatdetection
  get-audiodevice test-connection test-netconnection start-sleep`);

export const ALIASES = new Map(
  Object.entries({
    ls: 'get-childitem',
    dir: 'get-childitem',
    gci: 'get-childitem',
    gi: 'get-item',
    gp: 'get-itemproperty',
    gpv: 'get-itempropertyvalue',
    rvpa: 'resolve-path',
    cat: 'get-content',
    gc: 'get-content',
    type: 'get-content',
    sls: 'select-string',
    ipcsv: 'import-csv',
    fhx: 'format-hex',
    where: 'where-object',
    '?': 'where-object',
    select: 'select-object',
    sort: 'sort-object',
    group: 'group-object',
    measure: 'measure-object',
    '%': 'foreach-object',
    foreach: 'foreach-object',
    compare: 'compare-object',
    diff: 'compare-object',
    gm: 'get-member',
    gu: 'get-unique',
    ft: 'format-table',
    fl: 'format-list',
    fw: 'format-wide',
    oh: 'out-host',
    echo: 'write-output',
    write: 'write-output',
    ps: 'get-process',
    gps: 'get-process',
    gsv: 'get-service',
    gl: 'get-location',
    pwd: 'get-location',
    gcm: 'get-command',
    gmo: 'get-module',
    gal: 'get-alias',
    gdr: 'get-psdrive',
    gcim: 'get-ciminstance',
    gwmi: 'get-wmiobject',
    cd: 'set-location',
    chdir: 'set-location',
    sl: 'set-location',
  }),
);

/** Parameters whose values are places. */
export const PLACE_PARAMETERS = wordSet('path literalpath pspath lp');
/** Parameters of commands about files that take a value which is no place. */
export const VALUE_PARAMETERS = wordSet(`
  filter include exclude depth totalcount tail head first last encoding pattern context algorithm erroraction ea
  delimiter header pathtype`);
/** All others that are known. None names another computer, in any command. */
export const OTHER_PARAMETERS = wordSet(`
  recurse file directory force hidden system readonly name raw simplematch casesensitive allmatches list quiet notmatch
  property expandproperty unique skip skiplast index descending sum average minimum maximum line word character
  allstats autosize wrap groupby hidetableheaders width stream inputobject nonewline separator foregroundcolor depth
  compress ascsv notypeinformation asarray begin process end filterscript membertype static id displayname status
  includeusername classname class namespace query logname filterhashtable filterxpath maxevents newest after before
  entrytype source message providername instanceid format uformat year month day hour minute second millisecond
  parent leaf leafbase extension isabsolute noqualifier qualifier childpath start end culture psprovider scope
  commandtype all listavailable module addressfamily interfaceindex interfacealias state localport remoteport
  physical driveletter allusers user taskname taskpath count setseed counter sampleinterval maxsamples
  referenceobject differenceobject includeequal excludedifferent passthru syncwindow noelement ashashtable asstring
  eq ne gt ge lt le like notlike match notmatch contains notcontains in notin is isnot
  ceq cne clike cmatch not verbose oldest online printername presentonly targetname
  seconds milliseconds port r f a desc exp expand auto prop`);

/**
 * A property, or a method of such a name that is given nothing, can be told neither what to change nor where. So those of
 * any type of .NET only tell something.
 */
export const TELLS = /^(?:get|is|new$)/;
/** But these tell what the person has copied, or signs in with. */
export const PRIVATE = /clipboard|credential|password/;

/** Types of which only these members are known to change nothing and start nothing. Pure types have any. */
export const STATIC_MEMBERS = new Map<string, RegExp>([
  [
    'environment',
    /^(?:getfolderpath|machinename|username|userdomainname|osversion|version|is64bit\w+|processorcount|currentdirectory|systemdirectory|tickcount(?:64)?|newline)$/,
  ],
  ['io.path', /^(?!gettemp|getrandom)/],
  ['io.driveinfo', /^(?:getdrives|new)$/],
  ['io.file', /^(?:exists|readall(?:text|lines|bytes)|get\w+)$/],
  ['io.directory', /^(?:exists|(?:get|enumerate)\w+)$/],
  ['io.compression.zipfile', /^openread$/],
  ['drawing.image', /^fromfile$/],
  // Whether a program such as PowerPoint is there. It is not started.
  ['type', /^gettypefromprogid$/],
  ['console', /^(?:outputencoding|inputencoding|windowwidth)$/],
  ['text.encoding', /^(?:utf8|unicode|ascii|default)$/],
  ['globalization.cultureinfo', /^(?:current\w+|invariantculture)$/],
  ['regex', /^(?:ismatch|match|matches|replace|split|escape|unescape)$/],
  ...[
    'math',
    'datetime',
    'datetimeoffset',
    'timespan',
    'timezoneinfo',
    'uri',
    'string',
    'convert',
    'int',
    'double',
    'char',
    'guid',
  ].map((type) => [type, /^/] as const),
]);

/** A cast runs a constructor, and that of a stream empties a file. These only hold a value. */
export const VALUE_TYPES = wordSet(`
  int int16 int32 int64 uint32 uint64 long byte double float single decimal bool boolean char array hashtable ordered
  pscustomobject psobject regex version guid xml object string datetime timespan switch void
  security.principal.windowsprincipal security.principal.windowsbuiltinrole`);

/** No type that is read here has a method of these names. */
export const PROPERTIES = wordSet(`
  name fullname basename extension length directoryname lastwritetime creationtime count value key id processname path
  displayname status title version`);

export const METHODS = wordSet(`
  tostring trim trimstart trimend tolower toupper split substring contains startswith endswith indexof
  lastindexof padleft padright equals compareto getvalue toint32 toint64 todouble
  adddays addhours addminutes addmonths addseconds addyears subtract tolocaltime touniversaltime toshortdatestring
  toshorttimestring tolongdatestring totitlecase dispose containskey isinrole getstring getpropertyitem
  namespace createshortcut items getdetailsof getentry open readtoend close`);

/** Other things have methods of these names too, which change them. */
export const TEXT_METHODS = wordSet('replace insert remove normalize');

/** What New-Object may make by its name. The methods above are all that is called of it. */
export const COM_OBJECTS = wordSet('shell.application wscript.shell');

/** What [Environment]::GetFolderPath calls the user's own folders. */
export const USERS_FOLDERS = new Map<string, KnownFolder>([
  ['desktop', 'desktop'],
  ['mydocuments', 'documents'],
  ['personal', 'documents'],
  ['mypictures', 'pictures'],
  ['mymusic', 'music'],
  ['myvideos', 'videos'],
]);
