#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/effects/FireType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class MechBodyPart;
struct SweptEdge;

/// A weapon that swings by itself, for trying out what it does to robots. Its origin is the point where it is held, and
/// it points along y. Its object is active only during a strike.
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
    /// The ends of the line that does the damage, such as a blade's edge or a hammer's face. `EdgeEnd` is the tip.
    Vector3 EdgeStart, EdgeEnd{0, 1, 0};
    float Duration = 0.28f;
    /// The number of pieces that it breaks a part into.
    int Pieces = 4;
    std::string SwingSound, HitSound;

    static void Describe(TypeOf<YardWeapon>& type);
    /// Strikes through a point along a direction. `tilt` is the angle of a slash: 0 from left to right, 90 from above.
    void Strike(const Vector3& target, const Vector3& direction, float tilt);

    void OnPhysicsStep() override;

private:
    void pose(float part);
    void hit(const SweptEdge& edge);
    /// Returns true if it had an effect.
    bool damage(MechBodyPart& body, const SweptEdge& edge) const;
    void sound(const std::string& name) const;

    Vector3 _target, _direction;
    float _tilt = 0;
    double _time = 0;
    int _attack = 0;
    bool _hasHit = false;
};

} // namespace tarnwick
