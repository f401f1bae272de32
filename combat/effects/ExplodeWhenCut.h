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

/// Blows up the first time that its body part is damaged or comes off, or when its robot dies: a crystal, a tank. It
/// can kill its robot, and tears holes into the parts around it.
class ExplodeWhenCut : public Component
{
public:
    Ref<Object> ExplosionVFXTemplate;
    /// Its own object when none.
    Ref<Object> ExplosionSpawnPoint;
    /// Who dies of it. When none, it looks for one above itself, and then goes off with him too.
    Ref<Character> OwnerCharacter;
    /// Of the holes that it tears.
    float ExplosionRadius = 0;
    /// When it kills; not above 0 for the same.
    float KillingExplosionRadius = -1;
    std::vector<Ref<MechBodyPart>> BodyPartsToExplode;
    /// Gone at once. What held them may go on burning.
    std::vector<Ref<MechBodyPart>> BodyPartsToHide;
    bool SetFireToHiddenConnectionPoints = false;
    FireSpreadDefinition HiddenFireDefinition;
    /// Their joints burn through.
    bool DetachOnlyWhenKilled = false;
    std::vector<Ref<MechBodyPart>> BodyPartsToDetach;
    FireSpreadDefinition DetachedFireDefinition;
    /// The robot dies only when these have gone off, too.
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
