#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"
#include "level/triggers/ZoneReceiver.h"

// Zones that fire when a particular event has happened.
namespace tarnwick
{

class Asteroid;
class Character;
class LevelEditorDestructibleBlock;

/// Fires whenever the last living robot inside has left or died.
class NobodyInsideTrigger : public LevelEditorBaseTrigger
{
public:
    void OnTriggerEnter(Collider& other) override;
    void OnTriggerExit(Collider& other) override;

protected:
    void addEventListeners() override;

private:
    void onCharacterKilled(Character* killed);
    void remove(Character* robot);

    std::vector<Ref<Character>> _allCharactersInsideArea;
};

/// Fires some time after the zone was created, or after a level has been loaded or unloaded. Every peer measures the
/// time by itself, so everybody hears the music with which a level begins.
class LevelLoadedTrigger : public LevelEditorBaseTrigger
{
public:
    bool OnThisTriggerCreated = false, OnLevelLoadFinished = false, OnLevelUnloaded = false;
    /// Seconds.
    float Delay = 0;

    static void Describe(TypeOf<LevelLoadedTrigger>& type);
    void OnStarted() override;
    void OnFrame() override;

protected:
    void addEventListeners() override;
    bool firesOnEveryPeer() const override { return true; }

private:
    static constexpr double Never = -1;
    void wait(float seconds);

    double _timeToTrigger = Never;
};

/// Fires when all asteroids that were inside have been hit.
class DestroyAsteroidsTrigger : public LevelEditorBaseTrigger
{
public:
    static void Describe(TypeOf<DestroyAsteroidsTrigger>& type);
    void CreateTargetingMarkers();
    void MakeTargetsIndestuctible() { setTargetsCanTakeDamage(false); }
    void MakeTargetsDestuctible() { setTargetsCanTakeDamage(true); }

    void OnTriggerEnter(Collider& other) override;
    void OnDisabled() override;

protected:
    void addEventListeners() override;
    bool firesOnEveryPeer() const override { return true; }

private:
    void setTargetsCanTakeDamage(bool value);
    void onAsteroidDamaged();

    std::vector<Ref<Asteroid>> _asteroidsToDestroy;
};

/// Fires when all blocks that were inside are broken.
class DestroyDestructibleBlocksTrigger : public LevelEditorBaseTrigger
{
public:
    void OnTriggerEnter(Collider& other) override;

protected:
    void addEventListeners() override;
    bool firesOnEveryPeer() const override { return true; }

private:
    void onDestructibleBlockDestroyed();

    std::vector<Ref<LevelEditorDestructibleBlock>> _blocksToDestroy;
};

/// Passes on the activations of other zones, but only at the selected story difficulties.
class StoryDifficultyTrigger : public LevelEditorBaseTrigger, public ZoneReceiver
{
public:
    bool Normal = false, Hard = false, Insane = false;
    /// The ids of those zones, separated by commas.
    std::string InputTriggers;

    static void Describe(TypeOf<StoryDifficultyTrigger>& type);
    void TryActivate();

    void ActivateFromTrigger(const std::string&) override { TryActivate(); }
    std::vector<ToggleListOption> GetOptions(const std::string&) override { return allZonesBut(ZoneID); }
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(InputTriggers, option);
    }
    bool HasOptions(const std::string& fieldName) override { return fieldName == "InputTriggers"; }
    void OnStarted() override;
};

/// Fires when the player has finished the tutorial about flying a ship.
class StoryTutorialTrigger : public LevelEditorBaseTrigger
{
public:
    bool OnSpaceCombatTutorialFinished = false;

    static void Describe(TypeOf<StoryTutorialTrigger>& type);

protected:
    void addEventListeners() override;

private:
    void onSpaceCombatTutorialFinished();
};

/// Fires when an animation calls it, on every peer separately.
class AnimatedTrigger : public LevelEditorBaseTrigger
{
public:
    static void Describe(TypeOf<AnimatedTrigger>& type);
    void ActivateTheTrigger();

protected:
    bool firesOnEveryPeer() const override { return true; }
};

} // namespace tarnwick
