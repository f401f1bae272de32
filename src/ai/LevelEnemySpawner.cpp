/*
 * Decides at the start whether this object shows a model for editing or spawns a robot for play,
 * and remembers the choice for later frames and for the clean-up. In a game, spawn creates the
 * robot, keep stores the references to it, and the settings are then applied to the robot and its
 * rider. Animations of the level later use the same references to carry the robot along or to hold
 * down its ability key. Those references can become null while this object lives on, so the
 * handlers test them first.
 */
#include "ai/LevelEnemySpawner.h"
#include "ai/AIManager.h"
#include "ai/AISwordsmanController.h"
#include "ai/CharacterTracker.h"
#include "ai/EnemyFactory.h"
#include "ai/HumanFactsManager.h"
#include "ai/PlayerAllyManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "editor/LevelEditorToolRestriction.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/ArenaLiftManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "level/objects/ObjectPlacedInLevel.h"
#include "level/sections/LevelSectionManager.h"
#include "level/sections/SectionMember.h"
#include "level/timeline/LevelEditorAnimation.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/RidableCharacter.h"
#include "robot/model/CharacterModel.h"
#include "upgrades/ArmorManager.h"

namespace tarnwick
{

namespace
{
// Serves both the robot and its rider. The shared state is touched only while the character is
// attached.
void giveArmor(Character& character)
{
    ArmorManager::Instance()->ApplyArmorTo(character, false);
    if (!character.IsDetached())
        character.State()->SpawnWithArmor = true; // other peers add the armour themselves
}
} // namespace

// Levels store the settings under these names, so a changed string would no longer match levels
// saved before. The editing code compares some of the same names as text. Fields without
// IncludeInLevelEditor come from the template.
void LevelEnemySpawner::Describe(TypeOf<LevelEnemySpawner>& type)
{
    using Spawner = LevelEnemySpawner;
    type.Field("DifficultyGroupIndex", &Spawner::DifficultyGroupIndex).IncludeInLevelEditor({.IsHiddenField = true});
    type.Field("TriggerZones", &Spawner::TriggerZones).IncludeInLevelEditor();
    type.Field("RiderType", &Spawner::RiderType).IncludeInLevelEditor();
    type.Field("IsAlly", &Spawner::IsAlly).IncludeInLevelEditor();
    type.Field("ApplyArmor", &Spawner::ApplyArmor).IncludeInLevelEditor();
    type.Field("IgnoreForVictoryCount", &Spawner::IgnoreForVictoryCount).IncludeInLevelEditor();
    type.Field("DisableMindTransfers", &Spawner::DisableMindTransfers).IncludeInLevelEditor();
    type.Field("DisableMindTransfersIfInactive", &Spawner::DisableMindTransfersIfInactive).IncludeInLevelEditor();
    type.Field("SharedAcrossDifficulties", &Spawner::SharedAcrossDifficulties).IncludeInLevelEditor();
    type.Field("DontSpawnForTwitchMode", &Spawner::DontSpawnForTwitchMode).IncludeInLevelEditor();
    type.Field("DontMoveUntilPlayerRange", &Spawner::DontMoveUntilPlayerRange).IncludeInLevelEditor();
    type.Field("OnlyTargetPlayer", &Spawner::OnlyTargetPlayer).IncludeInLevelEditor();
    type.Field("OnlyTargetPlayerAllies", &Spawner::OnlyTargetPlayerAllies).IncludeInLevelEditor();
    type.Field("ColorOverride", &Spawner::ColorOverride).IncludeInLevelEditor();
    type.Field("EnemyTemplate", &Spawner::EnemyTemplate);
    type.Field("SupportsColorOverride", &Spawner::SupportsColorOverride);
    type.Field("ColorOverrideUsesMultiplayerStyle", &Spawner::ColorOverrideUsesMultiplayerStyle);
    type.Field("DisableInWorkshopLevels", &Spawner::DisableInWorkshopLevels);
    type.Method("StartUsingAbility", &Spawner::StartUsingAbility).CallFromAnimation();
    type.Method("StopUsingAbility", &Spawner::StopUsingAbility).CallFromAnimation();
}

// --- Lifecycle ---

void LevelEnemySpawner::OnStarted()
{
    // Stored rather than asked again, so that OnDestroyed undoes what was begun here even if the
    // game mode has changed since.
    _isEditing = GameModeManager::IsInLevelEditorOrTakingScreenshots();
    if (_isEditing)
        startEditing();
    else if (shouldSpawn())
        spawn();
}

void LevelEnemySpawner::OnFrame()
{
    // While screenshots are taken, _isEditing is also true, but the model is then not turned.
    if (_isEditing && GameModeManager::IsInLevelEditor())
        refreshFacing();
    // StartUsingAbility sends the press only once; this repeats the held state in each frame until
    // StopUsingAbility.
    if (_isHoldingUseAbilityButton && _enemyCharacter)
        _enemyCharacter->SetUseAbilityButtonHeld(true);
}

void LevelEnemySpawner::OnDestroyed()
{
    if (_isEditing)
        stopEditing();
    else
        destroyLeftOverEnemy();
}

// Sets all three references together, so a character that is still set implies that the transform
// was set too. The mover stays null for a robot without a FirstPersonMover.
void LevelEnemySpawner::keep(Object& enemy)
{
    _enemyTransform = enemy;
    _enemyCharacter = enemy.Find<Character>();
    _enemyFirstPersonMover = enemy.Find<FirstPersonMover>();
}

void LevelEnemySpawner::refreshColorOverride()
{
    const HumanFactsManager& humans = *HumanFactsManager::Instance();
    // A level may contain any number here.
    if (ColorOverride <= 0 || ColorOverride > std::ssize(humans.FavouriteColors) || !_enemyFirstPersonMover)
        return;
    // The stored number is one higher than the index: 3 selects FavouriteColors[2], and 0 has
    // already returned above.
    if (CharacterModel* model = _enemyFirstPersonMover->GetCharacterModel())
        model->OverridePatternColor(humans.GetFavColorValue(ColorOverride - 1), ColorOverrideUsesMultiplayerStyle);
}

// --- In a game ---

bool LevelEnemySpawner::shouldSpawn() const
{
    // Only the server passes this test, so other peers do not spawn a second robot from the same
    // place.
    return IsPartOfDifficultyGroup(LevelManager::Instance()->GetWorkshopDifficultyIndex()) && TheSession().IsServer() &&
           GameModeManager::CanSpawnEnemies() && !(DontSpawnForTwitchMode && GameModeManager::IsTwitchMode()) &&
           !(DisableInWorkshopLevels &&
             (GameModeManager::IsPlayingWorkshopLevel() || GameModeManager::IsWorkshopChallenge()));
}

void LevelEnemySpawner::spawn()
{
    // By default the robot looks towards the lift, with yaw only, so that it stands upright even
    // if the lift is higher or lower.
    Vector3 facing(0, YawOf(ArenaLiftManager::Instance()->GetLiftPosition() - Position()), 0);
    if (const LevelEditorToolRestrictionOverride* tools = Find<LevelEditorToolRestrictionOverride>();
        tools && tools->AllowCustomRotation)
        facing = tools->AllowXZRotation ? Self().LocalEuler() : Vector3(0, Self().LocalEuler().Y, 0);
    Object& enemy = *EnemyFactory::Instance()->SpawnEnemyWithRotation(*EnemyTemplate, Position(), facing);
    keep(enemy);

    Character& character = *_enemyCharacter;
    character.SetIgnoreForVictoryCount(IgnoreForVictoryCount);
    // Merged with |=, so a robot that already forbids mind transfers keeps doing so when the
    // setting is off. The next line overwrites its value instead.
    character.DisableMindTransfers |= DisableMindTransfers;
    character.DisableMindTransfersIfInactive = DisableMindTransfersIfInactive;
    refreshColorOverride();
    character.IsPlayerTeam |= IsAlly;
    if (ApplyArmor)
        giveArmor(character);
    // Robots without this controller ignore the target settings, and the range below reaches only
    // those with an AISwordsmanController.
    if (AIController* ai = enemy.Find<AIController>())
        ai->SetTargetOverrides(OnlyTargetPlayer, OnlyTargetPlayerAllies);
    if (AISwordsmanController* fighter = enemy.Find<AISwordsmanController>())
        fighter->PlayerRangeToStartMove = DontMoveUntilPlayerRange;
    if (const SectionMember* sections = Find<SectionMember>())
        LevelSectionManager::Instance()->AddRobot(character, *sections);

    AIManager& manager = *AIManager::Instance();
    manager.OnEnemySpawnedWhileCombatActive(enemy);
    // Must come before the test for the name tag, which asks whether the robot carries a rider. If
    // it does, spawnRider has tagged the rider and the mount gets no tag.
    spawnRider();
    if (IsAlly && !(_enemyFirstPersonMover && _enemyFirstPersonMover->HasCharacterRiding()))
        PlayerAllyManager::Instance()->CreateLevelEditorAllyNameTag(character);
    manager.SetUpTriggerZones(enemy, Split(TriggerZones, ','));

    if (ObjectPlacedInLevel* placed = Find<ObjectPlacedInLevel>())
    {
        placed->AddAnimationStartedListener({this, &LevelEnemySpawner::onAnimationStarted});
        placed->AddAnimationStoppedListener({this, &LevelEnemySpawner::onAnimationStopped});
    }
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::PlayerAnimatorTookControlOfPlayer, this,
                                                     &LevelEnemySpawner::onPlayerAnimatorTookControl);
    DispatchEvent(GlobalEvents::EnemySpawnedFromLevelSpawnPoint);
}

