namespace Lorvex;

/// <summary>
/// Whoever shapes a field while it is built: he knows its measures and its ground, and who else works there. What he digs, builds or plants
/// is his own.
/// </summary>
abstract class FieldWork(LXField field)
{
    protected readonly LXField Field = field;

    protected MapPlan Plan => Field.Plan;
    protected TrenchWorks Trenches => Field.Trenches;
    protected FineGround Fine => Field.Fine;
    protected Settlement Settlement => Field.Settlement;

    // ---- where it lies, see LXField ----

    protected float D => Field.D;
    protected float Mid => Field.Mid;
    protected float y0 => Field.y0;
    protected float uMin => Field.uMin;
    protected float uMax => Field.uMax;
    protected float vMin => Field.vMin;
    protected float vMax => Field.vMax;
    protected float F0 => Field.F0;
    protected float F1 => Field.F1;
    protected float S0 => Field.S0;
    protected float S1 => Field.S1;
    protected Vector3 U => Field.U;
    protected Vector3 V => Field.V;

    protected Vector3 World(float u, float v, float y) => Field.World(u, v, y);
    protected Vector3 OnGround(float u, float v) => Field.OnGround(u, v);
    protected Vector3 Toward(DetVec2 way) => Field.Toward(way);
    protected DetVec2 UV(Vector3 w) => Field.UV(w);
    protected void ToUV(Vector3 w, out float u, out float v) => Field.ToUV(w, out u, out v);

    // ---- its ground ----

    /// <summary>No screen: only what is solid or steers somebody is made.</summary>
    protected static bool Headless => LXField.Headless;

    protected HeightGrid? H => Field.H;
    protected float Cell => Field.Cell;
    protected int nu => Field.nu;
    protected int nv => Field.nv;

    protected int NodeAt(float u, float v) => Field.NodeAt(u, v);
    protected void EachNode(DetVec2 p, float reach, LXField.Shaping shape) => Field.EachNode(p, reach, shape);
    protected float HeightAt(float u, float v) => Field.HeightAt(u, v);
    protected (float Low, float High) Around(float u, float v, float radius) => Field.Around(u, v, radius);
    protected Vector3 FloorAt(float u, float v) => Field.FloorAt(u, v);

    // ---- what lies at a place, and what is made there ----

    protected bool Inside(Vector3 w, float margin) => Field.Inside(w, margin);
    protected bool InTrench(Vector3 w, float r) => Field.InTrench(w, r);
    protected bool NearProps(float u, float v, float r) => Field.NearProps(u, v, r);
    protected bool NearBase(DetVec2 p, float r) => Field.NearBase(p, r);
    protected void Occupy(Vector3 w) => Field.Occupy(w);

    /// <summary>Above everything that is made.</summary>
    protected Node root => Field.root;

    /// <summary>The build's next chance, 0 to 1.</summary>
    protected float Draw() => Field.Draw();

    protected static float Draw(Random random) => LXField.Draw(random);

    protected static float Clamp01(float t) => Math.Clamp(t, 0, 1);

    // ---- lines of field points: roads, belts of trees, trenches ----

    protected static float LengthOf(DetVec2[] line) => LXField.LengthOf(line);
    protected static DetVec2 Along(DetVec2[] line, float s, out DetVec2 dir) => LXField.Along(line, s, out dir);
    protected static DetVec2 North(DetVec2 dir) => LXField.North(dir);

    protected void Remember(Vector3 place, float more) => Field.Remember(place, more);
}
