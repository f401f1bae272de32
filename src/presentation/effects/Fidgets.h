#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Rotates its object around the chosen ones of its own axes, starting at a random angle.
class Rotate : public Component
{
public:
    bool Rotate_X = true, Rotate_Y = true, Rotate_Z = true;
    /// Degrees per second.
    float Rotation_Speed = 1;
    bool Reverse_Rotation = false;

    static void Describe(TypeOf<Rotate>& type);
    void OnEnabled() override;
    void OnFrame() override;

private:
    void turn(float degrees);
};

/// Makes its object grow and shrink.
class Vibrate : public Component
{
public:
    float amplitude = 1, speed = 1;
    bool Vibrate_X = true, Vibrate_Y = true, Vibrate_Z = true;

    static void Describe(TypeOf<Vibrate>& type);
    void OnEnabled() override { _scale = Self().LocalScale(); }
    void OnDisabled() override { Self().SetLocalScale(_scale); }
    void OnFrame() override;

private:
    Vector3 _scale;
};

/// Makes its object drift back and forth. The amplitudes are the longest steps in a single frame, and they add up.
class Hover_Float_Bounce : public Component
{
public:
    bool Bounce_X = false, Bounce_Y = true, Bounce_Z = false;
    float Amplitude_X = 1, Amplitude_Y = 1, Amplitude_Z = 1;
    float Speed = 1;
    /// If true, the movement starts a random number of steps ahead.
    bool Randomize_Positions = true;
    int RandomRangeMax = 1000;
    float Initial_Offset = 1;

    static void Describe(TypeOf<Hover_Float_Bounce>& type);
    void OnEnabled() override;
    void OnFrame() override;

private:
    void step();

    Vector3 _position;
};

/// Throws the rigid body of its object and makes it spin when it appears.
class ThrowRandom : public Component
{
public:
    bool throwObject = true;
    float distanceXZ = 3, distanceY = 10, scaleThrow = 300, torqueScale = 1;

    static void Describe(TypeOf<ThrowRandom>& type);
    void OnEnabled() override;
};

} // namespace tarnwick
