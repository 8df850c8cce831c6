namespace Lorvex.Platform;

/// <summary>A number, or any number between two: <c>Life = 5</c>, <c>Life = (9, 13)</c>.</summary>
public readonly record struct Between(float Least, float Most)
{
    public static implicit operator Between(float number) => new(number, number);
    public static implicit operator Between((float Least, float Most) numbers) => new(numbers.Least, numbers.Most);

    public float Pick() => Least == Most ? Least : Rand.Range(Least, Most);
}
