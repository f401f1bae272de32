#include "level/triggers/ConditionZones.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "core/util/CacheManager.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/session/Session.h"
#include "engine/world/App.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/props/LevelEditorDestructibleBlock.h"
#include "level/triggers/WhoEntered.h"
#include "robot/character/Character.h"
#include "story/space/Asteroid.h"

namespace tarnwick
{

// --- Nobody is left inside ---

void NobodyInsideTrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    if (!GameModeManager::IsInLevelEditor())
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::CharacterKilled, this,
                                                         &NobodyInsideTrigger::onCharacterKilled);
}

void NobodyInsideTrigger::OnTriggerEnter(Collider& other)
{
    Character* robot = CacheManager::GetCharacter(other.Self());
    if (robot && robot->IsAttachedAndAlive() && !IsPassedOver(other) &&
        std::ranges::find(_allCharactersInsideArea, robot, &Ref<Character>::Get) == _allCharactersInsideArea.end())
        _allCharactersInsideArea.emplace_back(*robot);
}

void NobodyInsideTrigger::OnTriggerExit(Collider& other)
{
    if (!IsPassedOver(other))
        remove(CacheManager::GetCharacter(other.Self()));
}

void NobodyInsideTrigger::onCharacterKilled(Character* killed)
{
    if (TheSession().IsServer())
        remove(killed);
}

void NobodyInsideTrigger::remove(Character* robot)
{
    // A robot that was removed from the level has neither left nor died.
    const bool wasInside = robot && std::erase(_allCharactersInsideArea, Ref<Character>(*robot)) > 0;
    std::erase(_allCharactersInsideArea, nullptr);
    if (wasInside && _allCharactersInsideArea.empty() && Self().IsActive())
        triggerAllReceiversAndEnemies(false);
}

// --- A level was loaded or unloaded ---

void LevelLoadedTrigger::Describe(TypeOf<LevelLoadedTrigger>& type)
{
    using Self = LevelLoadedTrigger;
    type.Base<LevelEditorBaseTrigger>();
    type.Field("OnThisTriggerCreated", &Self::OnThisTriggerCreated).IncludeInLevelEditor();
    type.Field("OnLevelLoadFinished", &Self::OnLevelLoadFinished).IncludeInLevelEditor();
    type.Field("OnLevelUnloaded", &Self::OnLevelUnloaded).IncludeInLevelEditor();
    type.Field("Delay", &Self::Delay).IncludeInLevelEditor();
}

void LevelLoadedTrigger::OnStarted()
{
    LevelEditorBaseTrigger::OnStarted();
    if (OnThisTriggerCreated)
        wait(std::max(0.1f, Delay));
}

void LevelLoadedTrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    if (OnLevelLoadFinished)
        events.AddEventListener(GlobalEvents::LevelSpawned, Callback<>(*this, [this] { wait(Delay); }));
    if (OnLevelUnloaded)
        events.AddEventListener(GlobalEvents::LevelUnloaded, Callback<>(*this, [this] { wait(Delay); }));
}

void LevelLoadedTrigger::wait(float seconds) { _timeToTrigger = Time().Now + std::max(0.0f, seconds); }

void LevelLoadedTrigger::OnFrame()
{
    if (_timeToTrigger == Never || Time().Now <= _timeToTrigger || GameModeManager::IsInLevelEditor() ||
        (OnThisTriggerCreated && LevelManager::Instance()->IsSpawningCurrentLevel()))
        return;
    _timeToTrigger = Never;
    triggerAllReceiversAndEnemies(true);
}

// --- Targets are hit ---

void DestroyAsteroidsTrigger::Describe(TypeOf<DestroyAsteroidsTrigger>& type)
{
    using Self = DestroyAsteroidsTrigger;
    type.Base<LevelEditorBaseTrigger>();
    type.Method("CreateTargetingMarkers", &Self::CreateTargetingMarkers).CallFromAnimation();
    type.Method("MakeTargetsIndestuctible", &Self::MakeTargetsIndestuctible).CallFromAnimation();
    type.Method("MakeTargetsDestuctible", &Self::MakeTargetsDestuctible).CallFromAnimation();
}

void DestroyAsteroidsTrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::AsteroidDamaged, this,
                                                     &DestroyAsteroidsTrigger::onAsteroidDamaged);
}

void DestroyAsteroidsTrigger::OnTriggerEnter(Collider& other)
{
    const RigidBody* body = other.Body();
    if (!body)
        return;
    Asteroid* asteroid = body->Find<Asteroid>();
    if (asteroid && !asteroid->HasTakenDamage() &&
        std::ranges::find(_asteroidsToDestroy, asteroid, &Ref<Asteroid>::Get) == _asteroidsToDestroy.end())
        _asteroidsToDestroy.emplace_back(*asteroid);
}

