#pragma once
#include "ai/HumanFactSet.h"
#include "upgrades/UpgradeLevels.h"

namespace tarnwick
{

/// A human who got away in the story, with what his robot could do.
class EscapedHumanData
{
public:
    HumanFactSet HumanFacts;
    UpgradeLevels Upgrades;

    /// Somebody has got away.
    bool IsThere() const { return HumanFacts.Age != 0; }
    static void Describe(TypeOf<EscapedHumanData>& type)
    {
        type.Field("HumanFacts", &EscapedHumanData::HumanFacts);
        type.Field("Upgrades", &EscapedHumanData::Upgrades);
    }
};

} // namespace tarnwick
