#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"
#include "level/triggers/ZoneReceiver.h"

namespace tarnwick
{

class CharacterModel;
class CommentatorAnimator;
class FirstPersonMover;
class GhostFace;
class Label;
class OutsideArenaSpawnPoint;

/// The mainframe at the top of the tower, and the final scene there. A zone activates it. When the player steps in, the
/// ghost begins to transfer the player away, and the emperor lands. This ends the third chapter. Two variants replay
/// parts of the scene as memories; they start with their zone and end by themselves.
class Story3_EndCutscene : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, separated by commas.
    std::string ActivationTrigger;
    bool IsFlashBackVersion = false, IsFlashBackSecondTransferVersion = false;
    /// Contains all visible parts of the scene, and its cameras.
    Ref<Object> Stage;
    /// These carry the player and the ally.
    Ref<Object> Human1Container, Human2Container;
    Ref<Label> HumanNameLabel;
    Ref<CharacterModel> EmperorModel;
    float WaitBeforeEmperorSpeech = 0;
    Ref<CommentatorAnimator> EmperorSpeechAnimator;
    Ref<tarnwick::GhostFace> GhostFace;
    /// Seconds that it takes to destroy a fifth of it.
    float TimeToDestroyBluescreen = 0;
    /// The place where the other human is rebuilt.
    Ref<OutsideArenaSpawnPoint> LastSpawnPoint;

    static void Describe(TypeOf<Story3_EndCutscene>& type);

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(ActivationTrigger, option);
    }

    // Called by its animations.
    void OnHumansArrivedAtMainFrame();
    void OnEmperorStartedFalling();
    void OnEmerorLanded();
    void PlayEmperor_NotThatHuman();
    void PlayEmperor_Walking();
    void PlayEmperor_Idle();
    void PlayEmperor_ISeeYou();
    void PlayEmperor_DigitalCrush();
    void PlayEmperor_FinalIncantation();
    void StartDestroyingBluescreen();
    void SpawnNotTransferredPlayerAgain();
    void ShowEndOfChapter3Panel();
    void OnFlashbackAnimationReachedEnd();

    void OnStarted() override;
    void OnLateFrame() override;
    void OnTriggerEnter(Collider& other) override;

private:
    bool isMainVersion() const { return !IsFlashBackVersion && !IsFlashBackSecondTransferVersion; }
    void setShown(bool isShown);
    void startEndSequence(FirstPersonMover& player);
    void playFlashback(const char* state);
    void playEmperor(const char* state, bool isWalking = false);

    bool _isSynchingEmperorFloorCollider = false;
    float _startEmperorFloorColliderY = 0;
    bool _transferredPlayerIsFirstHuman = false;
};

} // namespace tarnwick