void LevelEnemySpawner::spawnRider()
{
    RidableCharacter* mount = _enemyTransform->Find<RidableCharacter>();
    if (!mount)
        return;
    if (FirstPersonMover* rider = mount->SpawnRider(RiderType, IsAlly))
    {
        if (ApplyArmor)
            giveArmor(*rider);
        // Assigned, not merged as for the mount, so the rider takes exactly the settings of this
        // object.
        rider->DisableMindTransfers = DisableMindTransfers;
        rider->DisableMindTransfersIfInactive = DisableMindTransfersIfInactive;
        rider->IsPlayerTeam |= IsAlly;
        if (IsAlly)
            PlayerAllyManager::Instance()->CreateLevelEditorAllyNameTag(*rider);
    }
    // For a mount this event is raised twice: here, and again at the end of spawn.
    DispatchEvent(GlobalEvents::EnemySpawnedFromLevelSpawnPoint);
}

// Destroys a living robot whose spawner goes away outside the current level. The player, story
// allies and robots of a spawner still below the current level are spared.
void LevelEnemySpawner::destroyLeftOverEnemy()
{
    // When the scene ends, the managers may have been destroyed before this object.
    const LevelManager* levels = LevelManager::Instance();
    const PlayerAllyManager* allies = PlayerAllyManager::Instance();
    const CharacterTracker* everybody = CharacterTracker::Instance();
    if (!levels || !allies || !everybody || !_enemyCharacter || !_enemyCharacter->IsAlive())
        return;
    const Object* level = levels->GetCurrentLevelTransform();
    if (everybody->GetPlayer() != _enemyCharacter && !allies->IsStoryModeAlly(*_enemyCharacter) &&
        !(level && Self().IsBelow(*level)))
        _enemyTransform->Destroy();
}

