// The volume and the mute of the default output device, through Core Audio.
using System;
using System.Runtime.InteropServices;

namespace Dorvane
{
    // COM finds a method by its position, so the unused ones before it have to be listed too.
    [ComImport, Guid("A95664D2-9614-4F35-A746-DE8DB63617E6"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    interface IDeviceEnumerator
    {
        void EnumAudioEndpoints();
        IDevice GetDefaultAudioEndpoint(int flow, int role);
    }

    [ComImport, Guid("D666063F-1587-4E43-81F1-B948E807363F"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    interface IDevice
    {
        [return: MarshalAs(UnmanagedType.IUnknown)]
        object Activate(ref Guid wanted, int context, IntPtr parameters);
    }

    [ComImport, Guid("5CDF2C82-841E-4546-9722-0CF74078229A"), InterfaceType(ComInterfaceType.InterfaceIsIUnknown)]
    interface IEndpointVolume
    {
        void RegisterControlChangeNotify();
        void UnregisterControlChangeNotify();
        void GetChannelCount();
        void SetMasterVolumeLevel();
        void SetMasterVolumeLevelScalar(float level, IntPtr eventContext);
        void GetMasterVolumeLevel();
        float GetMasterVolumeLevelScalar();
        void SetChannelVolumeLevel();
        void SetChannelVolumeLevelScalar();
        void GetChannelVolumeLevel();
        void GetChannelVolumeLevelScalar();
        void SetMute(int mute, IntPtr eventContext);
        int GetMute();
    }

    sealed class Speakers
    {
        const int OutputFlow = 0;
        const int MultimediaRole = 1;
        const int AnyContext = 23;
        static readonly Guid EnumeratorClass = new Guid("BCDE0395-E52F-467C-8E3D-C4579291692E");

        readonly IEndpointVolume volume;

        // Throws when there is no output device.
        public Speakers()
        {
            var devices = (IDeviceEnumerator)Activator.CreateInstance(Type.GetTypeFromCLSID(EnumeratorClass));
            Guid wanted = typeof(IEndpointVolume).GUID;
            IDevice device = devices.GetDefaultAudioEndpoint(OutputFlow, MultimediaRole);
            volume = (IEndpointVolume)device.Activate(ref wanted, AnyContext, IntPtr.Zero);
        }

        public bool Muted
        {
            get { return volume.GetMute() != 0; }
            set { volume.SetMute(value ? 1 : 0, IntPtr.Zero); }
        }

        public int Percent
        {
            get { return (int)Math.Round(volume.GetMasterVolumeLevelScalar() * 100); }
            set { volume.SetMasterVolumeLevelScalar(Math.Max(0, Math.Min(100, value)) / 100f, IntPtr.Zero); }
        }
    }
}
