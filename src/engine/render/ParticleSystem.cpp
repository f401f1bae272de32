#include "engine/render/ParticleSystem.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/Shown.h"

namespace tarnwick
{

namespace
{
Vector3 onSphere(Random& chance)
{
    float y = chance.Float(-1, 1), angle = chance.Float(0, 2 * Pi), ring = std::sqrt(std::max(0.0f, 1 - y * y));
    return {std::cos(angle) * ring, y, std::sin(angle) * ring};
}
} // namespace

void ParticleSystem::Span::Describe(TypeOf<Span>& type)
{
    type.Field("Least", &Span::Least);
    type.Field("Most", &Span::Most);
}

void ParticleSystem::Describe(TypeOf<ParticleSystem>& type)
{
    type.Field("Duration", &ParticleSystem::Duration).AtLeast(0);
    type.Field("Loops", &ParticleSystem::Loops);
    type.Field("PlaysAtOnce", &ParticleSystem::PlaysAtOnce);
    type.Field("EmissionOn", &ParticleSystem::EmissionOn).Animatable();
    type.Field("Rate", &ParticleSystem::Rate).AtLeast(0).Animatable();
    type.Field("Burst", &ParticleSystem::Burst).AtLeast(0);
    type.Field("MaxCount", &ParticleSystem::MaxCount).AtLeast(0);
    type.Field("Radius", &ParticleSystem::Radius);
    type.Field("ConeAngle", &ParticleSystem::ConeAngle);
    type.Field("Lifetime", &ParticleSystem::Lifetime);
    type.Field("Speed", &ParticleSystem::Speed);
    type.Field("Size", &ParticleSystem::Size);
    type.Field("ColourA", &ParticleSystem::ColourA);
    type.Field("ColourB", &ParticleSystem::ColourB);
    type.Field("StartRotation", &ParticleSystem::StartRotation);
    type.Field("RandomRotation", &ParticleSystem::RandomRotation);
    type.Field("Spin", &ParticleSystem::Spin);
    type.Field("Gravity", &ParticleSystem::Gravity);
    type.Field("Drag", &ParticleSystem::Drag);
    type.Field("SizeAtEnd", &ParticleSystem::SizeAtEnd);
    type.Field("ColourAtEnd", &ParticleSystem::ColourAtEnd);
    type.Field("FadeIn", &ParticleSystem::FadeIn);
    type.Field("Floor", &ParticleSystem::Floor);
    type.Field("Bounce", &ParticleSystem::Bounce);
    type.Field("MovesAlong", &ParticleSystem::MovesAlong);
    type.Field("Look", &ParticleSystem::Look);
    type.Field("StreakLength", &ParticleSystem::StreakLength);
    type.Field("Material", &ParticleSystem::Material);
    type.Field("Shape", &ParticleSystem::Shape);
}

void ParticleSystem::Play()
{
    for (ParticleSystem* system : Self().AllBelow<ParticleSystem>(tarnwick::Look::Everywhere))
        system->start();
}

void ParticleSystem::Stop()
{
    for (ParticleSystem* system : Self().AllBelow<ParticleSystem>(tarnwick::Look::Everywhere))
        system->_playing = false;
}

void ParticleSystem::Rewind()
{
    for (ParticleSystem* system : Self().AllBelow<ParticleSystem>(tarnwick::Look::Everywhere))
    {
        system->_particles.clear();
        system->_time = system->_due = 0;
        system->_playing = false;
    }
}

bool ParticleSystem::IsAlive() const
{
    for (const ParticleSystem* system : Self().AllBelow<ParticleSystem>())
        if (system->_playing || !system->_particles.empty())
            return true;
    return false;
}

void ParticleSystem::start()
{
    if (_playing)
        return;
    _playing = true;
    _time = _due = 0;
    if (EmissionOn)
        Emit(Burst);
}

void ParticleSystem::Emit(int count)
{
    for (int i = 0; i < count; ++i)
        Emit(ParticleStart());
}

void ParticleSystem::Emit(const ParticleStart& start)
{
    if (Count() >= MaxCount)
        return;
    Random& chance = Shown::Here().Chance;
    const Object& self = Self();
    const Vector3 worldScale = self.WorldScale();
    const float scale = (std::abs(worldScale.X) + std::abs(worldScale.Y) + std::abs(worldScale.Z)) / 3;
    auto between = [&](const Span& span) { return LerpUnclamped(span.Least, span.Most, chance.Value()); };

    Particle particle;
    Vector3 out = onSphere(chance);
    if (ConeAngle >= 0)
    {
        float angle = ConeAngle * std::sqrt(chance.Value()), around = chance.Value() * 360;
        out = Quaternion::AroundAxis(around, Vector3::Forward()) *
              (Quaternion::AroundAxis(angle, Vector3::Right()) * Vector3::Forward());
    }
    Vector3 from = ConeAngle >= 0 ? (chance.InUnitSphere() * Radius) : out * (Radius * std::cbrt(chance.Value()));
    particle.Position = start.Position ? *start.Position : self.PointToWorld(from);
    if (MovesAlong) // the next move adds the object's whole movement since the last one
        particle.Position -= self.Position() - _lastPosition;
    particle.Velocity = start.Velocity ? *start.Velocity : self.DirectionToWorld(out) * (between(Speed) * scale);
    particle.Rotation = start.Rotation ? *start.Rotation : StartRotation;
    if (!start.Rotation && RandomRotation)
        particle.Rotation = {chance.Value() * 360, chance.Value() * 360, chance.Value() * 360};
    float spin = between(Spin);
    particle.Spin = Look == Form::Solid ? onSphere(chance) * spin : Vector3(0, 0, spin);
    particle.Size = start.Size ? *start.Size : between(Size) * scale;
    particle.Colour = start.Colour ? *start.Colour : Lerp(ColourA, ColourB, chance.Value()).Bytes();
    particle.Lifetime = particle.Remaining = start.Lifetime ? *start.Lifetime : between(Lifetime);
    _particles.push_back(particle);
}

void ParticleSystem::OnEnabled()
{
    Enlist(Shown::Here().Particles, *this);
    _lastPosition = Position();
    if (PlaysAtOnce)
        start();
}

void ParticleSystem::OnDisabled()
{
    Strike(Shown::Here().Particles, *this);
    _particles.clear();
    _playing = false;
}

void ParticleSystem::OnFrame()
{
    float seconds = tarnwick::Time().Delta;
    move(seconds);
    if (!_playing || seconds <= 0)
        return;
    _time += seconds;
    if (EmissionOn && Rate > 0)
    {
        _due += Rate * seconds;
        int count = static_cast<int>(_due);
        _due -= static_cast<float>(count);
        Emit(std::min(count, MaxCount));
    }
    if (_time >= Duration)
    {
        if (!Loops)
            _playing = false;
        else if (Duration > 0)
        {
            _time = std::fmod(_time, Duration);
            if (EmissionOn)
                Emit(Burst);
        }
    }
}

void ParticleSystem::move(float seconds)
{
    Vector3 along;
    if (MovesAlong)
        along = Position() - std::exchange(_lastPosition, Position());
    if (_particles.empty())
        return;
    const Vector3 fall(0, -9.81f * Gravity * seconds, 0);
    const float kept = std::exp(-Drag * seconds);
    size_t live = 0;
    for (Particle& particle : _particles)
    {
        particle.Remaining -= seconds;
        if (particle.Remaining <= 0)
            continue;
        particle.Velocity = (particle.Velocity + fall) * kept;
        particle.Position += particle.Velocity * seconds + along;
        particle.Rotation += particle.Spin * seconds;
        if (float lowest = Floor + particle.Size / 2; particle.Position.Y < lowest && particle.Velocity.Y < 0)
        {
            particle.Position.Y = lowest;
            particle.Velocity = {particle.Velocity.X * 0.7f, -particle.Velocity.Y * Bounce, particle.Velocity.Z * 0.7f};
            particle.Spin *= 0.6f;
        }
        _particles[live++] = particle;
    }
    _particles.resize(live);
}

} // namespace tarnwick
