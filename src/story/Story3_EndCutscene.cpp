/*
 * Stages the scene at the mainframe, and its two flashbacks. `OnStarted` binds the zones and hides
 * the stage. A zone shows it again, which plays a flashback at once or, in the main version, opens
 * the entrance. When the main player steps in, `startEndSequence` puts both robots into moving
 * containers and plays the animation, whose clips call the other public methods. A flashback
 * returns the camera, the input and the HUD at its end, while the main scene leads to the
 * chapter's panel.
 */
#include "story/Story3_EndCutscene.h"
#include "ai/CharacterTracker.h"
#include "ai/PlayerAllyManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "engine/animation/Animator.h"
#include "engine/physics/Collider.h"
#include "engine/physics/RigidBody.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "level/triggers/WhoEntered.h"
#include "presentation/photo/PhotoManager.h"
#include "presentation/speech/CommentatorAnimator.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/FirstPersonMover.h"
#include "robot/character/PlayerCameraManager.h"
#include "robot/model/CharacterModel.h"
#include "story/CutSceneManager.h"
#include "story/OutsideArenaSpawnPoint.h"
#include "story/StagedRobot.h"
#include "story/garbage/GhostFace.h"
#include "ui/GameUIRoot.h"
#include "ui/story/EndChapter3Panel.h"

