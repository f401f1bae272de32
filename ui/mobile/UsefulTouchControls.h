#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Image;
class Sprite;

/// Shows those buttons for thumbs that can do something now: what the robot has learnt, what a ship has in place of
/// feet and hands, or, for a spectator, the way to the next and the previous player.
class UsefulTouchControls : public Component
{
public:
    Ref<Object> SecondAttack, Jump, QuickMove, Ability, NextWeapon, Emote, PlayerList;
    /// Holds the buttons that others show at times.
    Ref<Object> Chances;
    Ref<Image> AttackIcon, SecondAttackIcon, AbilityIcon;
    std::shared_ptr<Sprite> LaserSprite, MissileSprite, NextSprite, PreviousSprite;

    static void Describe(TypeOf<UsefulTouchControls>& type);
    void OnStarted() override;
    void OnFrame() override;

private:
    void showLayer(bool isWatching);

    /// Of a robot that fights.
    std::shared_ptr<Sprite> _attackSprite, _secondAttackSprite, _abilitySprite;
    bool _wasWatching = false;
};

} // namespace tarnwick
