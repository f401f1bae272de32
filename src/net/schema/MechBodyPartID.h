#pragma once
#include "engine/describe/TypeOf.h"
#include <compare>

namespace tarnwick
{

/// The kinds of body part. The values are stored and sent over the network.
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

/// Identifies a body part on other peers and in saves, by the name of its object and its kind.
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
