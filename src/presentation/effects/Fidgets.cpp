/*
 * Moves, turns, scales or throws the object that each component sits on. Rotate and ThrowRandom
 * start from whatever state the object is in, whereas Vibrate and Hover_Float_Bounce store its
 * scale or position in OnEnabled and write values based on that copy. They therefore override what
 * other code writes to the same scale or position in the meantime.
 */
#include "presentation/effects/Fidgets.h"
#include "engine/physics/RigidBody.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

void Rotate::Describe(TypeOf<Rotate>& type)
{
    type.Field("Rotate_X", &Rotate::Rotate_X);
    type.Field("Rotate_Y", &Rotate::Rotate_Y);
    type.Field("Rotate_Z", &Rotate::Rotate_Z);
    type.Field("Rotation_Speed", &Rotate::Rotation_Speed);
    type.Field("Reverse_Rotation", &Rotate::Reverse_Rotation);
}

// The turns follow one another, each around an axis as the previous turn left it. Rotations do not
// commute, so another order would give another result.
void Rotate::turn(float degrees)
{
    if (Rotate_X)
        Self().Turn(degrees, Vector3::Right());
    if (Rotate_Y)
        Self().Turn(degrees, Vector3::Up());
    if (Rotate_Z)
        Self().Turn(degrees, Vector3::Forward());
}

void Rotate::OnEnabled() { turn(static_cast<float>(Shown::Here().Chance.Int(0, 360))); }

void Rotate::OnFrame() { turn((Reverse_Rotation ? -Rotation_Speed : Rotation_Speed) * Time().Delta); }

void Vibrate::Describe(TypeOf<Vibrate>& type)
{
    type.Field("amplitude", &Vibrate::amplitude);
    type.Field("speed", &Vibrate::speed);
    type.Field("Vibrate_X", &Vibrate::Vibrate_X);
    type.Field("Vibrate_Y", &Vibrate::Vibrate_Y);
    type.Field("Vibrate_Z", &Vibrate::Vibrate_Z);
}

void Vibrate::OnFrame()
{
    // The sine runs from -1 to 1, so with an amplitude of 1 a stored scale of 1 swings between 0
    // and 2.
    const float swell = amplitude * static_cast<float>(std::sin(speed * Time().Now));
    Self().SetLocalScale(_scale + Vector3(Vibrate_X ? swell : 0, Vibrate_Y ? swell : 0, Vibrate_Z ? swell : 0));
}

void Hover_Float_Bounce::Describe(TypeOf<Hover_Float_Bounce>& type)
{
    type.Field("Bounce_X", &Hover_Float_Bounce::Bounce_X);
    type.Field("Bounce_Y", &Hover_Float_Bounce::Bounce_Y);
    type.Field("Bounce_Z", &Hover_Float_Bounce::Bounce_Z);
    type.Field("Amplitude_X", &Hover_Float_Bounce::Amplitude_X);
    type.Field("Amplitude_Y", &Hover_Float_Bounce::Amplitude_Y);
    type.Field("Amplitude_Z", &Hover_Float_Bounce::Amplitude_Z);
    type.Field("Speed", &Hover_Float_Bounce::Speed);
    type.Field("Randomize_Positions", &Hover_Float_Bounce::Randomize_Positions);
    type.Field("RandomRangeMax", &Hover_Float_Bounce::RandomRangeMax);
    type.Field("Initial_Offset", &Hover_Float_Bounce::Initial_Offset);
}

void Hover_Float_Bounce::step()
{
    const double angle = Speed * (Time().Now + Initial_Offset);
    const auto sine = static_cast<float>(std::sin(angle)), cosine = static_cast<float>(std::cos(angle));
    if (Bounce_X)
        _position.X += Amplitude_X * cosine;
    if (Bounce_Y)
        _position.Y += Amplitude_Y * sine;
    // X already uses the cosine, so Z takes the sine if both are on. A quarter period apart, they
    // trace a loop instead of a straight line.
    if (Bounce_Z)
        _position.Z += Amplitude_Z * (Bounce_X ? sine : cosine);
    Self().SetLocalPosition(_position);
}

void Hover_Float_Bounce::OnEnabled()
{
    _position = Self().LocalPosition();
    // The clock stands still during this loop, so Initial_Offset advances instead, by 0.015 s a
    // step: 100 steps put it 1.5 s ahead. The offset keeps that lead, and OnFrame continues the
    // same curve from there.
    for (int left = Randomize_Positions ? Shown::Here().Chance.Int(1, RandomRangeMax) : 0; left > 0; --left)
    {
        step();
        Initial_Offset += 0.015f;
    }
}

void Hover_Float_Bounce::OnFrame()
{
    if (Time().Delta > 0) // while paused, the steps would not change and would carry the object away
        step();
}

void ThrowRandom::Describe(TypeOf<ThrowRandom>& type)
{
    type.Field("throwObject", &ThrowRandom::throwObject);
    type.Field("distanceXZ", &ThrowRandom::distanceXZ);
    type.Field("distanceY", &ThrowRandom::distanceY);
    type.Field("scaleThrow", &ThrowRandom::scaleThrow);
    type.Field("torqueScale", &ThrowRandom::torqueScale);
}

void ThrowRandom::OnEnabled()
{
    RigidBody& body = *Find<RigidBody>();
    if (throwObject)
    {
        // With the default distances, the push is -3 to 3 sideways and 3 to 10 upwards, before the
        // factor of 150 to 300 below. The lower limit for Y keeps the throw going upwards.
        const Vector3 force =
            Chance().Vector({-distanceXZ, 0.3f * distanceY, -distanceXZ}, {distanceXZ, distanceY, distanceXZ});
        body.AddForce(force * Chance().Float(0.5f * scaleThrow, scaleThrow));
    }
    const Vector3 torque = Chance().Vector({5, 5, 5}, {20, 20, 20});
    body.AddTorque(torque * Chance().Float(10 * torqueScale, 30 * torqueScale));
}

} // namespace tarnwick
