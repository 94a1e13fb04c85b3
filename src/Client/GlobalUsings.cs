global using System.Globalization;
global using Everglow.Core;
global using Everglow.Engine.Core;
global using Everglow.Engine.Resources;
global using Everglow.Engine.Scene;
