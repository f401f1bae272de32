#pragma once
#include "core/foundation/Singleton.h"
#include "engine/animation/AnimatorController.h"
#include "engine/describe/TypeOf.h"
#include <unordered_map>

namespace tarnwick
{

/// Knows the durations of all robot animations, and what levels can animate on robots.
class CharacterAnimationManager : public Singleton<CharacterAnimationManager>
{
public:
    /// How far a robot moves sideways while it draws its bow.
    float BowDrawHorizontalOffset = 0;
    /// Used when a level plays an animation. In seconds.
    float CrossfadeDurationFromAnimation = 0;
    std::vector<std::string> UpperBodyPartNames, LegsBodyPartNames;
    std::vector<std::string> UpperAnimationNames, LegsAnimationNames;

    static void Describe(TypeOf<CharacterAnimationManager>& type);

    void Initialize();
    void CacheAnimationDurations(const std::shared_ptr<AnimatorController>& animationController);
    /// Returns the duration in seconds, at the speed of the current game mode. Returns -1 if the controller has not
    /// been cached or has no such animation.
    float GetAnimationDuration(const std::shared_ptr<AnimatorController>& animationController,
                               std::string_view animationName) const;
    const std::vector<std::string>& GetUpperAnimationNames() const { return UpperAnimationNames; }
    const std::vector<std::string>& GetLegsAnimationNames() const { return LegsAnimationNames; }
    bool IsUpperBodyTransform(const std::string& childName) const;

private:
    /// The key is the name of the state that plays the clip.
    using Durations = std::unordered_map<std::string, float>;
    std::unordered_map<std::shared_ptr<AnimatorController>, Durations> _animationClipDurations;
};

} // namespace tarnwick
