#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;

/// Drives the robot on its object while it is enabled, by the same keys as a player and by nothing else. It runs where
/// the robot's commands are made: on the server.
///
/// This class chooses whom to fight and whom to follow; those that derive from it press the keys. They call
/// refreshTargetCharacterOnOpposingTeam before they steer, and then head for _overrideMoveTarget, the opponent or the
/// ally, in that order.
class AIController : public Component
{
public:
    /// Above zero, a robot of the player's team leaves opponents alone that are farther away.
    float MaxEnemyTargetDistance = -1;
    /// It fights nobody; nobody fights it.
    bool IgnoreOpposingTeam = false, IgnoredByOpposingTeam = false;
    bool DontUnsetAllyWhenTargetingOpponent = false;

    static void Describe(TypeOf<AIController>& type);

    /// None before it was first enabled.
    Character* GetCharacter() const { return _character; }
    Character* GetTargetOpponentCharacter() const { return _targetOpponentCharacter; }
    Character* GetTargetAllyCharacter() const { return _followAllyCharacter; }
    /// None with null.
    void SetTargetOpponentCharacter(Character* targetOpponentCharacter);
    void SetTargetAllyCharacter(Character* followAllyCharacter);
    /// An enemy goes for the main player, or for anybody else first, whoever is nearest.
    void SetTargetOverrides(bool alwaysPlayer, bool alwaysAlly);
    /// A trigger zone wakes it, not the start of the fight.
    void SetWaitingOnTrigger(bool value) { _isWaitingOnTrigger = value; }
    bool IsWaitingOnTrigger() const { return _isWaitingOnTrigger; }
    float GetTimeSinceControllerEnabled() const;

    /// Whoever overrides these calls them first.
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    /// The robot has died.
    virtual void OnDeath() { SetTargetOpponentCharacter(nullptr); }
    /// A jump pad has thrown the robot.
    virtual void OnJumpedOnJumpPad() {}

protected:
    /// Chooses anew every half a second to two seconds; until then it keeps even an opponent who has died.
    void refreshTargetCharacterOnOpposingTeam();
    /// While the game is paused, and while the editor takes pictures.
    static bool isTimeStandingStill();

    Ref<Character> _character;
    Ref<Character> _targetOpponentCharacter, _followAllyCharacter;
    Ref<Object> _targetOpponentTransform, _followAllyTransform;
    /// Where a robot of the player's team goes in place of fighting.
    Ref<Object> _overrideMoveTarget;

private:
    Character* findOpponent();

    bool _isWaitingOnTrigger = false;
    bool _alwaysTargetPlayer = false, _alwaysTargetPlayerAlly = false;
    double _timeToRefreshTargetOpponent = 0;
    double _timeOfControllerEnabled = -1;
};

} // namespace tarnwick
