// A small Outlook for tests: what is sent waits in the Outbox until `Delivers`, and only a window puts the signature in.
using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;

namespace Office
{
    public class Outlook
    {
        public bool Delivers, Offline;
        public readonly Dictionary<int, Folder> Folders = new Dictionary<int, Folder>();
        public List<object> Explorers = new List<object> { "the person's window" };
        public Account[] Accounts { get { return new[] { new Account { DeliveryStore = new Store { Outlook = this } } }; } }
        public Outlook GetNamespace(string name) { return this; }
        public void Logon(params object[] profile) { }
        public void SendAndReceive(bool shows) { }
        public Mail CreateItem(int kind) { return new Mail { Outlook = this }; }
        public Mail GetItemFromID(string id) { return Folders.Values.SelectMany(folder => folder.Items).First(mail => mail.EntryID == id); }
        public Folder GetDefaultFolder(int number)
        {
            if (!Folders.ContainsKey(number)) Folders[number] = new Folder();
            return Folders[number];
        }
    }

    public class Account
    {
        public string SmtpAddress = "omar@example.com";
        public Store DeliveryStore;
    }

    public class Store
    {
        public Outlook Outlook;
        public string StoreID = "1";
        public Folder GetDefaultFolder(int number) { return Outlook.GetDefaultFolder(number); }
    }

    public class Folder { public Items Items = new Items(); }

    public class Items : List<Mail> { public void Sort(string by, bool newestFirst) { } }

    public class Recipient
    {
        public string Name;
        public string Address { get { return Name; } }
        public AddressEntry AddressEntry = new AddressEntry();
        public int Type = 1;
        public bool Resolved = true;
    }

    public class AddressEntry { public string Type = "SMTP"; }

    public class Recipients : List<Recipient> { public bool ResolveAll() { return true; } }

    public class Mail
    {
        public Outlook Outlook;
        public string EntryID = Guid.NewGuid().ToString(), Subject = "", To = "", CC = "", SenderEmailAddress = "sara@example.com", SenderEmailType = "SMTP", Body = "", HTMLBody = "<html><body></body></html>";
        public string SenderName = "Sara";
        public int Class = 43, BodyFormat = 2;
        public object Sender = null;
        public bool UnRead = false;
        public DateTime SentOn = DateTime.Now, ReceivedTime = DateTime.Now;
        public List<object> Attachments = new List<object>();
        public object GetInspector
        {
            get
            {
                HTMLBody = HTMLBody.Replace("<body>", "<body><p>Omar Haddad, Sales</p>");
                return null;
            }
        }
        public Recipients Recipients
        {
            get
            {
                Recipients people = new Recipients();
                people.AddRange(To.Split(';').Select(name => new Recipient { Name = name.Trim() }));
                return people;
            }
        }
        public Mail Reply() { return new Mail { Outlook = Outlook, Subject = "RE: " + Subject, To = SenderEmailAddress, HTMLBody = HTMLBody }; }
        public void Send()
        {
            EntryID = Guid.NewGuid().ToString();
            Outlook.GetDefaultFolder(Outlook.Delivers ? 5 : 4).Items.Insert(0, this);
        }
    }
}
