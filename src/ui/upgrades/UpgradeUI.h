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

/// What the upgrade tree is opened for, if not for the upgrade room.
struct UpgradeUIMode
{
    bool ChallengeUpgradeConfigMode = false, IsStoryCutsceneMode = false, IsMultiplayerSelection = false;
};

/// The upgrade tree: a ring around the centre of the screen. Further upgrades are on spokes that lead outwards from the
/// upgrade that they require. It is used in the upgrade room, for equipping two humans in the story, and by challenge
/// authors.
class UpgradeUI : public InteractableBehaviour, public FocusReceiver
{
public:
    // The tree. Angles are in degrees, anticlockwise from the right.
    Ref<UpgradeUIIcon> IconTemplate, UpgradeConfigIconTemplate;
    /// An image whose width is set to the length of the line.
    Ref<Rectangle> IconLineTemplate;
    Ref<Rectangle> CenterContainer, IconContainer;
    Vector2 NormalOffset;
    /// Lengths of the spokes: from the centre to the ring, from one upgrade to the next, and from the centre to the
    /// point where the consumables branch.
    float FirstCircleRadius = 0, UpgradeLevelRadius = 0, ConsumablesBranchRadius = 0;
    /// Angle between the spokes of one upgrade, and between those of the consumables.
    float ChildAngle = 0, ConsumablesChildAngle = 0;
    float Consumables3PlusChildAngle = 0, Consumables3PlusChildRadius = 0;
    /// Rotation of the whole tree, and what is added to it while a weapon's branch is hidden.
    float RotationOffset = 0, HackyHammerHiddenCompensationAngle = 0, HackySpearHiddenCompensationAngle = 0;

    // The elements around the tree.
    Ref<UpgradeUITooltip> UpgradeTooltip;
    Ref<Rectangle> UpgradeVFX;
    Ref<Label> AvailableUpgradesLabel;
    /// Needs the states "Positive", "Zero" and "Change".
    Ref<Animator> AvailableBoxAnimator;
    Ref<Object> ExitButton;
    /// For challenge authors only.
    Ref<Image> UpgradeUIBackground;
    Ref<Label> ExitText, TitleText;

    // For the story's cutscene.
    float Chapter3RadiusDelta = 0, StoryTreeAngleOffset = 0;
    Vector2 StoryCutsceneOffset;
    Ref<Object> StoryCutsceneBG, StoryBackButton;
    Ref<Rectangle> StoryCutsceneAvailableBoxLocation;
    Ref<Label> StoryModeHumanLabel, StoryConfirmButtonLabel;

    // For random selection.
    float WaitBeforeRandomSelection = 0, WaitBetweenRandomDisplays = 0, WaitAfterRandomDisplays = 0;
    int NumRandomUpgradesToConsider = 0;
    /// The chance that is used if the player has none of them.
    float ChanceToRandomlySelectClone = 0, ChanceToRandomlySelectTeamRevive = 0;

    static void Describe(TypeOf<UpgradeUI>& type);
    /// Null in a scene without panels.
    static UpgradeUI* OfScene();

    /// Sends "UpgradeUIOpened"; closing sends "UpgradeUIClosed".
    void Show(const UpgradeUIMode& mode = {});
    void Hide() override;
    void HideIfExitButtonActive();
    bool StepBack(const BackPress& press) override;
    bool IsVisible() const { return Self().IsActiveSelf(); }
    bool IsInRandomSelectionMode() const { return _isInRandomSelectionMode; }
    bool IsInCutSceneMode() const { return _isInStoryCutsceneMode; }
    float GetScreenFractionVisible() const;
    /// Recreated each time the tree is shown.
    const std::vector<Ref<UpgradeUIIcon>>& GetIcons() const { return _icons; }

    void OnExitButtonClicked();
    void OnCancelButtonClicked() { Hide(); }
    void OnResetButtonClicked();
    void OnConfirmButtonClicked();
    void OnStoryBackButtonClicked();

    // Called by the icons.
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
    /// A null entry is the point where the consumables branch.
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
