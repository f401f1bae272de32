#pragma once
#include "combat/effects/DamageSourceType.h"
#include "combat/effects/FireSpreadDefinition.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Character;
class MechBodyPart;
struct Blow;

/// Explodes when its body part is first damaged or comes off, or when its robot dies. Used for crystals and tanks. The
/// explosion can kill the robot, and tears holes into the parts around it.
class ExplodeWhenCut : public Component
{
public:
    Ref<Object> ExplosionVFXTemplate;
    /// If null, its own object is used.
    Ref<Object> ExplosionSpawnPoint;
    /// The robot that the explosion kills. If null, it uses the robot above itself, and then also explodes when that
    /// robot dies.
    Ref<Character> OwnerCharacter;
    /// Radius of the holes that the explosion tears.
    float ExplosionRadius = 0;
    /// The same for an explosion that kills its robot. If it is 0 or less, ExplosionRadius is used.
    float KillingExplosionRadius = -1;
    std::vector<Ref<MechBodyPart>> BodyPartsToExplode;
    /// Parts that disappear immediately. The parts they were attached to can continue to burn.
    std::vector<Ref<MechBodyPart>> BodyPartsToHide;
    bool SetFireToHiddenConnectionPoints = false;
    FireSpreadDefinition HiddenFireDefinition;
    /// If true, BodyPartsToDetach only come off when the explosion kills the robot. Their joints burn through.
    bool DetachOnlyWhenKilled = false;
    std::vector<Ref<MechBodyPart>> BodyPartsToDetach;
    FireSpreadDefinition DetachedFireDefinition;
    /// The robot dies only if these have exploded as well.
    std::vector<Ref<ExplodeWhenCut>> OthersRequiredToKill;

    static void Describe(TypeOf<ExplodeWhenCut>& type);

    void Explode(int attackID, const Vector3& impactDirection, Character* damageOrigin,
                 DamageSourceType damageSourceType);
    bool IsExploded() const { return _hasExploded; }
    bool HasExploded() const { return _hasExploded; }

    void OnStarted() override;

private:
    void explodeBySelf();
    void hide(MechBodyPart& part, DamageSourceType damageSourceType) const;
    void burnJoint(MechBodyPart& part, DamageSourceType damageSourceType) const;
    static Routine explodeVoxels(std::vector<Ref<MechBodyPart>> parts, Ref<Object> explosion, float radius, Blow blow,
                                 Ref<Character> damageOrigin, Vector3 impactDirection);

    bool _hasExploded = false;
};

} // namespace tarnwick
