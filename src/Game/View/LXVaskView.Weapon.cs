namespace Lorvex;

/// <summary>The weapon that he sees: its pieces, what is fixed to it, and what his hands do with it.</summary>
public static partial class LXVaskView
{
    static LXWeaponDef? shownAs;

    /// <summary>Left and right, as the weapon's own nodes: where his wrists are.</summary>
    static readonly Node?[] wrists = new Node?[2];

    static Rig? rig;
    static Clip? hold, partial, empty, cycle;
    static Node? bolt, load;
    static Vector3 boltHome;

    /// <summary>What is loaded into a launcher, seen while it is there.</summary>
    static bool loadShows;

    /// <summary>How far the hands are into a reload, and how far they have left the usual hold for it.</summary>
    static float reloading, leaving;

    /// <summary>Builds the weapon anew: he has taken another one.</summary>
    static void Take(LXGun rifle, LXBrain me)
    {
        // at once: its pieces have the same names as those of the next one
        if (weapon) weapon.DestroyNow();
        shownAs = rifle.Def;
        weapon = new Node("Weapon", carry);
        LXWeaponModel.Build(weapon, rifle.Kit);
        if (rifle.Kit is { Round: { } round } kit) LXWeaponModel.Show(weapon, "Round", round, kit.RoundMaterials, kit.RoundPosition);
        foreach (var piece in weapon.GetAllBelow<MeshRenderer>(inactive: true)) Hold(piece);
        bolt = weapon.Child("Bolt");
        load = weapon.Child("Magazine") ?? weapon.Child("Round");
        boltHome = bolt?.LocalPosition ?? default;
        loadShows = rifle.Launcher;
        wrists[0] = new Node("Left", weapon);
        wrists[1] = new Node("Right", weapon);

        var moves = MovesOf(rifle.Def.KitPath)?.Clips ?? [];
        Clip? Named(string name) => moves.Find(clip => clip.Name == name);
        hold = Named("hold");
        partial = Named("partial");
        empty = Named("empty");
        cycle = Named("cycle");
        rig = new Rig(root!);
        atHandguard = hold?.Tracks.First(static track => track.Bone == "Left").Positions[0] ?? default;
        leaving = 0;
        fitted = -1;
        Dress(me);
        builtIn = LXBuiltinScope.Fit(rifle, weapon)?.Lens;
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
        if (hold != null) rig!.Pose(hold, 0);
        var progress = rifle.HandsAt(rifle.Def.Class == LXWeaponClass.Marksman ? fromAbove : fromBelow);
        var since = (float)(Time.Now - firedAt);
        if (progress > 0) reloading = progress;
        // who is interrupted takes his hands back, he doesn't jump
        leaving = progress > 0 ? 1 : Smooth.Toward(leaving, 0, Leave * Time.Delta);
        var clip = rifle.ReloadFromEmpty ? empty : partial;
        if (leaving > 0 && clip != null) rig!.Pose(clip, progress > 0 ? progress : reloading, Smooth.Step(leaving));
        else if (cycle != null && since < CycleSeconds(rifle)) rig!.Pose(cycle, since / CycleSeconds(rifle));
        else if (bolt && cycle == null && progress == 0)
            bolt.LocalPosition = boltHome - Vector3.UnitZ * (rifle.BoltTravel * (rifle.LockedBack ? 1 : Thrown(since)));
        if (loadShows && load) load.Active = rifle.Loaded > 0 || progress > 0;
        TakeForegrip();
    }

    /// <summary>A grip below the handguard, and how his left hand holds it.</summary>
    static Node? foregrip;
    static Clip? aroundForegrip;

    /// <summary>Where the left wrist is while that hand lies on the handguard.</summary>
    static Vector3 atHandguard;

