#pragma once
#include "upgrades/Ability.h"

namespace tarnwick
{

class ArmorPiece;

/// Fits an ally with one more piece of armour, which flies to him out of the giver's mouth.
class GiveArmorAbility : public Ability
{
public:
    /// Seconds; the ability lasts as long.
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
