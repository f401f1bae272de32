#pragma once
#include "core/foundation/Unfinished.h"
#include "robot/character/humanoid/Faculty.h"
#include <string>

namespace tarnwick
{

/// What it does only to be seen: emotes, a victory, being built and being held.
class Emotes : public Faculty
{
public:
    using Faculty::Faculty;

    void TryShowMenu(const CommandStep&) { NotYet(); }
    void InterruptOnMove() { NotYet(); }
    /// In each frame.
    void EndUpperBodyEmoteAtRest() { NotYet(); }
    // Another animation ends an emote on that half of the body.
    void OnPlayUpperAnimationCalled(const std::string& /*animationName*/) { NotYet(); }
    void OnPlayLegsAnimationCalled(const std::string& /*animationName*/) { NotYet(); }

    /// It is to be built, and the level has no place for that so far.
    void WaitForSpawnPoint() { NotYet(); }
    void PlayCloneActivationAnimation();
    bool IsPlayingVictoryAnimation() const
    {
        NotYet();
        return false;
    }
    void SetGrabbedForUpgrade(bool isGrabbed);
    bool IsGrabbedForUpgrade() const { return _isGrabbedForUpgrade; }

    void Listen() override
    {
        listen("ActiveEmoteIndex", &Emotes::onActiveEmoteIndexChanged);
        listen("IsWaitingForConstruction", &Emotes::onWaitingForConstructionChanged);
    }

private:
    void onActiveEmoteIndexChanged() { NotYet(); }
    void onWaitingForConstructionChanged() { NotYet(); }

    bool _isGrabbedForUpgrade = false;
};

} // namespace tarnwick
