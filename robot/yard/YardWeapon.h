#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/effects/FireType.h"
#include "engine/describe/TypeOf.h"
#include "engine/render/ParticleSystem.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class MechBodyPart;

/// A weapon that swings by itself, for trying out what it does to robots. Its origin is where it is held, and it points
/// along y.
class YardWeapon : public Component
{
public:
    enum class Way
    {
        Slash,
        Thrust,
        Smash,
        Touch
    };
    Way Moves = Way::Slash;
    DamageSourceType Source = DamageSourceType::Sword;
    FireType Fire = FireType::None;
    /// Its cutting edge, from here to there along y; the second is the tip.
    float EdgeStart = 0.2f, EdgeEnd = 1.4f;
    float Duration = 0.28f;
    int Pieces = 4;
    Ref<ParticleSystem> Sparks;
    std::string SwingSound, HitSound;

    static void Describe(TypeOf<YardWeapon>& type);
    /// Through a point, seen along a direction. The tilt says how a slash lies: 0 from left to right, 90 from above.
    void Strike(const Vector3& target, const Vector3& direction, float tilt);
    bool IsStriking() const { return _time >= 0; }

    void OnStarted() override;
    void OnPhysicsStep() override;

private:
    void pose(float part);
    Vector3 edge(float along) const { return Self().PointToWorld({0, along, 0}); }
    void hit(const Vector3& last1, const Vector3& last2);
    void sound(const std::string& name) const;

    Vector3 _target, _direction;
    float _tilt = 0;
    double _time = -1;
    int _attack = 0, _heard = -1;
    bool _isDone = false;
};

} // namespace tarnwick
