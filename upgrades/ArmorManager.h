#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"
#include "engine/describe/TypeOf.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class BaseBodyPart;
class Character;

/// Puts armour on robots.
class ArmorManager : public Singleton<ArmorManager>
{
public:
    /// The pieces for all robots that have none of their own; see ArmorOverride.
    std::vector<Ref<Object>> ArmorTemplates;

    static void Describe(TypeOf<ArmorManager>& type) { type.Field("ArmorTemplates", &ArmorManager::ArmorTemplates); }

    /// The player's robot only gets what he has left, unless it is forced.
    virtual void ApplyArmorTo(Character& /*character*/, bool /*forceGiveArmor*/) { NotYet(); }
    void ClearPlayerArmorData() { NotYet(); }
    void DispatchMultiplayerDestroyAllArmorFromEMPEvent(const BaseBodyPart&, const Character& /*victim*/,
                                                        const Vector3& /*impactDirection*/,
                                                        const Character* /*meleeAttacker*/)
    {
        NotYet();
    }
    /// The present run has every piece there is.
    virtual void AddArmorToPlayerData() { NotYet(); }
};

} // namespace tarnwick
