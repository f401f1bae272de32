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

const FireSpreadDefinition* FireManager::GetFireSpreadDefinition(FireType fireType) const
{
    for (const FireSpreadDefinition& definition : FireSpreadDefinitions)
        if (definition.FireType == fireType)
            return &definition;
    return nullptr;
}

} // namespace tarnwick
