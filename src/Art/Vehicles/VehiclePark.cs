/*
 * Turns a table of names and build methods into one recipe for each vehicle. When a recipe's work
 * runs, it makes a fresh Coach, lets the build method fill it and saves it under the name from the
 * table.
 */
namespace Lorvex.Art;

/// <summary>Everything that drives and flies with a crew: one file for each.</summary>
static class VehiclePark
{
    static readonly (string Name, Action<Coach> Build)[] all = [("veh_m1114", Humvee.Build), ("veh_tigr", Tigr.Build),
        ("test_ural", car => Truck.Build(car, "green", open: false)), ("test_ural_ua", car => Truck.Build(car, "olive", open: true)),
        ("veh_btr80", car => Carrier.Build(car, "green")), ("veh_btr80_ua", car => Carrier.Build(car, "olive")),
        ("test_l200", car => Pickup.Build(car, "olive", gun: false)), ("test_dshk", car => Pickup.Build(car, "sand", gun: true)),
        ("test_bmp2", Bmp.Build), ("test_t64", Tanks.Kharkiv), ("test_t90", Tanks.Tagil), ("test_matv", Mrap.Build),
        ("test_mi8_ru", car => Helicopter.Build(car, "green")), ("test_mi8_ua", car => Helicopter.Build(car, "olive")),
            ("Lorvex/Private/gerbera", StrikeDrone.Build)];

    /// <summary>
    /// A name with a slash, as Lorvex/Private/gerbera, is already the whole path; others get a
    /// prefix, so veh_tigr becomes Lorvex/Models/veh_tigr.
    /// </summary>
    [Recipes]
    static IEnumerable<Recipe> All() => all.Select(vehicle => new Recipe(vehicle.Name.Contains('/') ? vehicle.Name : "Lorvex/Models/"
        + vehicle.Name, work =>
    {
        var coach = new Coach();
        vehicle.Build(coach);
        coach.Save(work, vehicle.Name);
    }, 2));
}
