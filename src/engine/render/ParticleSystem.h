#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/render/Material.h"
#include "engine/render/Mesh.h"
#include "engine/world/Component.h"
#include <optional>

namespace tarnwick
{

/// A live particle, in world space.
struct Particle
{
    Vector3 Position, Velocity;
    /// In degrees, and degrees per second. Flat particles use only z.
    Vector3 Rotation, Spin;
    float Size = 1;
    Colour32 Colour{255, 255, 255, 255};
    /// The total lifetime, and the time that is left, in seconds.
    float Lifetime = 1, Remaining = 1;
};

/// Individual values for an emitted particle. All others are taken from the system's settings.
struct ParticleStart
{
    std::optional<Vector3> Position, Velocity, Rotation;
    std::optional<float> Size, Lifetime;
    std::optional<Colour32> Colour;
};

/// Emits particles: sparks, smoke, fire, flying voxels. It also works without a window: code can count, read and move
/// the particles.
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
        /// Faces the camera and is stretched in the direction of movement.
        Streak,
        /// A small lit cube, or `Shape` if that is set.
        Solid
    };

    // Emission.
    float Duration = 1;
    bool Loops = true;
    bool PlaysAtOnce = true;
    bool EmissionOn = true;
    /// Particles per second.
    float Rate = 10;
    /// The number of particles that are emitted at the start.
    int Burst = 0;
    int MaxCount = 1000;

    // Origin: a sphere or, if the angle is set, a cone along the forward direction; in local units.
    float Radius = 0;
    /// Half the angle of the cone, in degrees. Below zero, particles fly in all directions.
    float ConeAngle = -1;

    // Initial values. Sizes and speeds are multiplied by the object's scale.
    Span Lifetime, Speed, Size;
    /// Each particle gets a random colour between the two.
    Colour ColourA = Colour::White(), ColourB = Colour::White();
    Vector3 StartRotation;
    bool RandomRotation = false;
    Span Spin{0, 0};

    // Changes during their lifetime.
    /// As a multiple of the world's gravity, 9.81.
    float Gravity = 0;
    /// The rate at which particles slow down, per second.
    float Drag = 0;
    float SizeAtEnd = 1;
    Colour ColourAtEnd = Colour::White();
    /// The time in which particles fade in, in seconds.
    float FadeIn = 0;
    /// The world's y coordinate at which particles bounce. By default, it is far below.
    float Floor = -1e9f;
    float Bounce = 0.4f;
    /// If true, the particles move with the object.
    bool MovesAlong = false;

    // Appearance.
    Form Look = Form::Flat;
    float StreakLength = 0.1f;
    /// Multiplies the size at which all particles are drawn, for example while what burns fades out.
    float DrawnSize = 1;
    std::shared_ptr<tarnwick::Material> Material;
    std::shared_ptr<Mesh> Shape;

    static void Describe(TypeOf<ParticleSystem>& type);

    /// Starts this system and those below it.
    void Play();
    /// Stops emitting, in this system and those below it. Live particles remain until the end of their lifetime.
    void Stop();
    /// Resets this system and those below it, and removes their particles.
    void Rewind();
    bool IsPlaying() const { return _playing; }
    /// True if this system or one below it is playing or has live particles.
    bool IsAlive() const;
    float Time() const { return _time; }

    /// Emits exactly one particle, playing or not, unless there are already MaxCount.
    void Emit(const ParticleStart& start);
    void Emit(int count);
    /// The particles may be changed.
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
