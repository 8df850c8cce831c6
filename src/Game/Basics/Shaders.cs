using System.Runtime.CompilerServices;

namespace Lorvex;

/// <summary>The game's own ways of drawing: each is a .glsl file beside what is drawn so.</summary>
static class Shaders
{
    /// <summary>Before any material asks for one.</summary>
#pragma warning disable CA2255 // for libraries, which others load: this is the game itself
    [ModuleInitializer]
#pragma warning restore CA2255
    internal static void Bring() => Shader.Bring(typeof(Shaders).Assembly);
}
