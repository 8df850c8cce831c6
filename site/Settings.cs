using Microsoft.Extensions.Configuration.Json;

namespace Lorvex.Site;

/// <summary>A file of settings that is read again when it changes. If it can't be, what it said before stays.</summary>
public sealed class Settings(SettingsFile file) : JsonConfigurationProvider(file)
{
    public override void Load(Stream stream)
    {
        try
        {
            base.Load(stream);
        }
        // with a comma too few all rights would be gone
        catch (FormatException error) when (Data.Count > 0)
        {
            file.Complain($"{file.Path} can't be read, so what it said before stays: {error.InnerException?.Message}");
        }
    }
}

public sealed class SettingsFile(JsonConfigurationSource like, Action<string> complain) : JsonConfigurationSource
{
    public readonly Action<string> Complain = complain;

    public override IConfigurationProvider Build(IConfigurationBuilder builder)
    {
        FileProvider = like.FileProvider;
        Path = like.Path ?? "";
        Optional = like.Optional;
        ReloadOnChange = like.ReloadOnChange;
        EnsureDefaults(builder);
        return new Settings(this);
    }
}
