/*
 * Plays the sequence in which machinery worn on its model assembles a robot, either in the arena
 * or at a spawn point outside it. Both start methods hand the robot a sword, look up its props,
 * let these take over its animators and camera, and disable the player's input. In the arena a
 * timed routine here later gives control back, while a business construction gets its routine from
 * the spawn point. The handle in _constructionRoutine is shared by both kinds, so that a running
 * sequence can be stopped from outside. If a start finds something lacking, it releases the robot
 * at once.
 */
#include "ai/HumanFactsManager.h"
#include "ai/PlayerAllyManager.h"
#include "combat/weapons/WeaponManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/render/ParticleSystem.h"
#include "flow/GameFlowManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/run/RoundShow.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/model/CharacterModel.h"
#include "story/ConstructionProps.h"
#include "story/CutSceneManager.h"
#include "story/OutsideArenaSpawnPoint.h"

namespace tarnwick
{

namespace
{
// Props that are already doomed count as none, so callers get null for them as well as for a model
// without props. The robot must have a character model.
ConstructionProps* propsWornBy(const FirstPersonMover& robot)
{
    const Object* props = robot.GetCharacterModel()->ConstructionProps;
    return props && !props->IsDoomed() ? props->Find<ConstructionProps>() : nullptr;
}

// Asked again after waits in the arena routine, because the robot may have died, been detached or
// lost its model in the meantime. A null robot gives false.
bool canStillBeBuilt(const FirstPersonMover* robot)
{
    return robot && robot->IsAttachedAndAlive() && robot->HasCharacterModel();
}

// Has to run before playConstruction: it sets the default upper body animator, and the override by
// the props must come after that to stay in effect.
void handSwordTo(FirstPersonMover& robot)
{
    robot.GetCharacterModel()->SetUpperAnimator(WeaponManager::Instance()->GetDefaultUpperBodyAnimator());
    robot.SetEquippedWeaponType(WeaponType::Sword, true);
}

// The controllers are overridden first, because the two states are then played on what the props
// have put in place. The input is still disabled on return; in the arena,
// playArenaConstructionSequence enables it again.
void playConstruction(FirstPersonMover& robot, ConstructionProps& props, std::string_view upperState,
                      std::string_view legsState)
{
    props.OverrideAnimationControllers(robot);
    robot.GetCharacterModel()->PlayUpper(upperState);
    robot.GetCharacterModel()->PlayLegs(legsState);
    // The camera follows the name stored in the props even when the body plays other states, as in
    // the fatal sequence.
    robot.PlayCameraAnimation(props.ConstructionAnimationName);
    robot.DisableMainPlayerInput();
}

// Gets rid of any props and gives the main player their input back, since no routine will run that
// could do it later. The second argument completes the sentence of the warning.
void skipConstruction(FirstPersonMover& robot, const char* lacking)
{
    TheLog().Warning(std::string("A robot's construction is skipped, because it has no ") + lacking);
    robot.GetCharacterModel()->DestroyConstructionProps();
    if (robot.IsMainPlayer())
        robot.EnableMainPlayerInput(false);
}

OutsideArenaSpawnPoint* spawnPointNearest(const FirstPersonMover& robot)
{
    const std::vector<OutsideArenaSpawnPoint*> points = App::Current().World.All<OutsideArenaSpawnPoint>();
    // Squared distances give the same order as distances: points 3 and 4 away compare as 9 and 16.
    // Without any points the result is end(), which becomes null below.
    const auto nearest = std::ranges::min_element(
        points, {}, [&](const auto* point) { return SquaredDistance(point->Position(), robot.Position()); });
    return nearest == points.end() ? nullptr : *nearest;
}

/// Hides the machinery at the spawn point, because the robot brings its own.
void occupy(OutsideArenaSpawnPoint& point, FirstPersonMover& robot)
{
    if (point.ConstructionProps)
        point.ConstructionProps->SetActive(false);
    PlayerAllyManager::Instance()->RefreshPlayerUpgrades(robot);
}

// Current speech is stopped even if there are no facts about the human, in which case nothing is
// announced.
void announceHumanByName()
{
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    speech.StopCurrentSequence();
    const HumanFactSet* human = HumanFactsManager::Instance()->GetCurrentHumanFacts();
    if (!human)
        return;
    // The last name is captured by value, because the callback can run after this function has
    // returned, when the current human may be another one.
    const Callback<> sayLastName(
        speech, [&speech, lastName = human->LastName]
        { speech.PlayOneOffAudioClip("Name_" + lastName, SpeakerNames::NameAnnouncer, 0, {}, 0); });
    speech.PlayOneOffAudioClip("Name_" + human->FirstName, SpeakerNames::NameAnnouncer, 1, sayLastName, -0.3f);
}
} // namespace

void CutSceneManager::StartConstructionSequence(FirstPersonMover& player, bool isBusinessConstruction)
{
    // An arena routine that is still waiting would otherwise throw the player and destroy the
    // props in the middle of the new sequence.
    if (!isBusinessConstruction)
        _constructionRoutine.Stop();
    CharacterModel& model = *player.GetCharacterModel();
    handSwordTo(player);
    // Props are made here only for the arena, and only if the robot wears none; a business
    // construction relies on those it already has. They are placed by the first child of the
    // spine, hence the test of the child count before Child(0).
    if (!propsWornBy(player) && !isBusinessConstruction && ArenaConstructionPropsTemplate && model.SpineTransform &&
        model.SpineTransform->ChildCount() > 0)
        model.ConstructionProps = App::Current().World.Instantiate(ArenaConstructionPropsTemplate->Self(),
                                                                   Placement(model.SpineTransform->Child(0)));

    // Looked up again, because the props may have been made just now.
    ConstructionProps* props = propsWornBy(player);
    OutsideArenaSpawnPoint* point = isBusinessConstruction ? spawnPointNearest(player) : nullptr;
    // The arena needs only the props, so a null point is normal there. If a business construction
    // lacks both, the warning names the props.
    if (!props || (isBusinessConstruction && !point))
    {
        skipConstruction(player, props ? "spawn point" : "props");
        if (GameFlowManager& game = *GameFlowManager::Instance(); isBusinessConstruction && !game.HasRoundStarted())
            game.StartCombat(); // as the end of the sequence would have done
        return;
    }

    playConstruction(player, *props, props->ConstructionAnimationName, props->ConstructionAnimationName);
    if (point)
        occupy(*point, player);
    // A player who has been transferred to an enemy type gets another animation of the machinery;
    // with EnemyType::None it is left as it is.
    if (Animator* machinery = props->Find<Animator>();
        machinery && GameDataManager::Instance()->GetTransferredToEnemyType() != EnemyType::None)
        machinery->Play("ConstructionSequence_NotPlayerModel");
    // A business construction without a point has returned above, so a null point now means the
    // arena.
    _constructionRoutine = Start(point ? point->PlayBusinessConstructionSequence(player, *props)
                                       : playArenaConstructionSequence(player, props));
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->ActivateClone);
    if (!isBusinessConstruction)
        announceHumanByName();
}

