#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Animator;
class Toggle;

/// Shown on the title screen of experimental releases. It has shortcuts for testers.
class ExperimentalBranchInfoPanel : public Component
{
public:
    Ref<Animator> MascotAnimator;
    /// Optional.
    Ref<Toggle> ForceRelayToggle;

    static void Describe(TypeOf<ExperimentalBranchInfoPanel>& type);

    void OnRelayToggleValueChanged(bool isOn);
    void OnResetDataClicked();
    void OnCompleteAllAchievementsClicked();
    void OnCompleteNextAchievementClicked();
    void OnCompleteStoryModeClicked();
    void OnCompleteAllChallengesClicked();
    void OnTrySpaceCombatClicked();

    void OnStarted() override;

private:
    void greet() const;

    bool _hasPopulatedRelaySettingOnce = false;
};

/// Marks an object that no release shows. The object is removed as soon as it is created.
class ExperimentalBranchVersionController : public Component
{
public:
    void OnCreated() override { Self().Destroy(); }
};

} // namespace tarnwick
