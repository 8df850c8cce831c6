namespace Lorvex.Bench;

/// <summary>Signs over the body camera's bent picture; and what a scope draws, beside what the eye next to it does.</summary>
public sealed class OpticsBench : Bench
{
    const int Signs = 200;
    const int Lens = 512;

    public override void Run()
    {
        Open("-offscreen", "-lxsize", "1920x1080");
        var eye = new Node("eye") { Position = new Vector3(0, 1.7f, 0) }.Add(new Camera { Enabled = false });
        var points = Enumerable.Range(0, Signs).Select(static i => new Vector3(i % 20 - 10, i / 20 * 0.3f, 15)).ToArray();
        var sum = Vector3.Zero;
        LXBodycam.PcLensK = 1;
        Compare($"{Signs} signs in the bent picture", () =>
        {
            foreach (var point in points) sum += LXBodycam.OnScreen(eye.WorldToScreen(point));
        }, "in the straight one", () =>
        {
            foreach (var point in points) sum += eye.WorldToScreen(point);
        });
        LXBodycam.PcLensK = 0;

        // a field of 3,000 men-high posts and the ground below them
        var post = new Material("Standard");
        for (var i = 0; i < 3000; i++)
        {
            var thing = new Node("post") { Position = new Vector3(i % 60 * 3 - 90, 0.9f, 10 + i / 60 * 6),
                LocalScale = new(0.5f, 1.8f, 0.5f) };
            thing.Add(new MeshRenderer { Mesh = Shapes.Sphere, Material = post });
        }
        new Node("sun") { Rotation = Rotations.Euler(40, 30, 0) }.Add<Light>().Kind = LightKind.Sun;
        var whole = new Picture(1920, 1080);
        var lens = new Picture(Lens, Lens);
        Compare("the view through a scope of 4 x", () => Draw(7.5f, lens), "the eye's", () => Draw(60, whole), rounds: 6);

        void Draw(float view, Picture into)
        {
            eye.FieldOfView = view;
            eye.Draw(into);
            ReadBack.Ask(into, static _ => { });
            ReadBack.Await();
        }
    }
}
