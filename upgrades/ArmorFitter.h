#pragma once

namespace tarnwick
{

class Character;

/// What robots and runs ask of the armour manager. Ask through Neighbour<ArmorFitter>(); without one nobody wears any.
class ArmorFitter
{
public:
    virtual ~ArmorFitter() = default;
    /// The player's robot only gets what he has left, unless it is forced.
    virtual void ApplyArmorTo(Character& /*character*/, bool /*forceGiveArmor*/) {}
    /// The present run has every piece there is.
    virtual void AddArmorToPlayerData() {}
};

} // namespace tarnwick
