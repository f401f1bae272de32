#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/ui/FocusReceiver.h"
#include "engine/world/RefValue.h"
#include "ui/menus/InteractableBehaviour.h"

namespace tarnwick
{

class Animator;
class Image;
class Label;
class Rectangle;
class UpgradeDescription;
class UpgradeUIIcon;
class UpgradeUITooltip;

/// What the tree of upgrades is opened for, other than the upgrade room.
struct UpgradeUIMode
{
    bool ChallengeUpgradeConfigMode = false, IsStoryCutsceneMode = false, IsMultiplayerSelection = false;
};

/// The tree of upgrades: a ring round the middle of the screen, and each further one on a spoke that leads outwards
/// from the one it needs. It serves the upgrade room, the story's outfitting of two humans, and authors of challenges.
class UpgradeUI : public InteractableBehaviour, public FocusReceiver
{
public:
    // The tree. Angles are degrees, anticlockwise from the right.
    Ref<UpgradeUIIcon> IconTemplate, UpgradeConfigIconTemplate;
    /// An image whose width is its length.
    Ref<Rectangle> IconLineTemplate;
    Ref<Rectangle> CenterContainer, IconContainer;
    Vector2 NormalOffset;
    /// Of spokes: from the middle, from one upgrade to the next, from the middle to where the consumables branch.
    float FirstCircleRadius = 0, UpgradeLevelRadius = 0, ConsumablesBranchRadius = 0;
    /// Between the spokes of one upgrade, and between those of the consumables.
    float ChildAngle = 0, ConsumablesChildAngle = 0;
    float Consumables3PlusChildAngle = 0, Consumables3PlusChildRadius = 0;
    /// Of the whole tree, and how much more while a weapon's branch is not shown.
    float RotationOffset = 0, HackyHammerHiddenCompensationAngle = 0, HackySpearHiddenCompensationAngle = 0;

    // What is around it.
    Ref<UpgradeUITooltip> UpgradeTooltip;
    Ref<Rectangle> UpgradeVFX;
    Ref<Label> AvailableUpgradesLabel;
    /// States "Positive", "Zero" and "Change".
    Ref<Animator> AvailableBoxAnimator;
    Ref<Object> ExitButton;
    /// For authors alone.
    Ref<Image> UpgradeUIBackground;
    Ref<Label> ExitText, TitleText;

    // In the story's cutscene.
    float Chapter3RadiusDelta = 0, StoryTreeAngleOffset = 0;
    Vector2 StoryCutsceneOffset;
    Ref<Object> StoryCutsceneBG, StoryBackButton;
    Ref<Rectangle> StoryCutsceneAvailableBoxLocation;
    Ref<Label> StoryModeHumanLabel, StoryConfirmButtonLabel;

    // When chance chooses.
    float WaitBeforeRandomSelection = 0, WaitBetweenRandomDisplays = 0, WaitAfterRandomDisplays = 0;
    int NumRandomUpgradesToConsider = 0;
    /// For a player who has none.
    float ChanceToRandomlySelectClone = 0, ChanceToRandomlySelectTeamRevive = 0;

    static void Describe(TypeOf<UpgradeUI>& type);
    /// None in a scene without panels.
    static UpgradeUI* OfScene();

    /// "UpgradeUIOpened" and "UpgradeUIClosed" follow.
    void Show(const UpgradeUIMode& mode = {});
    void Hide() override;
    void HideIfExitButtonActive();
    bool StepBack(const BackPress& press) override;
    bool IsVisible() const { return Self().IsActiveSelf(); }
    bool IsInRandomSelectionMode() const { return _isInRandomSelectionMode; }
    bool IsInCutSceneMode() const { return _isInStoryCutsceneMode; }
    float GetScreenFractionVisible() const;
    /// Made anew at each showing.
    const std::vector<Ref<UpgradeUIIcon>>& GetIcons() const { return _icons; }

    void OnExitButtonClicked();
    void OnCancelButtonClicked() { Hide(); }
    void OnResetButtonClicked();
    void OnConfirmButtonClicked();
    void OnStoryBackButtonClicked();

    // For its icons.
    void OnMouseOverIcon(UpgradeUIIcon& upgradeUIIcon);
    void OnMouseOutIcon();
    void CreateUpgradedVFX(Vector2 anchoredPosition);

    void OnCreated() override;
    bool OnCancel() override;

private:
    void showStoryCutscene();
    void refreshSkillPoints();
    void onSkillPointsChanged();
    void onAwaitingConfirmationChanged();
    void onConfirmationChanged();

    void populateIcons();
    /// Null among the entries stands for the point where the consumables branch.
    void createChildIcons(const std::vector<UpgradeDescription*>& entries, Vector2 from, float parentAngle, float step,
                          float length);
    void createConsumables(Vector2 from, float parentAngle);
    Image& createLine(Vector2 from, Vector2 to);

    std::vector<Ref<UpgradeUIIcon>> buyableIcons() const;
    bool isRandomSelectionOwed() const;
    Routine selectAtRandom();

    std::vector<Ref<UpgradeUIIcon>> _icons;
    bool _isInRandomSelectionMode = false;
    bool _authoringChallengeUpgrades = false;
    bool _isInStoryCutsceneMode = false;
    Vector2 _availableBoxOriginalPosition;
};

} // namespace tarnwick