// --- Animations of the level ---

void LevelEnemySpawner::StartUsingAbility()
{
    _isHoldingUseAbilityButton = true;
    if (_enemyCharacter && _enemyCharacter->IsAttachedAndAlive())
        _enemyCharacter->SetUseAbilityButtonDown(true);
}

void LevelEnemySpawner::StopUsingAbility()
{
    // The flag has to be cleared as well as the key, or OnFrame would hold the key down again.
    _isHoldingUseAbilityButton = false;
    if (_enemyCharacter && _enemyCharacter->IsAttachedAndAlive())
        _enemyCharacter->SetUseAbilityButtonHeld(false);
}

bool LevelEnemySpawner::isMovedBy(const LevelEditorAnimation* animation) const
{
    // Find is used without a test because the two animation handlers are registered only if the
    // ObjectPlacedInLevel exists.
    return _enemyCharacter && _enemyCharacter->IsAlive() &&
           animation->HasTransformTracksForObject(*Find<ObjectPlacedInLevel>());
}

void LevelEnemySpawner::onAnimationStarted(LevelEditorAnimation* animation)
{
    // Counts overlapping animations. The first raises the count from 0 to 1 and attaches the
    // robot; a second raises it to 2 and returns here.
    if (!isMovedBy(animation) || _transformAnimationCount++ > 0)
        return;
    // With the robot as a child at the zero pose, moving this object moves the robot. Its own
    // movement is switched off so that it does not work against the animation.
    _enemyTransform->SetParent(&Self());
    _enemyTransform->SetLocalPose({}, {});
    _enemyCharacter->SetMovementSimulationDisabled(true);
}

void LevelEnemySpawner::onAnimationStopped(LevelEditorAnimation* animation)
{
    // The test for 0 comes before the decrement, so a stop without a counted start cannot make the
    // count negative. With two animations, the first stop leaves 1 and returns; the second reaches
    // 0 and releases the robot.
    if (!isMovedBy(animation) || _enemyCharacter->IsDetached() || _transformAnimationCount == 0 ||
        --_transformAnimationCount > 0)
        return;
    _enemyTransform->SetParent(Self().Parent());
    _enemyCharacter->SetMovementSimulationDisabled(false);
    // An animation may have tilted the robot; only its yaw is kept, so that it stands upright
    // again.
    _enemyTransform->SetLocalEuler({0, _enemyTransform->LocalEuler().Y, 0});
}

void LevelEnemySpawner::onPlayerAnimatorTookControl(FirstPersonMover* robot)
{
    // The test for null matters because a robot without a mover would otherwise match a null
    // argument.
    if (!robot || _enemyFirstPersonMover != robot)
        return;
    // From here on, animations and the ability key no longer reach the robot, and
    // destroyLeftOverEnemy leaves it alone.
    _enemyCharacter = nullptr;
    _enemyFirstPersonMover = nullptr;
}

} // namespace tarnwick
