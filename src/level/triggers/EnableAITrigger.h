#pragma once
#include "ai/StuckFighters.h"
#include "level/triggers/LevelEditorBaseTrigger.h"
#include <set>

namespace tarnwick
{

class Character;

/// A zone with a volume. It fires when the player enters, when others enter that it is set to react to, or when robots
/// that have been inside die.
class EnableAITrigger : public LevelEditorBaseTrigger
{
public:
    bool EnableForProjectiles = false;
    /// Reacts to any robot, and to projectiles of any owner.
    bool EnemiesCanTrigger = false;
    /// Fires once, when all enemies that have been inside are dead.
    bool OnTouchedEnemiesDead = false;
    /// In this case, an enemy that is stuck out of the player's reach counts as dead.
    bool StuckCountsAsDead = false;
    /// Fires whenever a robot dies that has been inside.
    bool OnAnyoneTouchedDead = false;
    /// Each robot body fires it only once. Its enemies are woken every time.
    bool ActivateOncePerClone = false;
    bool IgnorePlayerEntering = false;
    /// Also works before the round has started.
    bool WorkOutsideOfCombat = false;

    static void Describe(TypeOf<EnableAITrigger>& type);
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFrame() override;

protected:
    void addEventListeners() override;
    bool keepsControllers() const override { return ActivateOncePerClone; }

private:
    bool firesFor(Collider& collider, Character* robot);
    bool firesForRobot(Character& robot);
    void onFightStarted();
    void noteTouch(Character& robot);
    bool isInside(const Character& robot) const;
    void onCharacterKilled(Character* killed);
    std::vector<Character*> touchedEnemiesAlive() const;

    std::set<Ref<Character>> _seenClones, _enemiesTouched, _allCharactersTouched;
    /// Robots that were already dead when the zone appeared.
    std::set<Ref<Character>> _deadBefore;
    bool _hasDispatchedDeathTrigger = false;
    StuckFighters _stuck;
    double _nextLookForStuck = 0;
    /// A robot has many colliders, each of which enters and leaves separately.
    std::vector<Ref<Collider>> _inside;
    /// Robots that have fired the zone. They can do so again only after they have left it completely.
    std::set<Ref<Character>> _hasFiredFor;
    /// Players who have come in here before the lift stopped. They count as soon as the fight begins, unless they are
    /// still in the lift then.
    std::set<Ref<Character>> _cameEarly;
};

} // namespace tarnwick
