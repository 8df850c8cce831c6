using System.Diagnostics;

namespace Lorvex.Tests;

/// <summary>Who mistypes something, or asks for what can't be, reads a sentence before anything begins.</summary>
public sealed class CommandLineTests
{
    [Theory]
    [InlineData("-headless -exportmap somewhere", "-exportmap has to draw: say -offscreen")]
    [InlineData("-headless -lxserver -port 0", "-port 0: it takes a number from 1")]
    [InlineData("-bots 55", "-bots does something only with -lxserver")]
    [InlineData("-headless -lxserver 7777", "7777 belongs to no switch")]
    [InlineData("-headles", "-headles is unknown")]
    public void WhatMakesNoSenseIsRefused(string switches, string sentence)
    {
        using var game = Process.Start(new ProcessStartInfo("dotnet", [Path.Combine(AppContext.BaseDirectory, "Lorvex.dll"),
            .. switches.Split(' ')]) { RedirectStandardError = true })!;
        Assert.Contains(sentence, game.StandardError.ReadToEnd());
        game.WaitForExit();
        Assert.Equal(2, game.ExitCode);
    }
}
