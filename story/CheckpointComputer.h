#pragma once
#include "level/triggers/SimpleTriggerReceiver.h"

namespace tarnwick
{

class FollowWorldTransform;

/// The computer of the enemy that the player takes over at a checkpoint. What that brings him, its own clips call. One
/// at which he begins is taken over already.
class CheckpointComputer : public SimpleTriggerReceiver
{
public:
    /// On the screen, over the computer.
    Ref<FollowWorldTransform> UITemplate;
    Ref<Object> VFXSpawnPosition;
    /// So many transfers are left afterwards.
    int TransferValueToSet = 0;
    /// What it says to that; empty for nothing.
    std::string CheckpointSpeech;

    static void Describe(TypeOf<CheckpointComputer>& type);

    /// Only one that the player has come to; not the one that he begins at.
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
