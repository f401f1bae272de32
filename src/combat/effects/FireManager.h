#pragma once
#include "combat/effects/FireSpreadDefinition.h"
#include "core/foundation/Singleton.h"
#include <list>

namespace tarnwick
{

/// The table of fire definitions. It must be the same on every peer.
class FireManager : public Singleton<FireManager>
{
public:
    std::vector<FireSpreadDefinition> FireSpreadDefinitions;

    static void Describe(TypeOf<FireManager>& type);
    /// Returns the first definition of that type, or null if nothing burns. The pointer stays valid as long as this
    /// manager exists.
    const FireSpreadDefinition* GetFireSpreadDefinition(FireType fireType) const;
    /// For objects with their own fire definition, since the fires they start can outlast them. The returned reference
    /// stays valid as long as this manager exists.
    const FireSpreadDefinition& Keep(const FireSpreadDefinition& definition);

private:
    std::list<FireSpreadDefinition> _kept;
};

} // namespace tarnwick
