#pragma once
#include "engine/describe/TypeOf.h"
#include <compare>

namespace tarnwick
{

/// What a part of a robot is. Stored and sent by number.
enum class MechBodyPartType : int
{
    None,
    Torso,
    RightArm,
    LeftArm,
    RightLeg,
    LeftLeg,
    Head,
    Spine,
    PowerCrystal,
    Tail,
    FrontLegR,
    FrontLegL,
    BackLegR,
    BackLegL,
    LaserCannon,
    Engine,
    CommandBridge,
    ShipBody,
    Weapon,
    Shield,
    MachineGun,
    ShoulderPadL,
    ShoulderPadR
};

/// Finds a part of a robot again, on other peers and in saves: the name of the object that holds it, and what it is.
struct MechBodyPartID
{
    std::string Name;
    MechBodyPartType Type = MechBodyPartType::None;

    auto operator<=>(const MechBodyPartID&) const = default;
    static void Describe(TypeOf<MechBodyPartID>& type)
    {
        type.Field("Name", &MechBodyPartID::Name);
        type.Field("Type", &MechBodyPartID::Type);
    }
};

} // namespace tarnwick
