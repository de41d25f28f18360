// PowerShell's own commands. What belongs on a line is said in posix.ts. No parameter here names another computer, or a variable
// that the command sets.
import type { Row } from '../judge/line.ts';

const PLACES = '-Path=sees -LiteralPath=sees -PSPath=sees -lp=sees';
const FILES = '-Path=reads -LiteralPath=reads -PSPath=reads -lp=reads';
const COMPARES = `-eq -ne -gt -ge -lt -le -like -notlike -match -notmatch -contains -notcontains -in -notin -is -isnot -ceq -cne -clike
  -cmatch -Not`;
/** What people ask every day. A reader tells that another name with "get" in front only looks. */
const ABOUT_WINDOWS = `
  get-service gsv get-date get-host get-culture get-timezone get-uptime get-computerinfo get-volume get-disk get-physicaldisk
  get-printer get-printjob get-startapps get-package get-appxpackage get-scheduledtask get-winuserlanguagelist get-mpcomputerstatus
  get-netadapter get-netipaddress get-netipconfiguration get-netconnectionprofile get-bitlockervolume get-psdrive gdr get-location gl pwd
  get-random get-module start-sleep sleep`;

export const CMDLETS: readonly Row[] = [
  // About files, and what is in them
  [
    'get-childitem gci ls dir',
    `${PLACES} -Filter=text -Include=text -Exclude=text -Depth= -Recurse:deep -File -Directory -Force -Hidden -System -Name -ad -af`,
    'places text',
  ],
  [
    'get-item gi test-path resolve-path rvpa convert-path get-acl get-authenticodesignature',
    `${PLACES} -Force -PathType=text`,
    'sees',
  ],
  ['get-itemproperty gp get-itempropertyvalue gpv', `${PLACES} -Name=text`, 'sees text'],
  ['get-filehash', `${PLACES} -Algorithm=text`, 'sees'],
  [
    'get-content gc cat type',
    `${FILES} -TotalCount= -Head= -First= -Tail= -Last= -Encoding=text -Raw -Delimiter=text -ReadCount=`,
    'reads',
  ],
  ['import-csv ipcsv', `${FILES} -Delimiter=text -Header=text -Encoding=text -UseCulture`, 'reads text'],
  [
    'select-string sls',
    `${FILES.replaceAll('=reads', '=lines')} -Pattern=text -SimpleMatch -CaseSensitive -AllMatches -List -Quiet -NotMatch -Context=
    -Encoding=text -Include=text -Exclude=text -Raw`,
    'text lines',
  ],

  // They work on what comes down the pipe.
  ['where-object where ?', `-FilterScript=any -Property=property -Value=any ${COMPARES}`, 'property any any'],
  [
    'select-object select',
    '-Property=property -ExpandProperty=property -ExcludeProperty=property -First= -Last= -Skip= -SkipLast= -Index= -Unique -f= -l=',
    'property',
  ],
  ['sort-object sort', '-Property=property -Descending -Unique -Top= -Bottom= -CaseSensitive', 'property'],
  ['group-object group', '-Property=property -NoElement -AsHashTable -AsString', 'property'],
  [
    'measure-object measure',
    '-Property=property -Sum -Average -Minimum -Maximum -Line -Word -Character -AllStats',
    'property',
  ],
  [
    'format-table ft format-list fl format-wide fw',
    '-Property=property -AutoSize -Wrap -HideTableHeaders -GroupBy=property -Column= -Force',
    'property',
  ],
  ['out-string out-null out-host oh out-default', '-Width= -Stream -NoNewline -Paging -InputObject=any', ''],
  [
    'write-output write echo write-host',
    '-InputObject=any -Object=any -NoEnumerate -NoNewline -ForegroundColor=text -BackgroundColor=text -Separator=any',
    'any',
  ],
  [
    'convertto-json convertto-csv convertto-html',
    '-Depth= -Compress -AsArray -NoTypeInformation -Delimiter=text -InputObject=any -Property=property',
    'any',
  ],
  [
    'convertfrom-json convertfrom-csv',
    '-Depth= -AsHashtable -NoEnumerate -Delimiter=text -Header=text -InputObject=any',
    'any',
  ],
  [
    'join-path split-path',
    '-Path=any -LiteralPath=any -ChildPath=any -Parent -Leaf -LeafBase -Extension -NoQualifier -Qualifier',
    'any any',
  ],
  // A block has been read already. Given a name in place of one, it asks for that, or calls it.
  ['foreach-object foreach %', '-Begin=block -Process=block -End=block', 'block'],
  ['add-type', '-AssemblyName=library'],
  ['new-object', '-ComObject=com -TypeName=empty -Property=any', 'empty'],
  ['new-timespan', '-Start=any -End=any -Days= -Hours= -Minutes= -Seconds=', 'any any'],

  // About the computer and what runs on it
  [
    ABOUT_WINDOWS,
    `-Name=text -DisplayName=text -Status=text -Id=any -Format=any -UFormat=any -Date=any -Year= -Month= -Day= -Hour= -Minute= -Second=
    -AllUsers -User=text -PSProvider=text -Physical -DriveLetter=any -AddressFamily=text -InterfaceAlias=any -ListAvailable -All
    -TaskName=text -TaskPath=text -Count= -Maximum=any -Minimum=any -Seconds=any -Milliseconds=any -s=any -m=any`,
    'any',
  ],
  ['get-process gps ps', '-Name=text -Id=any -IncludeUserName -FileVersionInfo -Module', 'text'],
  ['get-command gcm', '-Name=text -CommandType=text -All -Module=text', 'text', /^[^\\/]*$/],
  [
    'get-ciminstance gcim get-wmiobject gwmi',
    '-ClassName=class -Class=class -Filter=text -Property=text -Namespace=text',
    'class text',
  ],

  // They change files.
  [
    'copy-item copy cp cpi',
    '-Path=from -LiteralPath=from -lp=from -Destination=to -Recurse -Force -PassThru -Container -Filter=text -Include=text -Exclude=text',
    'copy from to',
  ],
  [
    'move-item move mv mi',
    '-Path=from -LiteralPath=from -lp=from -Destination=to -Force -PassThru -Filter=text',
    'move from to',
  ],
  [
    'rename-item ren rni',
    '-Path=from -LiteralPath=from -lp=from -NewName=to -Force -PassThru',
    'rename from to',
  ],
  [
    'remove-item rm del erase rd ri rmdir',
    '-Path=deletes -LiteralPath=deletes -lp=deletes -Recurse -Force -Include=text -Exclude=text -Filter=text',
    'deletes',
  ],
  [
    'set-content',
    '-Path=writes -LiteralPath=writes -Value=any -Encoding=text -NoNewline -Force -PassThru',
    'writes any',
  ],
  [
    'add-content ac',
    '-Path=adds -LiteralPath=adds -Value=any -Encoding=text -NoNewline -Force -PassThru',
    'adds any',
  ],
  [
    'out-file tee-object tee',
    '-FilePath=writes -LiteralPath=writes -Path=writes -Encoding=text -Width= -NoNewline -Force -InputObject=any -NoClobber -Append:adds',
    'writes',
  ],
  ['clear-content clc', '-Path=writes -LiteralPath=writes -Force', 'writes'],
  [
    'export-csv epcsv export-clixml',
    '-Path=writes -LiteralPath=writes -Delimiter=text -Encoding=text -NoTypeInformation -UseCulture -Force -InputObject=any -NoClobber -Append:adds',
    'writes text',
  ],
  [
    'set-itemproperty sp new-itemproperty',
    '-Path=look -LiteralPath=look -Name=text -Value=text -Type=text -PropertyType=text -Force',
    'look text text',
  ],
  // Made anew, it loses no more than the colours.
  ['new-item ni', '-Path=look -Force', 'look', /\\personalize(?: |$)/i],
  ['set-clipboard scb', /^/, 'light'],
  ['mkdir md', '-Path=makes -Force', 'makes'],
  [
    'new-item ni',
    '-Path=makes -ItemType=text -Type=text -Force',
    'makes',
    /-(?:item)?type (?:directory|container)(?: |$)/i,
  ],
  // With -Force it empties the file that is there.
  [
    'new-item ni',
    '-Path=writes -ItemType=text -Type=text -Value=any -Force',
    'writes',
    /^(?!.*-(?:item)?type (?!file)).*-force/i,
  ],
  [
    'new-item ni',
    '-Path=creates -ItemType=text -Type=text -Value=any',
    'creates',
    /^(?!.*-(?:(?:item)?type (?!file)|force))/i,
  ],
  [
    'compress-archive',
    '-Path=from -LiteralPath=from -DestinationPath=to -CompressionLevel=text -Force -Update',
    'join from to',
    /\.zip(?: |$)/i,
  ],
  ['expand-archive', '-Path=from -LiteralPath=from -DestinationPath=to -Force', 'unpack from to'],
];