// Does nothing once the props are gone or doomed, so it can be called again. It does not touch the
// player's input.
void CutSceneManager::FinishBusinessConstruction(FirstPersonMover& robot)
{
    ConstructionProps* props = propsWornBy(robot);
    if (!props)
        return;
    // The routine is stopped before the props go, so that it cannot carry on with them. The props
    // themselves restore the animators, so they are destroyed last.
    _constructionRoutine.Stop();
    props->RestoreLegsAnimator();
    props->RestoreUpperAnimator();
    robot.GetCharacterModel()->DestroyConstructionProps();
}

// Starts no routine, so nothing here ends the sequence or gives the input back. Unlike in
// StartConstructionSequence, a missing spawn point does not prevent it.
void CutSceneManager::StartFatalBusinessConstructionSequence(FirstPersonMover& player)
{
    handSwordTo(player);
    ConstructionProps* props = propsWornBy(player);
    if (!props)
        return skipConstruction(player, "props");
    playConstruction(player, *props, "BusinessConstruction_Fatal", "BusinessConstruction");
    if (OutsideArenaSpawnPoint* point = spawnPointNearest(player))
        occupy(*point, player);
}

/// The times match the animations in data/flow/construction.
Routine CutSceneManager::playArenaConstructionSequence(Ref<FirstPersonMover> player, Ref<ConstructionProps> props)
{
    constexpr Vector3 throwAsRobotSeesIt(0, 5, 30); // the robot faces the lift
    // Counted from the start, the push is seen and heard at 5.75 seconds, the throw follows at 6,
    // the speech at 7 and the release at 10.
    co_await Seconds(5.75);
    if (ConstructionPushVFX)
        ConstructionPushVFX->Play();
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->PushEnergy);
    co_await Seconds(0.25);
    if (!canStillBeBuilt(player))
        co_return;
    player->SetVelocity(player->Self().DirectionToWorld(throwAsRobotSeesIt));
    co_await Seconds(1);
    playFirstLevelIntroSpeech();
    co_await Seconds(3);
    if (!canStillBeBuilt(player))
        co_return;
    if (ConstructionPushVFX)
        ConstructionPushVFX->Stop();
    player->EnableMainPlayerInput(false);
    // The props may have been destroyed during the waits; the robot is released all the same.
    if (props)
    {
        props->RestoreLegsAnimator();
        props->RestoreUpperAnimator();
    }
    player->GetCharacterModel()->DestroyConstructionProps();
    RoundShow::ExplainControlsOnce(); // the player needs the controls to get into the lift
}

void CutSceneManager::playFirstLevelIntroSpeech()
{
    GameFlowManager& game = *GameFlowManager::Instance();
    // The exchange leaves the override empty, so it is spoken once and later calls use the speech
    // of the level. Outside story mode it is kept.
    if (!_storyModeFirstLevelIntroSpeechOverride.empty() && game.IsStoryMode())
        SpeechAudioManager::Instance()->PlaySequence(std::exchange(_storyModeFirstLevelIntroSpeechOverride, {}), true,
                                                     0);
    else
        game.PlayCurrentLevelIntroSpeech(0);
}

} // namespace tarnwick
