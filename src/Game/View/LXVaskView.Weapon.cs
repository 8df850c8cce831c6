namespace Lorvex;

/// <summary>The weapon that he sees: its pieces, what is fixed to it, and what his hands do with it.</summary>
public static partial class LXVaskView
{
    sealed partial class Memory
    {
        public LXWeaponDef? ShownAs;

        /// <summary>Left and right, as the weapon's own nodes: where his wrists are.</summary>
        public readonly Node?[] Wrists = new Node?[2];

        public Rig? Rig;
        public Clip? Hold, Partial, Empty, Cycle;
        public Node? Bolt, Load;
        public Vector3 BoltHome;

        /// <summary>What is loaded into a launcher, seen while it is there.</summary>
        public bool LoadShows;

        /// <summary>How far the hands are into a reload, and how far they have left the usual hold for it.</summary>
        public float Reloading, Leaving;

        /// <summary>A grip below the handguard, and how his left hand holds it.</summary>
        public Node? Foregrip;
        public Clip? AroundForegrip;

        /// <summary>Where the left wrist is while that hand lies on the handguard.</summary>
        public Vector3 AtHandguard;

        public int Fitted;

        /// <summary>What he looks through, if it magnifies; and what the weapon was built with.</summary>
        public LXScope? Lens, BuiltIn;
    }

    /// <summary>Builds the weapon anew: he has taken another one.</summary>
    static void Take(LXGun rifle, LXBrain me)
    {
        var now = Now;
        // at once: its pieces have the same names as those of the next one
        if (now.Weapon) now.Weapon.DestroyNow();
        now.ShownAs = rifle.Def;
        now.Weapon = new Node("Weapon", now.Carry);
        LXWeaponModel.Build(now.Weapon, rifle.Kit);
        if (rifle.Kit is { Round: { } round } kit) LXWeaponModel.Show(now.Weapon, "Round", round, kit.RoundMaterials, kit.RoundPosition);
        foreach (var piece in now.Weapon.GetAllBelow<MeshRenderer>(inactive: true)) Hold(piece);
        now.Bolt = now.Weapon.Child("Bolt");
        now.Load = now.Weapon.Child("Magazine") ?? now.Weapon.Child("Round");
        now.BoltHome = now.Bolt?.LocalPosition ?? default;
        now.LoadShows = rifle.Def.Launcher;
        now.Wrists[0] = new Node("Left", now.Weapon);
        now.Wrists[1] = new Node("Right", now.Weapon);

        var moves = MovesOf(rifle.Def.KitPath)?.Clips ?? [];
        Clip? Named(string name) => moves.Find(clip => clip.Name == name);
        now.Hold = Named("hold");
        now.Partial = Named("partial");
        now.Empty = Named("empty");
        now.Cycle = Named("cycle");
        now.Rig = new Rig(now.Root!);
        now.AtHandguard = now.Hold?.Tracks.First(static track => track.Bone == "Left").Positions[0] ?? default;
        now.Leaving = 0;
        now.Fitted = -1;
        Dress(me);
        now.BuiltIn = LXBuiltinScope.Fit(rifle, now.Weapon)?.Lens;
        // another thread reads what the hands do with his others: he may draw them in a hurry
        foreach (var other in (ReadOnlySpan<LXGun?>)[me.Primary, me.Sidearm, me.Launcher])
            if (other && other != rifle) Task.Run(() => MovesOf(other!.Def.KitPath));
    }

    /// <summary>What the arms do with a weapon. Reads it, on any thread.</summary>
    public static Model? MovesOf(string kitPath) => Resources.Get<Model>(Folder + "Moves/" + Path.GetFileName(kitPath));

    static void Hold(VisibleComponent piece)
    {
        piece.Held = true;
        piece.Shadows = ShadowMode.Off;
    }

    /// <summary>Hands, magazine and bolt, as far as the reload is, or between two shots of a weapon that is worked by hand.</summary>
    static void Move(LXGun rifle)
    {
        const float Leave = 7;
        var now = Now;
        if (now.Hold != null) now.Rig!.Pose(now.Hold, 0);
        var progress = rifle.HandsAt(rifle.Def.Class == LXWeaponClass.Marksman ? fromAbove : fromBelow);
        var since = (float)(Time.Now - now.FiredAt);
        if (progress > 0) now.Reloading = progress;
        // who is interrupted takes his hands back, he doesn't jump
        now.Leaving = progress > 0 ? 1 : Smooth.Toward(now.Leaving, 0, Leave * Time.Delta);
        var clip = rifle.ReloadFromEmpty ? now.Empty : now.Partial;
        if (now.Leaving > 0 && clip != null) now.Rig!.Pose(clip, progress > 0 ? progress : now.Reloading, Smooth.Step(now.Leaving));
        else if (now.Cycle != null && since < CycleSeconds(rifle)) now.Rig!.Pose(now.Cycle, since / CycleSeconds(rifle));
        else if (now.Bolt && now.Cycle == null && progress == 0)
            now.Bolt.LocalPosition = now.BoltHome - Vector3.UnitZ * (rifle.BoltTravel * (rifle.LockedBack ? 1 : Thrown(since)));
        if (now.LoadShows && now.Load) now.Load.Active = rifle.Loaded > 0 || progress > 0;
        TakeForegrip();
    }

    /// <summary>The left hand takes that grip where it would lie on the handguard; away from there it does its work.</summary>
    static void TakeForegrip()
    {
        const float Near = 0.1f;
        var now = Now;
        if (!now.Foregrip || now.AroundForegrip == null) return;
        var hand = now.Wrists[0]!;
        var share = 1 - Smooth.Step(Vector3.Distance(hand.LocalPosition, now.AtHandguard) / Near);
        if (share == 0) return;
        now.Rig!.Pose(now.AroundForegrip, 0, share);
        hand.LocalPosition += share * now.Foregrip!.LocalPosition;
    }

