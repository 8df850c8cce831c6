namespace Lorvex;

/// <summary>From a model to something that drives: everything is measured by the model and the names of its parts.</summary>
public sealed partial class LXCar
{
    static readonly PhysicsMaterial steel = new("LX car") { StaticFriction = 0.4f, Friction = 0.35f, FrictionCombine = Combine.Least };

    void BuildFrom(Model model)
    {
        var span = model.Numbers.GetValueOrDefault("WheelSpanZ");
        var middle = model.Points.GetValueOrDefault("WheelCentroid");
        var scale = span > 0.1f && Kind.Wheelbase > 0.1f ? Kind.Wheelbase / span : 1;
        var look = model.Spawn(Node);
        // its place is on the ground, in the middle between its wheels
        look.Name = "LX model";
        look.LocalScale = new(scale);
        look.LocalPosition = -scale * middle with { Y = 0 };

        Turret = LXTurret.Find(this);
        BodyBox = Measure(look);
        Drivetrain = new(this, look, model.Numbers.GetValueOrDefault("TrackRepeat", 1));
        if (Kind.Heli) Rotors = new(this, look);
        Harden(model, look);
        PlaceSeats(look);

        Body = Node.Add<Body>();
        Body.Mass = Kind.Mass;
        Body.Drag = 0.04f;
        Body.SpinDrag = 0.6f;
        Body.CenterOfMass = new(0, Drivetrain.Radius + 0.25f, 0.1f);
        Body.Kinematic = Puppet;
        Body.Interpolated = !Puppet && !Engine.Headless;
        Body.Continuous = !Puppet;
        if (!Engine.Headless)
        {
            noise = new(this);
            if (!Kind.Heli) spray = new(this);
        }
        if (Puppet) return;
        var block = Node.Add<NavBlock>();
        (block.Center, block.Size) = (BodyBox.Centre, BodyBox.Size + new Vector3(0.3f, 0, 0.3f));
        block.Slack = 0.5f;
        block.StillSeconds = 1;
    }

    /// <summary>Its hull and all that is fixed to it.</summary>
    Bounds Measure(Node look)
    {
        var all = Bounds.None;
        foreach (var part in Fixed(look)) all.Add(part.WorldBounds);
        return all.Empty ? Bounds.Around(new(0, 1.3f, 0), new(2.1f, 1.4f, 4.8f)) : all;
    }

    IEnumerable<MeshRenderer> Fixed(Node look)
    {
        return look.GetAllBelow<MeshRenderer>(inactive: true).Where(part => part.Mesh != null && !LXDrivetrain.IsWheel(part.Node)
            && !part.Node.Name.StartsWith("LX ", StringComparison.Ordinal) && !Moves(part.Node));

        bool Moves(Node part) => Turret?.Holds(part) == true
            || (part.Name.StartsWith("Rotor_", StringComparison.Ordinal) || (part.Parent is { } above && above != look && Moves(above)));
    }

    /// <summary>What stops bullets and walls: its hull, and a box around an armoured turret.</summary>
    void Harden(Model model, Node look)
    {
        look.GetAllBelow<Collider>(inactive: true).ForEach(static solid => solid.Destroy());
        // without springs it stands on its hull
        if (Kind.Heli) Add(BodyBox with { Min = BodyBox.Min with { Y = 0 } });
        else
        {
            var room = BodyBox with { Min = BodyBox.Min with { Y = Drivetrain.Radius * 1.15f } };
            foreach (var slice in LXHull.Of(model, Fixed(look), room, Drivetrain.Rear, Drivetrain.Front))
            {
                var hull = Node.Add<ConvexCollider>();
                hull.Mesh = slice;
                Finish(hull);
            }
        }
        if (Kind.Heavy && Turret is { Armour: { Empty: false } armour }) Add(armour);

        void Add(Bounds room)
        {
            var box = Node.Add<BoxCollider>();
            (box.Center, box.Size) = (room.Centre, room.Size * new Vector3(0.96f, 1, 0.96f));
            Finish(box);
        }

        // soldiers' limbs don't hold up a truck: who walks asks for himself what is in his way
        void Finish(Collider solid)
        {
            solid.Owner = this;
            solid.Material = steel;
            solid.PassesThrough = 1u << LXLayers.Soldiers;
        }
    }
}
