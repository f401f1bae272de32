#include "robot/character/humanoid/Emotes.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/audio/WorldAudioSource.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/settings/SettingsManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "flow/GameModeManager.h"
#include "match/EmoteManager.h"
#include "match/MultiplayerMatchManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpawnPoint.h"
#include "net/schema/PlayerEvents.h"
#include "online/MultiplayerLoginManager.h"
#include "presentation/speech/RealtimeSpeechManager.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "robot/character/humanoid/Faculties.h"
#include "robot/model/CharacterModel.h"
#include "ui/GameUIRoot.h"
#include "ui/match/EmoteSelectionUI.h"

namespace tarnwick
{

namespace
{
/// Seconds in which the robot returns from an emote to its normal pose.
constexpr float emoteFade = 0.5f;
/// The third emote within this many seconds plays without a sound.
constexpr double emoteRush = 1;
} // namespace

// --- Choosing an emote ---

bool Emotes::isPerformingActionThatShouldCancelEmotes() const
{
    return _its.Abilities.IsUsingSpecialAttack() || _its.Blocking.IsUnbalanced() || _its.Knockdown.IsFalling() ||
           _its.Knockdown.IsOnFloor();
}

void Emotes::TryShowMenu(const CommandStep& step)
{
    GameUIRoot* panels = GameUIRoot::Instance();
    if (GameModeManager::AreEmotesDisabled() || !panels || !panels->EmoteSelectionUI)
        return;
    EmoteSelectionUI& wheel = *panels->EmoteSelectionUI;
    const bool isBusy = isPerformingActionThatShouldCancelEmotes();
    if (step.Input.IsEmoteKeyHeld && !isBusy)
        wheel.OnLocalEmoteKeyHeld(step.Input);
    else if (wheel.IsActive())
        wheel.OnLocalEmoteKeyUp(!isBusy);
}

void Emotes::SetActiveEmoteIndex(int emoteIndex)
{
    if (GameModeManager::AreEmotesDisabled() || isPerformingActionThatShouldCancelEmotes())
        return;
    if (FirstPersonMoverState* shared = ownState())
        shared->ActiveEmoteIndex = emoteIndex;
    else if (state())
        ClientEmoteEvent::Post(GlobalTargets::OnlyServer, emoteIndex);
}

const EmoteDefinition* Emotes::GetPlaying() const
{
    const FirstPersonMoverState* shared = state();
    return shared ? EmoteManager::Instance()->GetEmote(shared->ActiveEmoteIndex) : nullptr;
}

// --- Ending an emote ---

void Emotes::stopCurrentEmote()
{
    if (FirstPersonMoverState* shared = ownState())
        shared->ActiveEmoteIndex = -1;
}

void Emotes::InterruptOnMove()
{
    if (_shouldInterruptEmoteOnMove && _its.Locomotion.GetHeading().Moves && Time().Now - _lastEmoteTime > 0.5)
        stopCurrentEmote();
}

void Emotes::EndUpperBodyEmoteAtRest()
{
    if (!_isPlayingUpperEmoteAnimation || Time().Now - _lastEmoteTime <= 0.2 || !model()->UpperAnimator ||
        model()->IsManualUpperAnimationEnabled())
        return;
    const std::string& playing = model()->UpperAnimator->State();
    if (!playing.starts_with("Base Layer.Idle.") && !playing.starts_with("Base Layer.Running."))
        return;
    _isPlayingUpperEmoteAnimation = false;
    stopCurrentEmote();
}

void Emotes::OnPlayUpperAnimationCalled()
{
    if (std::exchange(_isPlayingUpperEmoteAnimation, false))
        stopCurrentEmote();
}

void Emotes::OnPlayLegsAnimationCalled()
{
    if (std::exchange(_isPlayingLegsEmoteAnimation, false))
        stopCurrentEmote();
}

// --- Showing an emote ---

void Emotes::Listen(FirstPersonMoverState& state)
{
    listen(state.ActiveEmoteIndex, &Emotes::onActiveEmoteIndexChanged);
    listen(state.IsWaitingForConstruction, &Emotes::onWaitingForConstructionChanged);
}

void Emotes::onActiveEmoteIndexChanged()
{
    if (!_robot.IsAttachedAndAlive() || !model())
        return;
    if (!isOwnerBlocked())
        return showEmote(GetPlaying());
    if (!GetPlaying())
        return; // there is no emote to hide
    const std::string id = _robot.GetPlayFabID();
    TheLog().Message("User " + (Trim(id).empty() ? "[null]" : id) + " is blocked by the local user");
}

bool Emotes::isOwnerBlocked() const
{
    if (!GameModeManager::IsMultiplayer())
        return false;
    const std::string id = _robot.GetPlayFabID();
    if (Trim(id).empty())
        return true;
    const BlockListData* blocked = MultiplayerLoginManager::Instance()->GetLocalPlayerBlockList();
    if (!blocked && !TheSession().IsServer()) // servers never have one, and players must not fill their logs
        TheLog().Message("Block list is null.");
    return blocked && std::ranges::count(blocked->BlockList, id, &BlockListData::Entry::PlayfabId) > 0;
}

void Emotes::endLegsEmote()
{
    if (std::exchange(_isPlayingLegsEmoteAnimation, false))
        model()->CrossFadeLegs("Idle", emoteFade);
}

void Emotes::showEmote(const EmoteDefinition* emote)
{
    _its.Melee.TurnDamageOff();
    model()->DisableAllKickProbes();
    if (!emote)
    {
        _shouldInterruptEmoteOnMove = false;
        endLegsEmote();
        if (std::exchange(_isPlayingUpperEmoteAnimation, false))
            model()->CrossFadeUpper("Idle_Sword", emoteFade);
        return;
    }
    if (!emote->HasLegsAnimation)
        endLegsEmote();
    // Reset these first, so that the animations started here do not end the emote.
    _isPlayingUpperEmoteAnimation = _isPlayingLegsEmoteAnimation = false;
    _shouldInterruptEmoteOnMove = emote->StopOnMove;
    const std::string animation = "Emote_" + emote->EmoteID;
    model()->PlayUpper(animation);
    _isPlayingUpperEmoteAnimation = true;
    if (emote->HasLegsAnimation)
    {
        model()->PlayLegs(animation);
        _isPlayingLegsEmoteAnimation = true;
    }
    const double now = Time().Now;
    if (now - _lastEmoteTime > emoteRush || _lastEmoteTime - _secondToLastEmoteTime > emoteRush)
        speak(*emote);
    _secondToLastEmoteTime = std::exchange(_lastEmoteTime, now);
    DispatchEvent(GlobalEvents::CharacterPlayedEmote, &_robot);
}

void Emotes::speak(const EmoteDefinition& emote)
{
    int voice = 1;
    float pitch = 0;
    if (_robot.HasLocalControl())
    {
        voice = SettingsManager::Instance()->GetEmoteVoiceID();
        pitch = SettingsManager::Instance()->GetEmotePitchAdjustment();
    }
    else if (const MultiplayerPlayerInfoState* info =
                 MultiplayerPlayerInfoManager::Instance()->GetPlayerInfoState(_robot.GetPlayFabID());
             info && info->IsAttached() && info->State()->EmoteVoiceID >= 1)
    {
        voice = info->State()->EmoteVoiceID;
        pitch = info->State()->EmoteVoicePitchAdjustment;
    }
    SpeechAudioManager& speech = *SpeechAudioManager::Instance();
    const auto sequence = speech.GetSequence("PlayerEmote_Voice" + std::to_string(voice) + "_" + emote.EmoteID);
    if (!sequence)
        return;
    // There can be several versions. The subtitle must match the one that is played.
    WorldAudioSource* sound = speech.PlayClipAtTransform(sequence->SequenceName, _robot.Self(), 0, 1, nullptr);
    if (!sound)
        return;
    sound->SetPitchOffset(pitch);
    const std::string* text = sequence->GetFirstSentenceText();
    if (!text || !GameUIRoot::Instance())
        return;
    sound->SetDoneCallback(
        [label = Ref<Object>(RealtimeSpeechManager::Instance()->CreateSubtitleLabel(_robot, *text))]
        {
            if (RealtimeSpeechManager* labels = RealtimeSpeechManager::Instance(); labels && label)
                labels->SubtitleTemplatePool.DestroyObject(*label);
        });
}

// --- Other animations ---

void Emotes::PlayCloneActivationAnimation()
{
    if (cameraAnimator())
        cameraAnimator()->Play("ActivateClone");
    AudioManager::Instance()->PlayClipGlobal(*AudioLibrary::Instance()->GetAudioClip("ActivateClone"));
}

void Emotes::PlayVictoryAnimation(const std::string& animationName)
{
    _its.Flight.Disengage();
    _its.Melee.TurnDamageOff();
    if (model())
    {
        model()->PlayUpper(animationName);
        if (!_its.Riding.IsRiding())
            model()->PlayLegs(animationName);
    }
    _its.Turning.InstantlySetTorsoTiltX(0);
    _isPlayingVictoryAnimation = true;
}

void Emotes::SetGrabbedForUpgrade(bool isGrabbed)
{
    _isGrabbedForUpgrade = isGrabbed;
    setBothBools("IsGrabbedForUpgrade", isGrabbed);
    if (FirstPersonMoverState* shared = state())
        shared->Transform.Bind(isGrabbed ? nullptr : &_robot.Self());
    if (!isGrabbed)
        return _robot.MakeNotImmuneToDamage(HeldBy::UpgradeStation);
    _robot.MakeImmuneToDamage(HeldBy::UpgradeStation);
    _its.Ranged.UnEquipNockedArrow();
    _its.Melee.TurnDamageOff();
    playBoth("GrabbedForUpgrade");
}

// --- Construction ---

void Emotes::onWaitingForConstructionChanged()
{
    const FirstPersonMoverState* shared = state();
    if (!shared)
        return;
    if (model())
    {
        if (shared->IsWaitingForConstruction)
            _robot.HideBodyArmorAndWeapons();
        else if (!shared->HasConstructionFinished)
            buildAtClosestSpawnPoint();
        else if (model()->IsModelTemporarilyHidden()) // this peer has missed the whole construction
            MultiplayerSpawnPoint::ShowBuilt(_robot);
    }
    if (cameraAnimator())
        cameraAnimator()->SetBool("UpgradingInMultiplayer", shared->IsWaitingForConstruction);
}

void Emotes::buildAtClosestSpawnPoint()
{
    if (MultiplayerSpawnPoint* station = MultiplayerMatchManager::Instance()->GetSpawnPointClosestTo(_robot.Position()))
        station->PlayConstructionSequenceForPlayer(_robot);
}

void Emotes::WaitForSpawnPoint() { _robot.Start(trySpawningPlayerWhoCouldNotFindSpawnPoint()); }

Routine Emotes::trySpawningPlayerWhoCouldNotFindSpawnPoint()
{
    co_await Seconds(1);
    const FirstPersonMoverState* shared = state();
    if (shared && !shared->IsWaitingForConstruction && !shared->HasConstructionFinished)
        buildAtClosestSpawnPoint();
}

} // namespace tarnwick
