#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class FirstPersonMover;
class Image;
class Sprite;

/// Shows only the touch buttons that are of use at the moment: for what the robot or its mount can do, for a ship's
/// weapons, or, for spectators, for switching to the next and the previous player.
class UsefulTouchControls : public Component
{
public:
    Ref<Object> SecondAttack, Jump, QuickMove, Ability, NextAbility, NextWeapon, Emote, PlayerList, Use;
    /// Parent of the buttons that other code shows at times.
    Ref<Object> Chances;
    Ref<Image> AttackIcon, SecondAttackIcon, QuickMoveIcon, AbilityIcon;
    std::shared_ptr<Sprite> LaserSprite, MissileSprite, SlowTimeSprite, ShieldBashSprite, DashSprite, NextSprite,
        PreviousSprite;

    static void Describe(TypeOf<UsefulTouchControls>& type);
    void OnStarted() override;
    void OnFrame() override;

private:
    /// The button for kicks also slows time while the robot aims with its bow, and strikes with its shield. A rider's
    /// mount kicks instead of the rider.
    std::shared_ptr<Sprite> secondAttackSpriteOf(const FirstPersonMover& robot, const FirstPersonMover& kicker) const;
    void showLayer(bool isWatching);

    /// The icons for a robot. Ships and spectators have others.
    std::shared_ptr<Sprite> _attackSprite, _secondAttackSprite, _quickMoveSprite, _abilitySprite;
    bool _wasWatching = false;
};

/// Moves its panel aside while the touch controls are shown, so that it covers none of them.
class MakesRoomForThumbs : public Component
{
public:
    /// In canvas units.
    Vector2 Offset;

    static void Describe(TypeOf<MakesRoomForThumbs>& type);
    void OnCreated() override;
    void OnFrame() override;

private:
    Vector2 _usualPlace;
};

} // namespace tarnwick
