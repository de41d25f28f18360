# Reports the notifications that other programs show, for Windows PowerShell 5.1. One JSON line for each event:
#
#   {"type":"status","access":"Allowed"}                                  once, first
#   {"type":"toast","id":17,"app":"...","title":"...","body":"...","at":"..."}
#   {"type":"error","message":"..."}
#
# It ends with its parent. Exit code 2: access was not granted. 3: this Windows has no notification listener.
# After either, starting it again would not help.

param([int]$ParentPid = 0)

$ErrorActionPreference = 'Stop'
$ProgressPreference = 'SilentlyContinue'

$PollMilliseconds = 1500
$AnswerMilliseconds = 15000
$MostFailuresInARow = 5

# Written as UTF-8 bytes, whatever the console's code page.
$utf8 = New-Object -TypeName 'System.Text.UTF8Encoding' -ArgumentList $false
$output = New-Object -TypeName 'System.IO.StreamWriter' -ArgumentList ([Console]::OpenStandardOutput()), $utf8
$output.AutoFlush = $true

function Send-Line($Fields) {
    $output.WriteLine([string](ConvertTo-Json -InputObject $Fields -Compress))
}

# PowerShell cannot await a Windows Runtime operation, but it can wait for the task that one is turned into.
function Wait-Operation($Operation, [Type]$ResultType, [int]$Milliseconds) {
    $task = $asTask.MakeGenericMethod($ResultType).Invoke($null, @($Operation))
    if (-not $task.Wait($Milliseconds)) { throw 'Windows did not answer in time.' }
    return $task.Result
}

function Get-Toasts {
    $operation = $listener.GetNotificationsAsync($kindsType::Toast)
    return Wait-Operation $operation $listType $AnswerMilliseconds
}

function Send-Toast($Toast) {
    $app = ''
    # Windows throws here for some programs that have no package.
    try { $app = [string]$Toast.AppInfo.DisplayInfo.DisplayName } catch { $app = '' }
    $texts = @()
    $binding = $Toast.Notification.Visual.GetBinding('ToastGeneric')
    if ($null -ne $binding) { $texts = @($binding.GetTextElements() | ForEach-Object { $_.Text }) }
    $title = [string]($texts | Select-Object -First 1)
    $body = @($texts | Select-Object -Skip 1) -join "`n"
    $at = $Toast.CreationTime.ToString('o')
    Send-Line @{ type = 'toast'; id = $Toast.Id; app = $app; title = $title; body = $body; at = $at }
}

try {
    Add-Type -AssemblyName 'System.Runtime.WindowsRuntime'
    $listenerType = [Windows.UI.Notifications.Management.UserNotificationListener, Windows.UI.Notifications, ContentType = WindowsRuntime]
    $accessType = [Windows.UI.Notifications.Management.UserNotificationListenerAccessStatus, Windows.UI.Notifications, ContentType = WindowsRuntime]
    $kindsType = [Windows.UI.Notifications.NotificationKinds, Windows.UI.Notifications, ContentType = WindowsRuntime]
    $toastType = [Windows.UI.Notifications.UserNotification, Windows.UI.Notifications, ContentType = WindowsRuntime]
    $listType = [Type]::GetType('System.Collections.Generic.IReadOnlyList`1').MakeGenericType($toastType)
    $asTask = [System.WindowsRuntimeSystemExtensions].GetMethods() | Where-Object {
        $parameters = $_.GetParameters()
        $_.Name -eq 'AsTask' -and $parameters.Count -eq 1 -and $parameters[0].ParameterType.Name -eq 'IAsyncOperation`1'
    } | Select-Object -First 1
    $listener = $listenerType::Current
    # Windows may ask the user, who takes as long as they like.
    $access = [string](Wait-Operation ($listener.RequestAccessAsync()) $accessType ([System.Threading.Timeout]::Infinite))
}
catch {
    $reason = $_.Exception.Message
    Send-Line @{ type = 'status'; access = 'Unavailable'; error = "This Windows does not let apps read notifications ($reason)." }
    exit 3
}

Send-Line @{ type = 'status'; access = $access }
if ($access -ne 'Allowed') { exit 2 }

$parent = $null
if ($ParentPid -gt 0) { $parent = Get-Process -Id $ParentPid }

# Only a packaged program is told of a new notification, so the list is polled. What it holds at first is old news.
$known = $null
$failures = 0
while ($null -eq $parent -or -not $parent.HasExited) {
    try {
        $present = @{}
        foreach ($toast in @(Get-Toasts)) {
            $present[$toast.Id] = $true
            if ($null -eq $known -or $known.ContainsKey($toast.Id)) { continue }
            # Noted first, so that one which cannot be read is not tried again at every poll.
            $known[$toast.Id] = $true
            Send-Toast $toast
        }
        $known = $present
        $failures = 0
    }
    catch {
        $failures += 1
        if ($failures -ge $MostFailuresInARow) {
            Send-Line @{ type = 'error'; message = $_.Exception.Message }
            exit 1
        }
    }
    Start-Sleep -Milliseconds $PollMilliseconds
}
