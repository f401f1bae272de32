#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"
#include <set>

namespace tarnwick
{

class Character;

/// The zone that is a volume: it fires when the player enters, or others that it is told to mind, or when those who
/// have been in it die.
class EnableAITrigger : public LevelEditorBaseTrigger
{
public:
    bool EnableForProjectiles = false;
    /// Any robot, and anybody's projectiles.
    bool EnemiesCanTrigger = false;
    /// Once, when all enemies that have been in it are dead.
    bool OnTouchedEnemiesDead = false;
    /// Whenever a robot dies that has been in it.
    bool OnAnyoneTouchedDead = false;
    /// Each body fires it once, and its enemies are woken each time.
    bool ActivateOncePerClone = false;
    bool IgnorePlayerEntering = false;
    /// Also before the round has started.
    bool WorkOutsideOfCombat = false;

    static void Describe(TypeOf<EnableAITrigger>& type);
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;
    void OnDisabled() override;

protected:
    void addEventListeners() override;
    bool keepsControllers() const override { return ActivateOncePerClone; }

private:
    bool firesFor(Collider& collider, Character* robot);
    void onCharacterKilled(Character* killed);
    bool isAnyTouchedEnemyAlive() const;

    std::set<Ref<Character>> _seenClones, _enemiesTouched, _allCharactersTouched;
    bool _hasDispatchedDeathTrigger = false;
    /// Robots have many parts, of which each comes and goes by itself.
    std::vector<Ref<Collider>> _inside;
    /// Those who have fired it, and do so again only when all of them has been outside.
    std::set<Ref<Character>> _hasFiredFor;
};

} // namespace tarnwick
