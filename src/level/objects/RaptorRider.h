#pragma once
#include "ai/EnemyType.h"
#include "engine/describe/TypeOf.h"

namespace tarnwick
{

/// A robot of the library that can ride others. The build lists all of them, because the editor would need half a
/// second to look at every enemy.
struct RaptorRider
{
    static constexpr const char* ListPath = "Data/LevelObjects/RaptorRiders";

    std::string DisplayName;
    EnemyType CharacterType = EnemyType::None;

    static void Describe(TypeOf<RaptorRider>& type)
    {
        type.Field("DisplayName", &RaptorRider::DisplayName);
        type.Field("CharacterType", &RaptorRider::CharacterType);
    }
};

} // namespace tarnwick
