#pragma once
#include "net/schema/MechBodyPartID.h"
#include "upgrades/Ability.h"

namespace tarnwick
{

class ArmorPiece;

/// Gives an ally one more piece of armour, which flies out of the user's mouth. In a match, the server decides who gets
/// which piece.
class GiveArmorAbility : public Ability
{
public:
    /// Seconds that the flight takes. The ability lasts equally long.
    float ArmorMoveTime = 0.5f;

    static void Describe(TypeOf<GiveArmorAbility>& type);

    /// Adds the pieces on this peer only.
    void WeldOn(Character& ally, MechBodyPartType bodyPartType) const;

    void Initialize(const AbilityUpgrade& abilityUpgrade, FirstPersonMover& owner) override;
    void TryActivateAbility(int serverFrame) override;
    void OnStartedUsingAbility(int serverFrame) override;
    void OnFrame() override;

private:
    Character* findRecipient() const;
    void sendFromMouth(ArmorPiece& piece) const;

    Ref<const GiveArmorUpgrade> _upgrade;
    float _startAbilityTime = 0;
};

} // namespace tarnwick
