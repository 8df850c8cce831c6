namespace Lorvex.Platform;

/// <summary>Runs a callback so that its failure is logged and stops nothing else.</summary>
public static class Guard
{
    public static void Call(Component component, Action<Component> callback)
    {
        try
        {
            callback(component);
        }
        catch (Exception error)
        {
            Log.Exception(error, component.ToString());
        }
    }

    public static void Call(Action callback, string what)
    {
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