void DestroyAsteroidsTrigger::onAsteroidDamaged()
{
    if (_asteroidsToDestroy.empty() || std::ranges::any_of(_asteroidsToDestroy, [](const Asteroid* asteroid)
                                                           { return asteroid && !asteroid->HasTakenDamage(); }))
        return;
    _asteroidsToDestroy.clear();
    triggerAllReceiversAndEnemies(true);
}

void DestroyAsteroidsTrigger::CreateTargetingMarkers()
{
    for (Asteroid* asteroid : _asteroidsToDestroy)
        if (asteroid && !asteroid->HasTakenDamage())
            asteroid->TryCreateLocationMarker();
}

void DestroyAsteroidsTrigger::setTargetsCanTakeDamage(bool value)
{
    for (Asteroid* asteroid : _asteroidsToDestroy)
        if (asteroid)
            asteroid->SetCanTakeDamage(value);
}

void DestroyAsteroidsTrigger::OnDisabled()
{
    LevelEditorBaseTrigger::OnDisabled();
    for (Asteroid* asteroid : std::exchange(_asteroidsToDestroy, {}))
        if (asteroid)
            asteroid->DestroyLocationMarker();
}

void DestroyDestructibleBlocksTrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::DestructibleBlockDestroyed, this,
                                                     &DestroyDestructibleBlocksTrigger::onDestructibleBlockDestroyed);
}

void DestroyDestructibleBlocksTrigger::OnTriggerEnter(Collider& other)
{
    const Object* parent = other.Self().Parent(); // the parent of the pieces that can be hit
    LevelEditorDestructibleBlock* block = parent ? parent->Find<LevelEditorDestructibleBlock>() : nullptr;
    if (block && !block->IsDestroyed() &&
        std::ranges::find(_blocksToDestroy, block, &Ref<LevelEditorDestructibleBlock>::Get) == _blocksToDestroy.end())
        _blocksToDestroy.emplace_back(*block);
}

void DestroyDestructibleBlocksTrigger::onDestructibleBlockDestroyed()
{
    if (_blocksToDestroy.empty() || std::ranges::any_of(_blocksToDestroy, [](const LevelEditorDestructibleBlock* block)
                                                        { return block && !block->IsDestroyed(); }))
        return;
    _blocksToDestroy.clear();
    triggerAllReceiversAndEnemies(true);
}

// --- The story ---

void StoryDifficultyTrigger::Describe(TypeOf<StoryDifficultyTrigger>& type)
{
    using Self = StoryDifficultyTrigger;
    type.Base<LevelEditorBaseTrigger>();
    type.Field("Normal", &Self::Normal).IncludeInLevelEditor();
    type.Field("Hard", &Self::Hard).IncludeInLevelEditor();
    type.Field("Insane", &Self::Insane).IncludeInLevelEditor();
    type.Field("InputTriggers", &Self::InputTriggers).IncludeInLevelEditor();
    type.Method("TryActivate", &Self::TryActivate).CallFromAnimation();
}

void StoryDifficultyTrigger::OnStarted()
{
    LevelEditorBaseTrigger::OnStarted();
    bindToZonesInPlay(InputTriggers);
}

void StoryDifficultyTrigger::TryActivate()
{
    const DifficultyLevel difficulty = SettingsManager::Instance()->GetStoryDifficultyLevel();
    const bool passes = difficulty == DifficultyLevel::Normal ? Normal
                        : difficulty == DifficultyLevel::Hard ? Hard
                                                              : Insane;
    if (passes && Self().IsActive())
        triggerAllReceiversAndEnemies(false);
}

void StoryTutorialTrigger::Describe(TypeOf<StoryTutorialTrigger>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Field("OnSpaceCombatTutorialFinished", &StoryTutorialTrigger::OnSpaceCombatTutorialFinished)
        .IncludeInLevelEditor();
}

void StoryTutorialTrigger::addEventListeners()
{
    LevelEditorBaseTrigger::addEventListeners();
    if (!GameModeManager::IsInLevelEditor())
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::SpaceCombatTutorialFinished, this,
                                                         &StoryTutorialTrigger::onSpaceCombatTutorialFinished);
}

void StoryTutorialTrigger::onSpaceCombatTutorialFinished()
{
    if (OnSpaceCombatTutorialFinished)
        triggerAllReceiversAndEnemies(false);
}

// --- An animation ---

void AnimatedTrigger::Describe(TypeOf<AnimatedTrigger>& type)
{
    type.Base<LevelEditorBaseTrigger>();
    type.Method("ActivateTheTrigger", &AnimatedTrigger::ActivateTheTrigger).CallFromAnimation();
}

void AnimatedTrigger::ActivateTheTrigger()
{
    if (Self().IsActive())
        triggerAllReceiversAndEnemies(true);
}

} // namespace tarnwick
