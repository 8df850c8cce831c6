namespace Lorvex.Platform;

/// <summary>Runs a callback so that its failure is logged and stops nothing else.</summary>
public static class Guard
{
    public static void Call(Component component, Action<Component> callback)
    {
        using var piece = Delays.Of(component);
        try
        {
            callback(component);
        }
        catch (Exception error)
        {
            Log.Exception(error, component.ToString());
        }
    }

    /// <summary>Tells all who listen, whatever one of them does.</summary>
    public static void Tell(Action? listeners, string what)
    {
        foreach (var listener in listeners?.GetInvocationList() ?? []) Call((Action)listener, what);
    }

    public static void Call(Action callback, string what)
    {
        using var piece = Delays.Of(what);
        try
        {
            callback();
        }
        catch (Exception error)
        {
            Log.Exception(error, what);
        }
    }
}