    /// <summary>The left hand takes that grip where it would lie on the handguard; away from there it does its work.</summary>
    static void TakeForegrip()
    {
        const float Near = 0.1f;
        if (!foregrip || aroundForegrip == null) return;
        var hand = wrists[0]!;
        var share = 1 - Smooth.Step(Vector3.Distance(hand.LocalPosition, atHandguard) / Near);
        if (share == 0) return;
        rig!.Pose(aroundForegrip, 0, share);
        hand.LocalPosition += share * foregrip!.LocalPosition;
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

    static int fitted;

    /// <summary>What he looks through, if it magnifies; and what the weapon was built with.</summary>
    static LXScope? lens, builtIn;

    /// <summary>The glass that magnifies what he sees now.</summary>
    internal static LXScope? Glass => Looking && lens is { Live: true } && lens ? lens : null;

    /// <summary>Sights, silencers and lamps hang on the soldier's own weapon: he sees copies of them in the same places.</summary>
    static void Fit(LXGun rifle)
    {
        // the scope that it was built with can be changed for one that shows warmth
        if (builtIn) builtIn!.Thermal = LXMods.HasOn(Brain, rifle.Def.Id, LXAttachment.ThermalMode);
        var count = 0;
        foreach (var part in rifle.Node.Children)
            if (part && part.Active && (part.Name.StartsWith("LX ", StringComparison.Ordinal) || part.Name == "Magazine"))
                count += part.Id + part.Children.Length;
        if (count == fitted) return;
        fitted = count;
        lens = builtIn;
        foregrip = null;
        foreach (var old in weapon!.Children.ToArray().Concat(load ? load!.Children.ToArray() : []))
            if (old.Name.StartsWith("LX ", StringComparison.Ordinal))
                old.Destroy();
        foreach (var part in rifle.Node.Children)
        {
            if (!part || !part.Active || !part.Name.StartsWith("LX ", StringComparison.Ordinal)) continue;
            var copy = part.Copy();
            copy.SetParent(weapon, keepWorldPose: false);
            copy.SetLocalPose(part.LocalPosition, part.LocalRotation);
            var what = LXAttachment.Of(part);
            if (what?.On == LXAttachment.Spot.Handguard) foregrip = copy;
            foreach (var piece in copy.GetAllBelow<VisibleComponent>(inactive: true)) Hold(piece);
            if (what is { Zoom: > 1 }) lens = LXScope.Fit(copy, rifle, weapon!, what.Zoom, what.Thermal);
            else if (what is { On: LXAttachment.Spot.Top }) LXReflex.Fit(copy, rifle, weapon!, what);
        }
        if (foregrip) aroundForegrip ??= Resources.Get<Model>(Folder + "Moves/foregrip")?.Clips[0];
        // what is wound around the magazine goes with it
        if (rifle.Node.Child("Magazine") is { } magazine && load)
            foreach (var tape in magazine.Children)
            {
                var copy = tape.Copy();
                copy.SetParent(load, keepWorldPose: false);
                foreach (var piece in copy.GetAllBelow<VisibleComponent>(inactive: true)) Hold(piece);
            }
        // who looks through an optic isn't to see the iron sights in it
        if (weapon!.Child("Receiver") is { } receiver && receiver.Get<MeshRenderer>() is { } steel)
            LXMods.IronApply(steel, receiver.LocalPosition, rifle.Def, without: LXMods.HasOptic(weapon));
    }

    /// <summary>Where the shown weapon's muzzle is, ahead of a silencer, and where it points.</summary>
    public static bool FlashPoint(LXGun rifle, out Vector3 point, out Vector3 direction)
    {
        point = default;
        direction = default;
        if (!Owns(rifle) || !weapon) return false;
        var front = rifle.MuzzleLocal + 0.01f * Vector3.UnitZ;
        foreach (var part in weapon.Children)
            if (part && LXAttachment.Of(part) is { On: LXAttachment.Spot.Muzzle })
                foreach (var piece in part.GetAllBelow<MeshRenderer>())
                    front.Z = MathF.Max(front.Z, part.LocalPosition.Z + (piece.Mesh?.Bounds.Max.Z ?? 0) + 0.01f);
        point = InWorld(weapon.PointToWorld(front));
        direction = weapon.Forward;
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
