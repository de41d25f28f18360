# Dorvane's hands and eyes on the Windows desktop, for Windows PowerShell 5.1.
#
# It prints "ready", then answers each line "id <tab> command <tab> argument" of its input with one line
# "id <tab> JSON", and ends when its input closes. The work is done by the C# in win-helper\, because a script runs
# one thing at a time and a slow program must not hold up a dictation. See docs/shell/windows-helper.md.
#
# -Folder is the one that this file lies in: the program runs its text, which lies nowhere.

param($Folder = $PSScriptRoot)

$ErrorActionPreference = 'Stop'
$ProgressPreference = 'SilentlyContinue'
# Errors go to the log, and Windows words them in the user's language.
try { [Console]::OutputEncoding = New-Object -TypeName 'System.Text.UTF8Encoding' -ArgumentList $false } catch { }

$sourceFolder = [System.IO.Path]::Combine($Folder, 'win-helper')
$sources = [System.IO.Directory]::GetFiles($sourceFolder, '*.cs', [System.IO.SearchOption]::AllDirectories)
$assemblies = @('Accessibility', 'UIAutomationClient', 'UIAutomationTypes', 'WindowsBase')

Add-Type -AssemblyName $assemblies
Add-Type -LiteralPath $sources -ReferencedAssemblies $assemblies -IgnoreWarnings -WarningAction SilentlyContinue

$server = New-Object -TypeName 'Dorvane.Server'

# Each row names a command, the lane that it runs in, and the C# method that answers it.

# "Free": at once, on a thread of its own.
$server.Add('ctx', 'Free', 'FocusCommands.Context')
$server.Add('field', 'Free', 'FocusCommands.Field')
$server.Add('fg', 'Free', 'FocusCommands.Foreground')
$server.Add('pointer', 'Free', 'FocusCommands.UnderPointer')
$server.Add('seltext', 'Free', 'FocusCommands.SelectedText')
$server.Add('carettext', 'Free', 'FocusCommands.TextAtCaret')
$server.Add('uitree', 'Free', 'ControlCommands.Tree')
$server.Add('uiact', 'Free', 'ControlCommands.Act')
$server.Add('uivalue', 'Free', 'ControlCommands.Value')
$server.Add('filedlg', 'Free', 'FileDialog.Drive')
$server.Add('focusapp', 'Free', 'AppCommands.Focus')
$server.Add('activate', 'Free', 'AppCommands.Activate')
$server.Add('findwindow', 'Free', 'AppCommands.Find')
$server.Add('appclose', 'Free', 'AppCommands.Close')
$server.Add('windows', 'Free', 'CallCommands.Windows')
$server.Add('microphone', 'Free', 'CallCommands.Microphone')
$server.Add('desktops', 'Free', 'VirtualDesktops.Layout')
$server.Add('relatives', 'Free', 'Trees.Relatives')
$server.Add('owner', 'Free', 'Owner.Describe')
$server.Add('script', 'Free', 'Scripts.Parse')
$server.Add('replacefile', 'Free', 'Files.Replace')
$server.Add('capsstate', 'Free', 'KeyCommands.CapsState')
$server.Add('holdback', 'Free', 'TakenKeys.HoldBack')

# "Shell": the same, on the single-threaded kind of thread that the Windows shell needs.
$server.Add('launch', 'Shell', 'AppCommands.Launch')
$server.Add('apps', 'Shell', 'AppCommands.ListNames')
$server.Add('appsfull', 'Shell', 'AppCommands.ListAll')

# "Keys": one after another, so that keystrokes arrive in the order asked.
$server.Add('type', 'Keys', 'KeyCommands.TypeText')
$server.Add('backspace', 'Keys', 'KeyCommands.Backspace')
$server.Add('keys', 'Keys', 'KeyCommands.Chord')
$server.Add('mods', 'Keys', 'KeyCommands.Modifiers')
$server.Add('shortcuts', 'Keys', 'TakenKeys.Take')
$server.Add('copy', 'Keys', 'KeyCommands.Copy')
$server.Add('pasteinto', 'Keys', 'KeyCommands.PasteInto')
$server.Add('activatepaste', 'Keys', 'KeyCommands.ActivateAndPaste')

# "Media": one after another, so that an unmute never overtakes its mute.
$server.Add('mediapause', 'Media', 'MediaCommands.Pause')
$server.Add('mediaresume', 'Media', 'MediaCommands.Resume')
$server.Add('media', 'Media', 'MediaCommands.Drive')

[Dorvane.Dpi]::UsePhysicalPixels()
[Dorvane.FocusCommands]::WarmUp()
$server.Run()
