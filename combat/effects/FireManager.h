#pragma once
#include "combat/effects/FireSpreadDefinition.h"
#include "core/foundation/Singleton.h"
#include <list>

namespace tarnwick
{

/// The table of fires. Every peer must hold the same.
class FireManager : public Singleton<FireManager>
{
public:
    std::vector<FireSpreadDefinition> FireSpreadDefinitions;

    static void Describe(TypeOf<FireManager>& type);
    /// The first of that kind, or none: then nothing burns. Good as long as this manager.
    const FireSpreadDefinition* GetFireSpreadDefinition(FireType fireType) const;
    /// Of a place that burns in its own way: what it has set on fire may outlast it. Good as long as this manager.
    const FireSpreadDefinition& Keep(const FireSpreadDefinition& definition);

private:
    std::list<FireSpreadDefinition> _kept;
};

} // namespace tarnwick
