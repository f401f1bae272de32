#include "robot/model/CharacterAnimationManager.h"
#include "combat/effects/AttackManager.h"
#include "combat/weapons/WeaponManager.h"
#include "flow/GameModeManager.h"
#include <algorithm>

namespace tarnwick
{

void CharacterAnimationManager::Describe(TypeOf<CharacterAnimationManager>& type)
{
    type.Field("BowDrawHorizontalOffset", &CharacterAnimationManager::BowDrawHorizontalOffset);
    type.Field("CrossfadeDurationFromAnimation", &CharacterAnimationManager::CrossfadeDurationFromAnimation).AtLeast(0);
    type.Field("UpperBodyPartNames", &CharacterAnimationManager::UpperBodyPartNames);
    type.Field("LegsBodyPartNames", &CharacterAnimationManager::LegsBodyPartNames);
    type.Field("UpperAnimationNames", &CharacterAnimationManager::UpperAnimationNames);
    type.Field("LegsAnimationNames", &CharacterAnimationManager::LegsAnimationNames);
}

void CharacterAnimationManager::Initialize()
{
    if (const WeaponManager* weapons = WeaponManager::Instance())
        CacheAnimationDurations(weapons->DefaultLegsAnimator);
}

namespace
{
void replaceAll(std::string& text, std::string_view what, std::string_view by)
{
    for (size_t at = 0; (at = text.find(what, at)) != std::string::npos; at += by.size())
        text.replace(at, what.size(), by);
}

/// Returns the name of the state that plays a clip. A state has different clips for different robots, weapons and
/// modes: for example, "Idle_Sword" plays "MechUpper_Idle_Sword_Multiplayer".
std::string stateOf(std::string clip)
{
    for (const char* prefix : {"MechUpper_", "MechLegs_", "AnalysisBot_"})
        replaceAll(clip, prefix, "");
    replaceAll(clip, "FleetOverseerUpper_", "FO_");
    for (const char* variant : {"_Multiplayer", "_Hammer", "_Spear"})
        if (clip.ends_with(variant))
            replaceAll(clip, variant, "");
    return clip;
}
} // namespace

void CharacterAnimationManager::CacheAnimationDurations(const std::shared_ptr<AnimatorController>& animationController)
{
    if (!animationController || _animationClipDurations.contains(animationController))
        return;
    Durations& durations = _animationClipDurations[animationController];
    for (const AnimatorController::Clip& clip : animationController->Clips)
        durations[stateOf(clip.Played->Name)] = clip.Played->Length;
}

float CharacterAnimationManager::GetAnimationDuration(const std::shared_ptr<AnimatorController>& animationController,
                                                      std::string_view animationName) const
{
    const auto durations = _animationClipDurations.find(animationController);
    if (durations == _animationClipDurations.end())
        return -1;
    const auto duration = durations->second.find(std::string(animationName));
    if (duration == durations->second.end())
        return -1;
    const AttackManager* attacks = AttackManager::Instance();
    const bool isFaster = attacks && GameModeManager::UsesMultiplayerSpeedMultiplier();
    return duration->second / (isFaster ? attacks->MultiplayerAttackSpeedMultiplier : 1);
}

bool CharacterAnimationManager::IsUpperBodyTransform(const std::string& childName) const
{
    return std::ranges::count(UpperBodyPartNames, childName) > 0;
}

} // namespace tarnwick
