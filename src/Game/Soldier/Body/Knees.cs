namespace Lorvex;

/// <summary>They give before he jumps, and take up his weight when he lands.</summary>
sealed class Knees
{
    /// <summary>Half the time that they take to bend or to stretch.</summary>
    const float Seconds = 0.18f;

    double until;
    float wanted, speed;

    /// <summary>Metres by which he is lower than if he stood.</summary>
    public float Bent { get; private set; }

    /// <summary>In this step.</summary>
    public void Bend(float metres)
    {
        until = Time.Now;
        wanted = metres;
    }

    /// <param name="fall">Metres a second.</param>
    public void TakeUp(float fall) => speed = MathF.Max(speed, fall);

    /// <summary>No faster than he would fall.</summary>
    public void Step(float dt) => Bent = Smooth.Spring(Bent, Time.Now <= until ? wanted : 0, ref speed, Seconds, dt);
}
