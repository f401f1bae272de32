#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Character;

/// Controls the robot on its object while enabled. It uses the same keys as a player, and nothing else. It runs where
/// the robot's commands are created, which is on the server.
///
/// This class chooses whom to fight and whom to follow; derived classes press the keys. Before steering, they call
/// refreshTargetCharacterOnOpposingTeam. They then head for _overrideMoveTarget, the opponent or the ally, in that
/// order.
class AIController : public Component
{
public:
    /// If greater than zero, a robot of the player's team ignores opponents that are farther away.
    float MaxEnemyTargetDistance = -1;
    /// Does not fight anybody, or is not attacked by anybody.
    bool IgnoreOpposingTeam = false, IgnoredByOpposingTeam = false;
    bool DontUnsetAllyWhenTargetingOpponent = false;

    static void Describe(TypeOf<AIController>& type);

    /// Null until the controller has been enabled for the first time.
    Character* GetCharacter() const { return _character; }
    Character* GetTargetOpponentCharacter() const { return _targetOpponentCharacter; }
    Character* GetTargetAllyCharacter() const { return _followAllyCharacter; }
    /// Null means no opponent.
    void SetTargetOpponentCharacter(Character* targetOpponentCharacter);
    void SetTargetAllyCharacter(Character* followAllyCharacter);
    /// Makes an enemy prefer the main player, or anybody except the main player, regardless of who is nearest.
    void SetTargetOverrides(bool alwaysPlayer, bool alwaysAlly);
    /// If set, the robot is woken by a trigger zone instead of the start of the fight.
    void SetWaitingOnTrigger(bool value) { _isWaitingOnTrigger = value; }
    bool IsWaitingOnTrigger() const { return _isWaitingOnTrigger; }
    float GetTimeSinceControllerEnabled() const;

    /// Overrides must call these first.
    void OnEnabled() override;
    void OnDisabled() override;
    void OnDestroyed() override;
    /// Called when the robot has died.
    virtual void OnDeath() { SetTargetOpponentCharacter(nullptr); }
    /// Called when a jump pad has launched the robot.
    virtual void OnJumpedOnJumpPad() {}

protected:
    /// Chooses an opponent every half a second to two seconds. Until then it keeps the current one, even if that has
    /// died.
    void refreshTargetCharacterOnOpposingTeam();
    /// True while the game is paused, and while the editor takes pictures.
    static bool isTimeStandingStill();

    Ref<Character> _character;
    Ref<Character> _targetOpponentCharacter, _followAllyCharacter;
    Ref<Object> _targetOpponentTransform, _followAllyTransform;
    /// If set, a robot of the player's team goes there instead of fighting.
    Ref<Object> _overrideMoveTarget;

private:
    Character* findOpponent();
    Character* findPlayerToFollow();

    bool _isWaitingOnTrigger = false;
    bool _alwaysTargetPlayer = false, _alwaysTargetPlayerAlly = false;
    double _timeToRefreshTargetOpponent = 0;
    double _timeOfControllerEnabled = -1;
};

} // namespace tarnwick