    /// <summary>Single shells go into a tube; cartridges are pressed down by the thumb.</summary>
    static readonly LXGun.Repeat fromBelow = new(First: 0.255f, Next: 0.365f, Returns: false, Close: 0.835f),
        fromAbove = new(First: 0.73f, Next: 0.5f, Returns: true, Close: 0.76f);

    static float CycleSeconds(LXGun rifle) => MathF.Min(rifle.Def.Interval, 1.3f);

    /// <summary>A shot throws the bolt back, its spring brings it home.</summary>
    static float Thrown(float since)
    {
        const float Back = 0.03f;
        const float Stays = 0.04f;
        const float Home = 0.09f;
        return since < Back ? Smooth.Step(since / Back) : since < Stays ? 1 : since < Home
            ? 1 - Smooth.Step((since - Stays) / (Home - Stays)) : 0;
    }

    // ---- what is fixed to it ----

    /// <summary>The glass that magnifies what he sees now.</summary>
    internal static LXScope? Glass => Looking && Now.Lens is { Live: true } && Now.Lens ? Now.Lens : null;

    /// <summary>Sights, silencers and lamps hang on the soldier's own weapon: he sees copies of them in the same places.</summary>
    static void Fit(LXGun rifle)
    {
        var now = Now;
        // the scope that it was built with can be changed for one that shows warmth
        if (now.BuiltIn) now.BuiltIn!.Thermal = LXMods.HasOn(now.Brain, rifle.Def.Id, LXAttachment.ThermalMode);
        var count = 0;
        foreach (var part in rifle.Node.Children)
            if (part && part.Active && (part.Name.StartsWith("LX ", StringComparison.Ordinal) || part.Name == "Magazine"))
                count += part.Id + part.Children.Length;
        if (count == now.Fitted) return;
        now.Fitted = count;
        now.Lens = now.BuiltIn;
        now.Foregrip = null;
        foreach (var old in now.Weapon!.Children.ToArray().Concat(now.Load ? now.Load!.Children.ToArray() : []))
            if (old.Name.StartsWith("LX ", StringComparison.Ordinal))
                old.Destroy();
        foreach (var part in rifle.Node.Children)
        {
            if (!part || !part.Active || !part.Name.StartsWith("LX ", StringComparison.Ordinal)) continue;
            var copy = part.Copy();
            copy.SetParent(now.Weapon, keepWorldPose: false);
            copy.SetLocalPose(part.LocalPosition, part.LocalRotation);
            var what = LXAttachment.Of(part);
            if (what?.On == LXAttachment.Spot.Handguard) now.Foregrip = copy;
            foreach (var piece in copy.GetAllBelow<VisibleComponent>(inactive: true)) Hold(piece);
            if (what is { Zoom: > 1 }) now.Lens = LXScope.Fit(copy, rifle, now.Weapon!, what.Zoom, what.Thermal);
            else if (what is { On: LXAttachment.Spot.Top }) LXReflex.Fit(copy, rifle, now.Weapon!, what);
        }
        if (now.Foregrip) now.AroundForegrip ??= Resources.Get<Model>(Folder + "Moves/foregrip")?.Clips[0];
        // what is wound around the magazine goes with it
        if (rifle.Node.Child("Magazine") is { } magazine && now.Load)
            foreach (var tape in magazine.Children)
            {
                var copy = tape.Copy();
                copy.SetParent(now.Load, keepWorldPose: false);
                foreach (var piece in copy.GetAllBelow<VisibleComponent>(inactive: true)) Hold(piece);
            }
        // who looks through an optic isn't to see the iron sights in it
        if (now.Weapon!.Child("Receiver") is { } receiver && receiver.Get<MeshRenderer>() is { } steel)
            LXMods.IronApply(steel, receiver.LocalPosition, rifle.Def, without: LXMods.HasOptic(now.Weapon));
    }

    /// <summary>Where the shown weapon's muzzle is, ahead of a silencer, and where it points.</summary>
    public static bool FlashPoint(LXGun rifle, out Vector3 point, out Vector3 direction)
    {
        point = default;
        direction = default;
        var now = Now;
        if (!Owns(rifle) || !now.Weapon) return false;
        var front = rifle.MuzzleLocal + 0.01f * Vector3.UnitZ;
        foreach (var part in now.Weapon.Children)
            if (part && LXAttachment.Of(part) is { On: LXAttachment.Spot.Muzzle })
                foreach (var piece in part.GetAllBelow<MeshRenderer>())
                    front.Z = MathF.Max(front.Z, part.LocalPosition.Z + (piece.Mesh?.Bounds.Max.Z ?? 0) + 0.01f);
        point = InWorld(now.Weapon.PointToWorld(front));
        direction = now.Weapon.Forward;
        return true;
    }

    /// <summary>
    /// What is held is seen in a narrower view: so much less aside it has to be, to lie before the same place of the world.
    /// </summary>
    static float Narrower => Eye is { HeldFieldOfView: > 0 } camera ? Half(camera.HeldFieldOfView) / Half(camera.FieldOfView) : 1;

    static float Half(float view) => MathF.Tan(view * Angles.ToRadians / 2);

    /// <summary>The place in the world that lies behind the same pixel.</summary>
    internal static Vector3 InWorld(Vector3 held)
    {
        if (Eye is not { } camera) return held;
        var seen = camera.Node.PointToLocal(held);
        return camera.Node.PointToWorld(new(seen.X / Narrower, seen.Y / Narrower, seen.Z));
    }
}
