#pragma once
#include "combat/effects/DamageSourceType.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/objects/InspectorInterfaces.h"

namespace tarnwick
{

class Character;
class FirstPersonMover;
class MindSpaceBodyPart;

/// A block that flies apart as soon as any piece of it is hit. The server tells everybody else that it has.
class LevelEditorDestructibleBlock : public Component, public ICustomHideFields
{
public:
    /// How hard its pieces are thrown.
    float ExplosionForce = 1;
    std::vector<Ref<MindSpaceBodyPart>> BodyParts;
    /// What is solid of it while it is whole.
    Ref<Object> ColliderCube;

    static void Describe(TypeOf<LevelEditorDestructibleBlock>& type);

    /// A blade that broke it bounces off; there may be none.
    void DestroyBlockAndBounceWeapon(FirstPersonMover* meleeAttacker, const Vector3& attackDirection);
    /// For the level's animations: it bursts from within, on every peer by itself.
    void Burst();
    bool IsDestroyed() const { return _isBodyPartDestroyed; }
    /// A block of one piece needs no force to scatter them.
    bool ShouldHideField(const std::string& fieldName) override;

    void OnCreated() override;

private:
    void onBodyPartDamaged(int attackID, const Vector3& attackDirection, Character* damageOrigin,
                           DamageSourceType damageSourceType);

    bool _isBodyPartDestroyed = false;
};

} // namespace tarnwick
