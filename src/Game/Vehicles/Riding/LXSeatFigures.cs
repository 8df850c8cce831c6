using System.Globalization;

namespace Lorvex;

/// <summary>
/// For whoever keeps order and fits seats to a vehicle: while he looks out of one, where it is and what is measured around it. Metres, in
/// the vehicle.
/// </summary>
[NoLayoutPass]
public sealed class LXSeatFigures : Component
{
    static readonly Style style = new() { Font = LXUiSkin.Font, Size = 1.8f, Align = Align.MiddleLeft, Text = new(1, 1, 0.6f) };

    protected override void DrawGui()
    {
        if (Gui.Pass != GuiPass.Repaint || !LXGameMaster.CanUse || !LXRiding.FromSeat || !LXPlaying.Is<LXRiding>()) return;
        var width = Gui.ScaleTo(100);
        Gui.Label(new Rect(2, 93, 0.9f * width, 5), Text(LXNet.MyVehicle!, LXNet.MySeat), style);
    }

    static string Text(LXCar car, int number)
    {
        var seat = car.Seats[number];
        var box = car.BodyBox;
        var model = car.Node.Child("LX model");
        return $"SEAT {car.Kind.Id} #{number} {(car.Puppet ? "copy" : "host")} hip {At(seat.At)} eye {At(seat.Eye)}"
            + $" box {At(box.Centre)}/{At(box.Size / 2)}"
            + $" model {(model == null ? "-" : $"{At(model.LocalPosition)} x{Two(model.LocalScale.X)}")}"
            + $" cam {(Camera.Main is { } view ? At(car.Node.PointToLocal(view.Node.Position)) : "-")} scale {At(car.Node.Scale)}";
    }

    static string At(Vector3 at) => $"({Two(at.X)}, {Two(at.Y)}, {Two(at.Z)})";

    static string Two(float number) => number.ToString("0.00", CultureInfo.InvariantCulture);
}
