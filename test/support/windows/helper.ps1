# Runs the Windows helper from a program that was compiled beforehand: only Windows PowerShell 5.1 can compile it by itself.
param($Program)
$rows = [string[]]$args
[void][Reflection.Assembly]::LoadFrom($Program).EntryPoint.Invoke($null, [object[]](, $rows))
