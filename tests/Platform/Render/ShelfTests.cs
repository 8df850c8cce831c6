/*
 * Takes and gives back stretches of a Shelf.Room in random order and keeps its own record beside
 * it. An array notes for each place which round owns it, so an overlap shows at once as a place
 * that isn't 0.
 */
namespace Lorvex.Tests;

public class ShelfTests
{
    /// <summary>Meshes come and go for weeks: none may lie on another, and all room must come back.</summary>
    [Fact]
    public void StretchesNeverOverlapAndTheirRoomComesBack()
    {
        const int length = 1000;
        var random = new Random(5);
        var room = new Shelf.Room(length);
        var taken = new List<(int From, int Many)>();
        var owners = new int[length];
        // Rounds count from 1 because 0 marks a free place.
        for (var round = 1; round <= 5000; round++)
        {
            var many = random.Next(1, 120);
            // Take answers -1 when no gap is long enough. The round then falls through to the
            // other branch and gives a stretch back, so a full room empties again.
            if (random.Next(2) == 0 && room.Take(many) is >= 0 and var from)
            {
                taken.Add((from, many));
                Assert.All(owners[from..(from + many)], static owner => Assert.Equal(0, owner));
                owners.AsSpan(from, many).Fill(round);
            }
            else if (taken.Count > 0)
            {
                var gone = taken[random.Next(taken.Count)];
                taken.Remove(gone);
                room.Give(gone.From, gone.Many);
                owners.AsSpan(gone.From, gone.Many).Clear();
            }
        }
        foreach (var (from, many) in taken) room.Give(from, many);
        Assert.True(room.Empty);
        // Getting the whole length in one stretch proves that the returned pieces have grown
        // together.
        Assert.Equal(0, room.Take(length));
        Assert.Equal(-1, room.Take(1));
    }
}
