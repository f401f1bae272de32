/*
 * Shows an enemy computer as taken over or not, and plays the takeover when its trigger fires. All
 * of this rests on _hasBeenDisabled: a computer that is visible when the level has spawned counts
 * as already taken over, while one that was hidden then, or is disabled later, can still be
 * hacked. PlayHackingAnimation starts the animation, whose clips may call the methods for sound,
 * speech and transfers.
 */
#include "story/CheckpointComputer.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/FollowWorldPosition.h"
#include "flow/records/GameDataManager.h"
#include "level/sections/SectionMember.h"
#include "presentation/speech/SpeechAudioManager.h"
#include "ui/GameUIRoot.h"

namespace tarnwick
{

void CheckpointComputer::Describe(TypeOf<CheckpointComputer>& type)
{
    using T = CheckpointComputer;
    type.Base<SimpleTriggerReceiver>();
    type.Field("UITemplate", &T::UITemplate);
    type.Field("VFXSpawnPosition", &T::VFXSpawnPosition);
    type.Field("TransferValueToSet", &T::TransferValueToSet);
    // HasOptions compares with this same name, so both strings must change together.
    type.Field("CheckpointSpeech", &T::CheckpointSpeech).IncludeInLevelEditor({.DisableValidation = true});
    type.Method("PlayHackingAnimation", &T::PlayHackingAnimation).CallFromAnimation();
    type.Method("SpawnUIVFX", &T::SpawnUIVFX).ClipsMayCall();
    type.Method("ResetTransferCount", &T::ResetTransferCount).ClipsMayCall();
    type.Method("PlayHackingSound", &T::PlayHackingSound).ClipsMayCall();
    type.Method("PlayTakeOverSound", &T::PlayTakeOverSound).ClipsMayCall();
    type.Method("PlaySpeech", &T::PlaySpeech).ClipsMayCall();
}

void CheckpointComputer::OnStarted()
{
    SimpleTriggerReceiver::OnStarted();
    GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::LevelSpawned, this,
                                                         &CheckpointComputer::onLevelSpawned);
}

/// While a level is loaded over several frames, all its objects are deactivated and activated, whether they are hidden
/// or not.
void CheckpointComputer::onLevelSpawned()
{
    // Replaces whatever OnDisabled recorded during loading, when even visible computers were
    // switched off. Without a SectionMember the computer counts as taken over. An inactive one
    // needs no animation yet, as OnEnabled will choose it.
    const SectionMember* member = Find<SectionMember>();
    _hasBeenDisabled = member && !member->ShouldShowSection();
    if (Self().IsActive())
        showState();
}

void CheckpointComputer::OnEnabled() { showState(); }

void CheckpointComputer::showState() { Find<Animator>()->Play(_hasBeenDisabled ? "Unhacked" : "Hacked"); }

void CheckpointComputer::PlayHackingAnimation()
{
    if (!_hasBeenDisabled)
        return;
    Find<Animator>()->Play("TakeOver");
    SpawnUIVFX();
}

void CheckpointComputer::SpawnUIVFX()
{
    FollowWorldTransform& effect =
        App::Current().World.Instantiate(*UITemplate, *GameUIRoot::Instance()->InstantiatedUIObject);
    effect.Self().MakeFirst();
    effect.TargetTransform = VFXSpawnPosition;
    effect.BaseScaleMultiplier = 1;
}

// Sets the number and does not add to it: with a value of 4, a player with 1 transfer left and one
// with 6 both continue with 4.
void CheckpointComputer::ResetTransferCount()
{
    GameDataManager::Instance()->SetNumConsciousnessTransfersLeft(TransferValueToSet);
}

void CheckpointComputer::PlayHackingSound()
{
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->HackingIntro);
}

void CheckpointComputer::PlayTakeOverSound()
{
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->HackingSucess);
}

void CheckpointComputer::PlaySpeech()
{
    if (!CheckpointSpeech.empty())
        SpeechAudioManager::Instance()->PlayOneOffAudioClip(CheckpointSpeech, 0);
}

} // namespace tarnwick
