/*
 * Checks every frame whether the player is a ship and, only when the answer changes, toggles the
 * listed buttons and trades two icons' sprites.
 */
#include "ui/mobile/ShipTouchControls.h"
#include "ai/CharacterTracker.h"
#include "engine/ui/Image.h"
#include "story/space/BattleCruiserController.h"

namespace tarnwick
{

void ShipTouchControls::Describe(TypeOf<ShipTouchControls>& type)
{
    type.Field("HiddenInShips", &ShipTouchControls::HiddenInShips);
    type.Field("AttackIcon", &ShipTouchControls::AttackIcon);
    type.Field("AbilityIcon", &ShipTouchControls::AbilityIcon);
    type.Field("LaserSprite", &ShipTouchControls::LaserSprite);
    type.Field("MissileSprite", &ShipTouchControls::MissileSprite);
}

void ShipTouchControls::OnFrame()
{
    const CharacterTracker* everybody = CharacterTracker::Instance();
    Character* player = everybody ? everybody->GetPlayer() : nullptr;
    // No tracker or no player counts as being outside a ship, so the ordinary buttons return.
    const bool isInShip = player && player->As<BattleCruiserController>();
    // Must let through changes only: a second swap undoes the first, so swapping every frame would
    // alternate the icons.
    if (std::exchange(_isInShip, isInShip) == isInShip)
        return;
    for (Object* button : HiddenInShips)
        button->SetActive(!isInShip);
    // What they show otherwise waits here.
    std::swap(AttackIcon->Sprite, LaserSprite);
    std::swap(AbilityIcon->Sprite, MissileSprite);
}

} // namespace tarnwick
