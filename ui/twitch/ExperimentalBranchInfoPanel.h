#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class Animator;
class Toggle;

/// On the title screen of an experimental release: short cuts for those who test it.
class ExperimentalBranchInfoPanel : public Component
{
public:
    Ref<Animator> MascotAnimator;
    /// May be none.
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

/// Marks what no release shows: its object goes as soon as it is made.
class ExperimentalBranchVersionController : public Component
{
public:
    void OnCreated() override { Self().Destroy(); }
};

} // namespace tarnwick
