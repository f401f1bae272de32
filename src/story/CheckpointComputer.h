#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class FollowWorldTransform;

/// An enemy computer that the player takes over at a checkpoint. Its own animations call the methods for the effects.
/// The computer of the checkpoint where the player starts has already been taken over.
class CheckpointComputer : public SimpleTriggerReceiver
{
public:
    /// An effect in the UI, positioned over the computer.
    Ref<FollowWorldTransform> UITemplate;
    Ref<Object> VFXSpawnPosition;
    /// The number of mind transfers that the player has left afterwards.
    int TransferValueToSet = 0;
    /// The speech that follows; empty for none.
    std::string CheckpointSpeech;

    static void Describe(TypeOf<CheckpointComputer>& type);

    /// Does nothing for the computer where the player has started.
    void PlayHackingAnimation();
    void SpawnUIVFX();
    void ResetTransferCount();
    void PlayHackingSound();
    void PlayTakeOverSound();
    void PlaySpeech();

    bool HasOptions(const std::string& fieldName) override { return fieldName != "CheckpointSpeech"; }
    void OnStarted() override;
    void OnEnabled() override;
    void OnDisabled() override { _hasBeenDisabled = true; }

protected:
    void activateFromTrigger() override { PlayHackingAnimation(); }

private:
    void onLevelSpawned();
    void showState();

    bool _hasBeenDisabled = false;
};

} // namespace tarnwick