namespace tarnwick
{

namespace
{
void speak(const char* sequence, bool queueIfTalking, float delay)
{
    SpeechAudioManager::Instance()->PlaySequence(sequence, queueIfTalking, delay);
}

FirstPersonMover* allyOnStage()
{
    return dynamic_cast<FirstPersonMover*>(CharacterTracker::Instance()->GetPlayerAlly());
}

void setWalking(const FirstPersonMover* robot, bool isMoving)
{
    if (robot && robot->HasCharacterModel())
        robot->GetCharacterModel()->SetLegsBool("IsMoving", isMoving);
}

/// From now on the robot moves with its container.
void putInto(Object* container, FirstPersonMover& robot)
{
    // Simulated movement would work against the animation of the container, so it has to stop
    // first.
    HoldRobot(robot);
    if (container)
    {
        robot.Self().SetParent(container);
        // An empty local pose puts the robot exactly where the container is, wherever it stood
        // before.
        robot.Self().SetLocalPose({}, {});
    }
    // The legs walk on the spot while the container carries the robot, until
    // `OnHumansArrivedAtMainFrame` stops them.
    setWalking(&robot, true);
}
} // namespace

void Story3_EndCutscene::Describe(TypeOf<Story3_EndCutscene>& type)
{
    using T = Story3_EndCutscene;
    type.Field("ActivationTrigger", &T::ActivationTrigger).IncludeInLevelEditor();
    type.Field("IsFlashBackVersion", &T::IsFlashBackVersion).IncludeInLevelEditor();
    type.Field("IsFlashBackSecondTransferVersion", &T::IsFlashBackSecondTransferVersion).IncludeInLevelEditor();
    type.Field("Stage", &T::Stage);
    type.Field("Human1Container", &T::Human1Container);
    type.Field("Human2Container", &T::Human2Container);
    type.Field("HumanNameLabel", &T::HumanNameLabel);
    type.Field("EmperorModel", &T::EmperorModel);
    type.Field("WaitBeforeEmperorSpeech", &T::WaitBeforeEmperorSpeech);
    type.Field("EmperorSpeechAnimator", &T::EmperorSpeechAnimator);
    type.Field("GhostFace", &T::GhostFace);
    type.Field("TimeToDestroyBluescreen", &T::TimeToDestroyBluescreen);
    type.Field("LastSpawnPoint", &T::LastSpawnPoint);
    type.Method("OnHumansArrivedAtMainFrame", &T::OnHumansArrivedAtMainFrame).ClipsMayCall();
    type.Method("OnEmperorStartedFalling", &T::OnEmperorStartedFalling).ClipsMayCall();
    type.Method("OnEmerorLanded", &T::OnEmerorLanded).ClipsMayCall();
    type.Method("PlayEmperor_NotThatHuman", &T::PlayEmperor_NotThatHuman).ClipsMayCall();
    type.Method("PlayEmperor_Walking", &T::PlayEmperor_Walking).ClipsMayCall();
    type.Method("PlayEmperor_Idle", &T::PlayEmperor_Idle).ClipsMayCall();
    type.Method("PlayEmperor_ISeeYou", &T::PlayEmperor_ISeeYou).ClipsMayCall();
    type.Method("PlayEmperor_DigitalCrush", &T::PlayEmperor_DigitalCrush).ClipsMayCall();
    type.Method("PlayEmperor_FinalIncantation", &T::PlayEmperor_FinalIncantation).ClipsMayCall();
    type.Method("StartDestroyingBluescreen", &T::StartDestroyingBluescreen).ClipsMayCall();
    type.Method("SpawnNotTransferredPlayerAgain", &T::SpawnNotTransferredPlayerAgain).ClipsMayCall();
    type.Method("ShowEndOfChapter3Panel", &T::ShowEndOfChapter3Panel).ClipsMayCall();
    type.Method("OnFlashbackAnimationReachedEnd", &T::OnFlashbackAnimationReachedEnd).ClipsMayCall();
}

void Story3_EndCutscene::OnStarted()
{
    if (GameModeManager::IsInLevelEditor())
        return;
    bindToZones(ActivationTrigger);
    // Whatever the level has placed in the containers must go, or it would appear together with
    // the real robots. In the level editor it stays, because of the return above.
    for (Object* container : {Human1Container.Get(), Human2Container.Get()})
        if (container)
            container->DestroyChildren();
    setShown(false);
}

void Story3_EndCutscene::setShown(bool isShown)
{
    if (Stage)
        Stage->SetActive(isShown);
    // In a flashback the entrance remains closed even while the stage is shown, as nobody has to
    // step in.
    if (Collider* entrance = Find<Collider>())
        entrance->SetEnabled(isShown && isMainVersion());
}

// --- Start ---

void Story3_EndCutscene::ActivateFromTrigger(const std::string&)
{
    // A visible stage means that the scene has already been activated, so another zone does not
    // restart it. A flashback hides its stage at the end and can therefore be played again.
    if (Stage && Stage->IsActiveSelf())
        return;
    setShown(true);
    if (IsFlashBackVersion)
    {
        speak("StoryC3_End_BluescreenTransferStart", false, 0);
        playFlashback("EndSequence_Flashback");
    }
    else if (IsFlashBackSecondTransferVersion)
        playFlashback("FlashbackSecondTransfer");
    else
        speak("StoryC3_End_BluescreenIntro", true, 0);
}

// What this switches, `OnFlashbackAnimationReachedEnd` switches back. A change to one of them
// needs the same change in the other.
void Story3_EndCutscene::playFlashback(const char* state)
{
    CutSceneManager::Instance()->SetIsInCutscene(true);
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
    {
        player->SetPlayerCameraEnabled(false);
        player->DisableMainPlayerInput();
    }
    // Without an animator, no clip would ever report the end, and the player would be left without
    // camera and input.
    if (Animator* cutscene = Find<Animator>())
        cutscene->Play(state);
    else
        OnFlashbackAnimationReachedEnd();
}

void Story3_EndCutscene::OnFlashbackAnimationReachedEnd()
{
    // The speech can be longer than the animation and would otherwise go on into the game.
    SpeechAudioManager::Instance()->StopCurrentSequence();
    setShown(false);
    if (FirstPersonMover* player = CharacterTracker::Instance()->GetPlayerRobot())
    {
        player->SetPlayerCameraEnabled(true);
        player->EnableMainPlayerInput(false);
    }
    CutSceneManager::Instance()->SetIsInCutscene(false);
    GameUIRoot::Instance()->SetPlayerHUDVisible(true);
}

void Story3_EndCutscene::OnTriggerEnter(Collider& other)
{
    // The ally and enemies can touch the entrance, too, but only the living main player starts the
    // scene. In a flashback, `robot` is null.
    FirstPersonMover* robot = isMainVersion() ? HumanoidOf(other) : nullptr;
    if (robot && robot->IsAlive() && robot->IsMainPlayer())
        startEndSequence(*robot);
}

void Story3_EndCutscene::startEndSequence(FirstPersonMover& player)
{
    // Closed at once, so that touching it again cannot start the scene a second time.
    Find<Collider>()->SetEnabled(false);
    PlayerAllyManager& humans = *PlayerAllyManager::Instance();
    humans.CompleteAlly();
    // Remembered for `SpawnNotTransferredPlayerAgain`, which has to know later which human was not
    // the player.
    _transferredPlayerIsFirstHuman = humans.IsFirstEscapedHuman(player);
    if (HumanNameLabel)
        HumanNameLabel->Text = humans.GetHumanFullName(player);

    FirstPersonMover* ally = allyOnStage();
    // Set before the scene plays, so it counts even if the player leaves halfway.
    MetagameProgressManager::Instance()->SetProgress(MetagameProgress::P7_CompletedTowerAssault);
    PhotoManager::Instance()->SetPhotoModeActivatable(false);
    AudioManager::Instance()->PlayMusicClip(AudioLibrary::Instance()->Chapter3EndingMusic);
    // The welcome speech may still be queued. It would then start after the scene is over.
    SpeechAudioManager::Instance()->ClearQueuedSequences();
    speak("StoryC3_End_BluescreenTransferStart", false, 0);
    // The ally is killed in `OnEmerorLanded`. Without this, the game would react to that death in
    // the middle of the scene.
    CutSceneManager::Instance()->SetShouldGameIgnoreCharacterDeaths(true);
    CutSceneManager::Instance()->SetIsInCutscene(true);
    GameUIRoot::Instance()->SetPlayerHUDVisible(false);
    player.DisableMainPlayerInput();
    putInto(Human1Container, player);
    // From here on, the cameras of the stage show the scene.
    player.SetCameraHolderEnabled(false);
    if (ally)
    {
        // The AI must not steer a robot that is carried by its container.
        ally->DisableAI();
        putInto(Human2Container, *ally);
    }
    // Without an animator, no clip would bring up the panel, and the cutscene would not end.
    if (Animator* cutscene = Find<Animator>())
        cutscene->Play("EndSequence");
    else
        ShowEndOfChapter3Panel();
}

// --- The humans ---

void Story3_EndCutscene::OnHumansArrivedAtMainFrame()
{
    setWalking(CharacterTracker::Instance()->GetPlayerRobot(), false);
    setWalking(allyOnStage(), false);
}

void Story3_EndCutscene::SpawnNotTransferredPlayerAgain()
{
    // The negation selects the other human. If the first one was the player, `IsFirstHuman` is
    // false here, and the second one is spawned. Without a spawn point, nobody is.
    FirstPersonMover* human = LastSpawnPoint
                                  ? PlayerAllyManager::Instance()->SpawnPreviousHuman(
                                        {.IsFirstHuman = !_transferredPlayerIsFirstHuman, .SpawnPoint = LastSpawnPoint})
                                  : nullptr;
    if (!human)
        return;
    // Keeps physics from moving the body while it is being built.
    if (RigidBody* body = human->Find<RigidBody>())
        body->SetKinematic(true);
    CutSceneManager::Instance()->StartFatalBusinessConstructionSequence(*human);
}

// --- The ghost, and the emperor ---

void Story3_EndCutscene::StartDestroyingBluescreen()
{
    if (GhostFace)
        GhostFace->PlayDestroyLoop(TimeToDestroyBluescreen);
}

void Story3_EndCutscene::OnEmperorStartedFalling()
{
    if (!EmperorModel)
        return;
    EmperorModel->SetAllWeaponModelsInactive();
    EmperorModel->PlayUpper("Falling");
    EmperorModel->PlayLegs("Falling");
    if (const Object* floor = EmperorModel->FloorCollider)
    {
        // The height before the fall is the reference for `OnLateFrame`.
        _startEmperorFloorColliderY = floor->LocalPosition().Y;
        // Nothing in the landing turns this off, so the correction goes on for the rest of the
        // scene.
        _isSynchingEmperorFloorCollider = true;
    }
}

// Runs late so that the animation has already moved the collider in this frame. Earlier, the
// correction would lag one frame behind.
void Story3_EndCutscene::OnLateFrame()
{
    const Object* floor = _isSynchingEmperorFloorCollider && EmperorModel ? EmperorModel->FloorCollider.Get() : nullptr;
    // Raises the model by as much as the animation lowers its floor collider. With a start of 2
    // and a collider now at 0.5, the model goes to 1.5. For a collider directly below an unscaled
    // model, 1.5 + 0.5 gives 2 again, so its height stays the same.
    if (floor)
        EmperorModel->Self().SetLocalPosition({0, _startEmperorFloorColliderY - floor->LocalPosition().Y, 0});
}

void Story3_EndCutscene::OnEmerorLanded()
{
    PlayerCameraManager::Instance()->ShakeCamera(0.9f, 1);
    if (FirstPersonMover* ally = allyOnStage())
    {
        ally->ExplodeAllBodyParts(); // the emperor is standing on the ally
        ally->Kill(nullptr, DamageSourceType::ScriptedKill, -1);
    }
    if (EmperorModel)
    {
        EmperorModel->PlayUpper("Land_Chapter3");
        EmperorModel->PlayLegs("Land_Chapter3");
    }
    // Has to come before the speech, so that the emperor's animator is already known when he
    // begins to talk.
    SpeechAudioManager::Instance()->SetSpeechAnimator(SpeakerNames::Emperor, EmperorSpeechAnimator);
    speak("StoryC3_End_EmperorInterrupts", false, WaitBeforeEmperorSpeech);
}

// The gesture and the legs are set together. Only `PlayEmperor_Walking` passes true, so each of
// the other states also stops legs that are still walking.
void Story3_EndCutscene::playEmperor(const char* state, bool isWalking)
{
    if (!EmperorModel)
        return;
    EmperorModel->PlayUpper(state);
    EmperorModel->SetLegsBool("IsMoving", isWalking);
}

void Story3_EndCutscene::PlayEmperor_NotThatHuman() { playEmperor("C3_NotThatHuman"); }
void Story3_EndCutscene::PlayEmperor_Walking() { playEmperor("C3_Walking", true); }
void Story3_EndCutscene::PlayEmperor_Idle() { playEmperor("C3_Idle"); }
void Story3_EndCutscene::PlayEmperor_ISeeYou() { playEmperor("C3_Iseeyou"); }
void Story3_EndCutscene::PlayEmperor_DigitalCrush() { playEmperor("C3_digitalcrush"); }
void Story3_EndCutscene::PlayEmperor_FinalIncantation() { playEmperor("C3_finalincantation"); }

// The last step of the main scene. A clip calls it, or `startEndSequence` itself if there is no
// animator.
void Story3_EndCutscene::ShowEndOfChapter3Panel()
{
    GameUIRoot& panels = *GameUIRoot::Instance();
    // The music stops even if there is no panel to show.
    if (panels.EndChapter3Panel)
        panels.EndChapter3Panel->Show();
    AudioManager::Instance()->StopMusic();
}

} // namespace tarnwick
