using System.Reflection;
using Engine;
using Play;
using Veyra.Utilities;

const string Title = "Veyra", FirstScene = "scenes/boot";

Options options;
try { options = Options.Read(args); }
catch (ArgumentException mistake)
{
    Console.Error.WriteLine(mistake.Message);
    return 2;
}
if (options.WantsHelp)
{
    Console.WriteLine(Options.Help);
    return 0;
}

TypeCatalogue.Load(Assembly.Load("Larkspur"), Assembly.Load("Veyra"));
bool hasWindow = options.Picture is null && !options.Checks;
if (hasWindow) AppFolders.UseDeviceFolders(Title);
string content = options.Content ?? ContentFolder.Find();
ContentCatalogue.Open(content.Contains("://") ? RuntimeAddressableVariables.ContentAddress(content) : content, AppFolders.Cache);
GameLoop.Restart();

using var window = hasWindow ? new GameWindow(Title, options.Drawing) : null;
if (!hasWindow) Screen.Resize(options.Width, options.Height);
using var viewer = options.Show is { } address ? new TemplateViewer(address, content) : null;
if (viewer is null) ContentCatalogue.InstantiateAsync(FirstScene).Forget();
ProgramLoad.Run(ProgramLoadStage.AfterFirstScene);

if (window != null)
{
    if (options.ExitAfter is { } seconds) EndAfter(seconds).Forget();
    window.Run();
}
else TakePicture(options);
GameLoop.Close();
return 0;

static async Task EndAfter(float seconds)
{
    await Wait.UnscaledSeconds(seconds);
    GameLoop.Quit();
}

static void TakePicture(Options options)
{
    const float frame = 1 / 60f;
    Background.RunsInline = true;
    for (float passed = 0; passed <= (options.ExitAfter ?? 0.5f); passed += frame) GameLoop.Step(frame);
    File.WriteAllBytes(options.Picture!, Display.RenderToPicture().ToPng());
}
