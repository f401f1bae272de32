#pragma once
#include "engine/describe/TypeOf.h"
#include "net/schema/UpgradeType.h"

namespace tarnwick
{

struct UpgradeTypeAndLevel
{
    tarnwick::UpgradeType UpgradeType = tarnwick::UpgradeType::None;
    int Level = 1;

    bool operator==(const UpgradeTypeAndLevel&) const = default;
    static void Describe(TypeOf<UpgradeTypeAndLevel>& type)
    {
        type.Field("UpgradeType", &UpgradeTypeAndLevel::UpgradeType);
        type.Field("Level", &UpgradeTypeAndLevel::Level);
    }
};

} // namespace tarnwick
