#pragma once
#include "engine/world/Routine.h"
#include "robot/character/humanoid/Faculty.h"
#include <string>

namespace tarnwick
{

struct EmoteDefinition;

/// Things it does only for show: emotes, a victory, being built, and being held for an upgrade.
class Emotes : public Faculty
{
public:
    using Faculty::Faculty;

    // Called in each command.
    /// Holding the emote key opens the wheel. Releasing it plays the chosen emote.
    void TryShowMenu(const CommandStep& step);
    void InterruptOnMove();
    /// Called in each frame.
    void EndUpperBodyEmoteAtRest();

    /// Takes the emote's index in the catalogue. Other peers see the emote once the server has accepted it. Does
    /// nothing while the robot is busy.
    void SetActiveEmoteIndex(int emoteIndex);
    /// Can be null.
    const EmoteDefinition* GetPlaying() const;
    bool IsEmoting() const { return _isPlayingUpperEmoteAnimation; }
    // Another animation ends the emote on that half of the body.
    void OnPlayUpperAnimationCalled();
    void OnPlayLegsAnimationCalled();

    /// Called if it should be built, but the level does not have a spawn point yet. Tries again once.
    void WaitForSpawnPoint();
    void PlayCloneActivationAnimation();
    /// Its view cannot tilt after this.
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
    /// Does nothing if there is none.
    void buildAtClosestSpawnPoint();
    Routine trySpawningPlayerWhoCouldNotFindSpawnPoint();

    bool _isPlayingUpperEmoteAnimation = false, _isPlayingLegsEmoteAnimation = false;
    bool _shouldInterruptEmoteOnMove = false;
    double _lastEmoteTime = 0, _secondToLastEmoteTime = 0;
    bool _isPlayingVictoryAnimation = false;
    bool _isGrabbedForUpgrade = false;
};

} // namespace tarnwick
