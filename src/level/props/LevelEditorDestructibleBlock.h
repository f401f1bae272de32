#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/describe/TypeOf.h"
#include "level/objects/InspectorInterfaces.h"
#include "level/objects/ToldToLatecomers.h"

namespace tarnwick
{

class Character;
class Collider;
class FirstPersonMover;
class MindSpaceBodyPart;

/// A block that breaks apart as soon as any piece of it is hit. Only the server decides about hits. It tells all
/// clients about them, including those who join later.
class LevelEditorDestructibleBlock : public ToldToLatecomers, public ICustomHideFields
{
public:
    /// How hard its pieces are thrown.
    float ExplosionForce = 1;
    std::vector<Ref<MindSpaceBodyPart>> BodyParts;
    /// The collider of the whole block.
    Ref<Object> ColliderCube;

    static void Describe(TypeOf<LevelEditorDestructibleBlock>& type);

    /// Makes the blade of the attacker bounce off; `meleeAttacker` may be null.
    void DestroyBlockAndBounceWeapon(FirstPersonMover* meleeAttacker, const Vector3& attackDirection);
    /// For animations of the level. The block bursts from within, on every peer separately.
    void Burst();
    bool IsDestroyed() const { return _isBodyPartDestroyed; }
    /// True if the collider belongs to a block that is still whole. Such a block does not stop a weapon, which hits its
    /// pieces and bounces off when they break.
    static bool IsPartOfWhole(const Collider& collider);
    /// Hides ExplosionForce for a block of a single piece, which has nothing to scatter.
    bool ShouldHideField(const std::string& fieldName) override;

    void OnCreated() override;
    using ToldToLatecomers::OnEvent;
    void OnEvent(DestructibleBlockDestroyedEvent& event) override;

protected:
    void tell(const Route& route) const override;

private:
    void sendTo(const Route& route, const Character* attacker, const Vector3& attackDirection) const;
    void onBodyPartDamaged(int attackID, const Vector3& attackDirection, Character* damageOrigin,
                           DamageSourceType damageSourceType);

    bool _isBodyPartDestroyed = false;
};

} // namespace tarnwick
