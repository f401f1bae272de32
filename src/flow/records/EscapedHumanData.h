#pragma once
#include "ai/HumanFactSet.h"
#include "upgrades/UpgradeLevels.h"

namespace tarnwick
{

/// A human who escaped in the story, and the upgrades of their robot.
class EscapedHumanData
{
public:
    HumanFactSet HumanFacts;
    UpgradeLevels Upgrades;

    /// True if a human has escaped.
    bool IsThere() const { return HumanFacts.Age != 0; }
    static void Describe(TypeOf<EscapedHumanData>& type)
    {
        type.Field("HumanFacts", &EscapedHumanData::HumanFacts);
        type.Field("Upgrades", &EscapedHumanData::Upgrades);
    }
};

} // namespace tarnwick
