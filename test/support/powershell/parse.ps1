# Writes what the Windows helper would answer to "script", for each line of a file: a script as Base64 of UTF-16LE.
param($Scripts, $Replies, $Root)

$ErrorActionPreference = 'Stop'
$helper = [System.IO.Path]::Combine($Root, 'resources', 'win-helper')
$sources = 'protocol/Argument.cs', 'protocol/Json.cs', 'protocol/Reply.cs', 'scripts/Scripts.cs' |
  ForEach-Object { [System.IO.Path]::Combine($helper, $_) }
$types = Add-Type -LiteralPath $sources -PassThru -IgnoreWarnings -WarningAction SilentlyContinue
$all = $types[0].Assembly
$any = [System.Reflection.BindingFlags]'Static,NonPublic,Public'
$parse = $all.GetType('Dorvane.Scripts').GetMethod('Parse', $any)
$write = $all.GetType('Dorvane.Json').GetMethod('Write', $any)
$argument = $all.GetType('Dorvane.Argument').GetConstructors()[0]

$lines = foreach ($line in [System.IO.File]::ReadAllLines($Scripts)) {
  $write.Invoke($null, @($parse.Invoke($null, @($argument.Invoke(@($line))))))
}
[System.IO.File]::WriteAllLines($Replies, [string[]]$lines)
