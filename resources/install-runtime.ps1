# Installs Microsoft's Visual C++ runtime unless it is there. The offline recogniser and the voices need it, and Windows
# comes without it. The installer runs this; so can anybody, and it may ask for an administrator.

$ErrorActionPreference = 'Stop'
$ProgressPreference = 'SilentlyContinue'

# At least as new as the compiler of the libraries that use it, which `npm run package:check` checks.
$oldest = [version]'14.44'
$files = @('msvcp140.dll', 'msvcp140_1.dll', 'msvcp140_atomic_wait.dll', 'vcruntime140.dll', 'vcruntime140_1.dll')
$address = 'https://aka.ms/vs/17/release/vc_redist.x64.exe'

function Test-Runtime {
    foreach ($name in $files) {
        $file = Join-Path -Path ([Environment]::SystemDirectory) -ChildPath $name
        if (-not (Test-Path -LiteralPath $file)) { return $false }
        if ((Get-Item -LiteralPath $file).VersionInfo.FileVersionRaw -lt $oldest) { return $false }
    }
    return $true
}

if (Test-Runtime) { exit 0 }

$folder = Join-Path -Path ([System.IO.Path]::GetTempPath()) -ChildPath ([System.IO.Path]::GetRandomFileName())
$installer = Join-Path -Path $folder -ChildPath 'vc_redist.x64.exe'
try {
    New-Item -ItemType Directory -Path $folder | Out-Null
    [Net.ServicePointManager]::SecurityProtocol = [Net.SecurityProtocolType]::Tls12
    Invoke-WebRequest -UseBasicParsing -Uri $address -OutFile $installer

    $signature = Get-AuthenticodeSignature -LiteralPath $installer
    $signer = "$($signature.SignerCertificate.Subject)"
    if ($signature.Status -ne 'Valid' -or $signer -notmatch '(^|, )O=Microsoft Corporation(,|$)') {
        throw 'What was downloaded is not signed by Microsoft, and was not run.'
    }

    $run = Start-Process -FilePath $installer -ArgumentList '/install /passive /norestart' -Wait -PassThru
    # 1638: a newer one is there. 3010: it is complete after the next restart of Windows.
    if (@(0, 1638, 3010) -notcontains $run.ExitCode) { throw "Microsoft's installer ended with $($run.ExitCode)." }
}
catch {
    Write-Output "The Visual C++ runtime was not installed: $($_.Exception.Message)"
    exit 1
}
finally {
    Remove-Item -LiteralPath $folder -Recurse -Force -ErrorAction SilentlyContinue
}
