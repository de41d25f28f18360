// PowerShell's own commands. `judge/line.ts` says how a row is written. What comes down the pipe counts like a word of the line.
import type { Row } from '../judge/line.ts';
import { SETS_LOOKS } from './windows.ts';

/** What a process was started with holds the keys of its environment. */
const PROPERTIES = /^(?!.*(?:startinfo|environ|\w[*?]|[*?]\w))/i;
const CLASS =
  /^(?!.*(?:query|__))(?:-\w+ )*(?:root\/cimv2 -\w+ )?win32_(?:battery|bios|baseboard|bootconfiguration|computersystem(?:product)?|desktopmonitor|diskdrive|diskpartition|logicaldisk|networkadapter(?:configuration)?|operatingsystem|pagefileusage|physicalmemory|pnpentity|printer|process|processor|product|quickfixengineering|service|sounddevice|startupcommand|systemenclosure|timezone|usbhub|useraccount|videocontroller|volume)(?: |$)/i;

export const CMDLETS: readonly Row[] = [
  // About files, and what is in them
  ['tells', 'get-childitem gci ls dir', '*-recurse *-s *-depth'],
  [
    'tells',
    `get-item gi test-path resolve-path rvpa convert-path get-acl get-authenticodesignature get-itemproperty gp get-itempropertyvalue
    gpv get-filehash`,
    '!-stream',
  ],
  ['reads', 'get-content gc cat type import-csv ipcsv format-hex fhx', '!-stream'],
  ['filters', 'select-string sls'],

  // They work on what comes down the pipe.
  [
    'says',
    'select-object select sort-object sort group-object group measure-object measure format-table ft format-list fl format-wide fw',
    PROPERTIES,
  ],
  [
    'says',
    `where-object where ? foreach-object foreach % out-string out-null out-host oh out-default write-output write echo write-host
    convertto-json convertto-csv convertto-html convertfrom-json convertfrom-csv join-path split-path new-timespan start-sleep sleep
    compare-object diff`,
  ],
  // What comes with .NET itself
  [
    'says',
    'add-type',
    /^-assemblyname (?:System\.[\w.]+|Presentation\w+|WindowsBase)(?:,(?:System\.[\w.]+))*$/i,
  ],
  [
    'says',
    'new-object',
    /^(?:-comobject (?:shell\.application|wscript\.shell)|(?:-typename )?(?:System\.)?ps(?:custom)?object(?: -property [^ ]+)?)$/i,
  ],

  // What people ask about the computer every day. A reader tells that another name with "get" in front only looks.
  [
    'says',
    `get-service gsv get-date get-host get-culture get-timezone get-uptime get-computerinfo get-volume get-disk get-physicaldisk
    get-printer get-printjob get-startapps get-package get-appxpackage get-scheduledtask get-winuserlanguagelist get-mpcomputerstatus
    get-netadapter get-netipaddress get-netipconfiguration get-netconnectionprofile get-bitlockervolume get-psdrive gdr get-location gl pwd
    get-random get-module get-process gps ps get-hotfix`,
  ],
  ['says', 'get-command gcm', /^[^\\/]*$/],
  ['says', 'get-ciminstance gcim get-wmiobject gwmi', CLASS],

  // They change files.
  ['copy', 'copy-item copy cp cpi', '>-destination !-tosession !-fromsession'],
  ['move', 'move-item move mv mi', '>-destination'],
  ['rename', 'rename-item ren rni', '>-newname'],
  ['deletes', 'remove-item rm del erase rd ri rmdir'],
  ['fills', 'set-content clear-content clc'],
  ['adds', 'add-content ac'],
  ['writes', 'out-file tee-object tee export-csv epcsv export-clixml', '+-append !-variable'],
  ['makes', 'mkdir md'],
  // Made anew, it loses no more than the colours.
  ['light', 'new-item ni', /^(?:-path )?hkcu:[^ ]*\\personalize(?: -force)?$/i],
  ['makes', 'new-item ni', '', /(?:^| )-(?:item)?type (?:directory|container)(?: |$)/i],
  // With -Force it empties the file that is there.
  ['fills', 'new-item ni', '!-name !-target', /^(?!.*-(?:item)?t\w* (?!file))(?=.*-f)/i],
  ['creates', 'new-item ni', '!-name !-target', /^(?!.*-(?:(?:item)?t\w* (?!file)|f))/i],
  ['join', 'compress-archive', '>-destinationpath', /\.zip(?: |$)/i],
  ['unpack', 'expand-archive', '>-destinationpath'],
  ['light', 'set-itemproperty sp new-itemproperty', SETS_LOOKS],
  ['light', 'set-clipboard scb'],
];
