global using Everglow.PracticeServer.Net;
global using Everglow.PracticeServer.Play;
global using Everglow.PracticeServer.Web;
global using Everglow.PracticeServer.World;
