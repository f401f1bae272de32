#pragma once
#include "engine/world/Routine.h"
#include "robot/character/humanoid/Faculty.h"
#include <string>

namespace tarnwick
{

struct EmoteDefinition;

/// What it does only to be seen: emotes, a victory, being built and being held.
class Emotes : public Faculty
{
public:
    using Faculty::Faculty;

    // In each command.
    /// The emote key opens the wheel, and lets go of what is chosen there.
    void TryShowMenu(const CommandStep& step);
    void InterruptOnMove();
    /// In each frame.
    void EndUpperBodyEmoteAtRest();

    /// By the emote's place in the catalogue. Others see it once the server has agreed. Nothing happens while the robot
    /// has its hands full.
    void SetActiveEmoteIndex(int emoteIndex);
    /// May be none.
    const EmoteDefinition* GetPlaying() const;
    bool IsEmoting() const { return _isPlayingUpperEmoteAnimation; }
    // Another animation ends an emote on that half of the body.
    void OnPlayUpperAnimationCalled();
    void OnPlayLegsAnimationCalled();

    /// It is to be built, and the level has no place for that so far. It asks once more.
    void WaitForSpawnPoint();
    void PlayCloneActivationAnimation();
    /// From then on nothing tilts its view.
    void PlayVictoryAnimation(const std::string& animationName);
    bool IsPlayingVictoryAnimation() const { return _isPlayingVictoryAnimation; }
    void SetGrabbedForUpgrade(bool isGrabbed);
    bool IsGrabbedForUpgrade() const { return _isGrabbedForUpgrade; }

    void Listen(FirstPersonMoverState& state) override;

private:
    bool isPerformingActionThatShouldCancelEmotes() const;
    void stopCurrentEmote();
    void onActiveEmoteIndexChanged();
    bool isOwnerBlocked() const;
    void showEmote(const EmoteDefinition* emote);
    void endLegsEmote();
    void speak(const EmoteDefinition& emote);
    void onWaitingForConstructionChanged();
    /// Does nothing when there is none.
    void buildAtClosestSpawnPoint();
    Routine trySpawningPlayerWhoCouldNotFindSpawnPoint();

    bool _isPlayingUpperEmoteAnimation = false, _isPlayingLegsEmoteAnimation = false;
    bool _shouldInterruptEmoteOnMove = false;
    double _lastEmoteTime = 0, _secondToLastEmoteTime = 0;
    bool _isPlayingVictoryAnimation = false;
    bool _isGrabbedForUpgrade = false;
};

} // namespace tarnwick
