#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/world/Component.h"
#include <optional>

namespace tarnwick
{

/// A live particle, in the world.
struct Particle
{
    Vector3 Position, Velocity;
    /// Degrees and degrees a second; flat ones use z alone.
    Vector3 Rotation, Spin;
    float Size = 1;
    Colour32 Colour{255, 255, 255, 255};
    /// Seconds it lives in all and has left.
    float Lifetime = 1, Remaining = 1;
};

/// What one emitted particle differs in; the rest comes from the system's settings.
struct ParticleStart
{
    std::optional<Vector3> Position, Velocity, Rotation;
    std::optional<float> Size, Lifetime;
    std::optional<Colour32> Colour;
};

/// Sparks, smoke, fire, flying voxels. Lives without a window too: code counts, reads and moves the particles.
class ParticleSystem : public Component
{
public:
    struct Span
    {
        float Least = 1, Most = 1;
        static void Describe(TypeOf<Span>& type);
    };
    enum class Form
    {
        /// Faces the camera.
        Flat,
        /// Faces the camera and is drawn out along its way.
        Streak,
        /// A small lit cube, or `Shape` when that is set.
        Solid
    };

    // How it emits.
    float Duration = 1;
    bool Loops = true;
    bool PlaysAtOnce = true;
    bool EmissionOn = true;
    /// A second.
    float Rate = 10;
    /// So many in the first moment.
    int Burst = 0;
    int MaxCount = 1000;

    // Where from: a sphere, or a cone along the forward direction when the angle is set; in local units.
    float Radius = 0;
    /// Half the cone, in degrees; below zero they fly to all sides.
    float ConeAngle = -1;

    // What with. Sizes and speeds are multiplied by the object's scale.
    Span Lifetime, Speed, Size;
    /// Random between both ends.
    Colour ColourA = Colour::White(), ColourB = Colour::White();
    Vector3 StartRotation;
    bool RandomRotation = false;
    Span Spin{0, 0};

    // How they live on.
    /// Times the world's gravity of 9.81.
    float Gravity = 0;
    /// The part of the speed lost in a second.
    float Drag = 0;
    float SizeAtEnd = 1;
    Colour ColourAtEnd = Colour::White();
    /// Seconds over which they fade in.
    float FadeIn = 0;
    /// They bounce there, in the world's y; far below by default.
    float Floor = -1e9f;
    float Bounce = 0.4f;
    /// They follow the object.
    bool MovesAlong = false;

    // What they look like.
    Form Look = Form::Flat;
    float StreakLength = 0.1f;
    std::shared_ptr<tarnwick::Material> Material;
    std::shared_ptr<Mesh> Shape;

    static void Describe(TypeOf<ParticleSystem>& type);

    /// Starts it, and those below it.
    void Play();
    /// Emits no more, nor do those below it; live particles end their lives.
    void Stop();
    /// Back to the beginning without particles, those below it too.
    void Rewind();
    bool IsPlaying() const { return _playing; }
    /// Whether it or one below it plays or has live particles.
    bool IsAlive() const;
    float Time() const { return _time; }

    /// Exactly one, playing or not, unless there are MaxCount already.
    void Emit(const ParticleStart& start);
    void Emit(int count);
    /// May be written back to.
    std::vector<Particle>& Particles() { return _particles; }
    const std::vector<Particle>& Particles() const { return _particles; }
    int Count() const { return static_cast<int>(_particles.size()); }

    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

private:
    void start();
    void move(float seconds);

    std::vector<Particle> _particles;
    float _time = 0, _due = 0;
    bool _playing = false;
    Vector3 _lastPosition;
};

} // namespace tarnwick
