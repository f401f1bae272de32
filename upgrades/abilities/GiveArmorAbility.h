#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

class ArmorPiece;

/// Gives an ally one more piece of armour, which flies out of the user's mouth.
class GiveArmorAbility : public Ability
{
public:
    /// Seconds that the flight takes. The ability lasts equally long.
    float ArmorMoveTime = 0.5f;

    static void Describe(TypeOf<GiveArmorAbility>& type);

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
