namespace Lorvex.Bench;

/// <summary>Ten thousand nodes in a tree six deep, all moved and read back; five thousand components that do nothing.</summary>
public sealed class NodesBench : Bench
{
    sealed class Idle : Component
    {
        protected override void Frame() { }
    }

    public override void Run()
    {
        Open("-headless");
        var nodes = new List<Node> { new("root") };
        for (var first = 0; nodes.Count < 10_000; first++)
            for (var i = 0; i < 6 && nodes.Count < 10_000; i++)
                nodes.Add(new Node("", nodes[first]));

        var matrices = new Matrix4x4[nodes.Count];
        var turns = new Matrix4x4[nodes.Count];
        var sum = Vector3.Zero;
        Compare("move 10,000 nodes, read their world poses", () =>
        {
            foreach (var node in nodes) node.LocalPosition = new Vector3(0.1f, 0, 0);
            foreach (var node in nodes) sum += node.Position;
        }, "bare matrix products", () =>
        {
            for (var i = 0; i < matrices.Length; i++) turns[i] = Matrix4x4.CreateFromQuaternion(Quaternion.Identity) * matrices[i];
        });

        for (var i = 0; i < 5000; i++) new Node("idle").Add<Idle>();
        Compare("frame with 5,000 idle components", Engine.RunFrame, "5,000 virtual calls", () =>
        {
            foreach (var node in nodes.Take(5000)) _ = node.Name;
        });
    }
}
