using System.Collections;
using Lorvex.Art;

namespace Lorvex.Stages;

/// <summary>Every sound by name: measured, and all of them in a row in one file.</summary>
public sealed class SoundboardStage : Stage
{
    public override string Shows => "every sound of the game in a row, measured";

    public override void Build() { }

    public override IEnumerator Play()
    {
        Workshop.Update("Lorvex/Sounds/");
        yield return null;
    }
}
