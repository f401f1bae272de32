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

/// The mainframe at the top of the tower, and what happens there. A zone wakes it; when the player steps in, the ghost
/// begins to send him away, and the emperor lands. The third chapter ends with it. Two variants replay parts of that as
/// memories: they begin with their zone and end by themselves.
class Story3_EndCutscene : public Component, public ZoneReceiver
{
public:
    /// The ids of its zones, with commas.
    std::string ActivationTrigger;
    bool IsFlashBackVersion = false, IsFlashBackSecondTransferVersion = false;
    /// All that is seen of it, and its cameras.
    Ref<Object> Stage;
    /// They carry the player and his ally.
    Ref<Object> Human1Container, Human2Container;
    Ref<Label> HumanNameLabel;
    Ref<CharacterModel> EmperorModel;
    float WaitBeforeEmperorSpeech = 0;
    Ref<CommentatorAnimator> EmperorSpeechAnimator;
    Ref<tarnwick::GhostFace> GhostFace;
    /// Seconds for a fifth of it.
    float TimeToDestroyBluescreen = 0;
    /// Where the other human is built once more.
    Ref<OutsideArenaSpawnPoint> LastSpawnPoint;

    static void Describe(TypeOf<Story3_EndCutscene>& type);

    void ActivateFromTrigger(const std::string& zoneID) override;
    bool IsOptionSelected(const std::string& option, const std::string&) override
    {
        return listsZone(ActivationTrigger, option);
    }

    // What its clips call.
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
