#pragma once
#include "core/foundation/Singleton.h"
#include "engine/animation/AnimatorController.h"
#include "engine/describe/TypeOf.h"
#include <unordered_map>

namespace tarnwick
{

/// Knows how long every robot animation lasts, and what levels may animate on robots.
class CharacterAnimationManager : public Singleton<CharacterAnimationManager>
{
public:
    /// So far a robot steps aside while it draws its bow.
    float BowDrawHorizontalOffset = 0;
    /// In seconds, when a level plays an animation.
    float CrossfadeDurationFromAnimation = 0;
    std::vector<std::string> UpperBodyPartNames, LegsBodyPartNames;
    std::vector<std::string> UpperAnimationNames, LegsAnimationNames;

    static void Describe(TypeOf<CharacterAnimationManager>& type);

    void Initialize();
    void CacheAnimationDurations(const std::shared_ptr<AnimatorController>& animationController);
    /// In seconds, as fast as the game mode plays it. -1 when the controller was never cached or has no such animation.
    float GetAnimationDuration(const std::shared_ptr<AnimatorController>& animationController,
                               std::string_view animationName) const;
    const std::vector<std::string>& GetUpperAnimationNames() const { return UpperAnimationNames; }
    const std::vector<std::string>& GetLegsAnimationNames() const { return LegsAnimationNames; }
    bool IsUpperBodyTransform(const std::string& childName) const;

private:
    /// By the name of the state that plays the clip.
    using Durations = std::unordered_map<std::string, float>;
    std::unordered_map<std::shared_ptr<AnimatorController>, Durations> _animationClipDurations;
};

} // namespace tarnwick
