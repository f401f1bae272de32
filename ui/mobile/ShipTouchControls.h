#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Image;
class Sprite;

/// Makes the buttons for thumbs fit a ship while the player is in one: guns in place of a sword, and none for what
/// ships have no feet or hands for.
class ShipTouchControls : public Component
{
public:
    std::vector<Ref<Object>> HiddenInShips;
    Ref<Image> AttackIcon, AbilityIcon;
    std::shared_ptr<Sprite> LaserSprite, MissileSprite;

    static void Describe(TypeOf<ShipTouchControls>& type);
    void OnFrame() override;

private:
    bool _isInShip = false;
};

} // namespace tarnwick
