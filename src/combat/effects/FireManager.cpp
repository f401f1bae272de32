/*
 * Looks up how each kind of fire burns and stores definitions that come from elsewhere. The table
 * in FireSpreadDefinitions is described data and is searched by type, while Keep collects copies
 * in a separate list. Both hand out addresses inside this manager, so fires can refer to a
 * definition without owning it.
 */
#include "combat/effects/FireManager.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

void FireSpreadDefinition::Describe(TypeOf<FireSpreadDefinition>& type)
{
    type.Field("FireType", &FireSpreadDefinition::FireType);
    type.Field("DamageSourceType", &FireSpreadDefinition::DamageSourceType);
    type.Field("StartSpreadProbability", &FireSpreadDefinition::StartSpreadProbability).Range(0, 1);
    type.Field("SpreadProbabilityDropOff", &FireSpreadDefinition::SpreadProbabilityDropOff);
    type.Field("MinSpreadProbability", &FireSpreadDefinition::MinSpreadProbability);
    type.Field("WaitBetweenSpreads", &FireSpreadDefinition::WaitBetweenSpreads);
    type.Field("WaitBeforeDestroy", &FireSpreadDefinition::WaitBeforeDestroy);
    type.Field("ImpactVoxelCount", &FireSpreadDefinition::ImpactVoxelCount);
}

void FireManager::Describe(TypeOf<FireManager>& type)
{
    type.Field("FireSpreadDefinitions", &FireManager::FireSpreadDefinitions);
}

// Searches from the front, so a second entry with the same type has no effect.
const FireSpreadDefinition* FireManager::GetFireSpreadDefinition(FireType fireType) const
{
    for (const FireSpreadDefinition& definition : FireSpreadDefinitions)
        if (definition.FireType == fireType)
            return &definition;
    return nullptr;
}

// Equal definitions share one copy, so the list grows only with each new combination of values,
// however often it is called. It is a std::list because adding to it leaves references to earlier
// entries valid, which a vector would not.
const FireSpreadDefinition& FireManager::Keep(const FireSpreadDefinition& definition)
{
    const auto values = [](const FireSpreadDefinition& of)
    {
        // A new field of FireSpreadDefinition must be added here too. Otherwise two definitions
        // that differ only in that field would share the first one's copy.
        return std::tie(of.FireType, of.DamageSourceType, of.StartSpreadProbability, of.SpreadProbabilityDropOff,
                        of.MinSpreadProbability, of.WaitBetweenSpreads, of.WaitBeforeDestroy, of.ImpactVoxelCount);
    };
    const auto kept = std::ranges::find(_kept, values(definition), values);
    return kept != _kept.end() ? *kept : _kept.emplace_back(definition);
}

} // namespace tarnwick
