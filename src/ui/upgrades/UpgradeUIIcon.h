#pragma once
#include "engine/base/Colour.h"
#include "engine/describe/TypeOf.h"
#include "engine/ui/FocusReceiver.h"
#include "engine/ui/PointerReceiver.h"
#include "engine/world/RefValue.h"

namespace tarnwick
{

class Image;
class Label;
class Sprite;
class UIColorSwapper;
class UpgradeDescription;

/// An upgrade in the tree. The icon and the lines that lead to it show whether the upgrade is owned, available, or
/// neither. A click buys it. Touch has no hovering, so the first tap shows the description and the second one buys.
class UpgradeUIIcon : public Component, public PointerReceiver, public FocusReceiver
{
public:
    Ref<Image> IconImage;
    /// Shown while the upgrade can be bought.
    Ref<Image> SelectableFrame;
    /// Shown if the cost is not 1.
    Ref<Image> AdditionalCostBGImage;
    Ref<Label> AdditionalCostLabel;
    std::shared_ptr<Sprite> BGUnlockedSprite, BGLockedSprite;
    /// The first says "2/3" for an upgrade that can be bought several times; the second shows the level if it is
    /// above 1.
    Ref<Label> LimitedAmountText, LevelText;
    Ref<Object> DisabledOverlay, DisabledForChallengeOverlay, LockedOverlay, RandomSelectionOverlay;
    Colour LineUnlockedColor, LineDisabledColor, LineUnlockableColor;
    /// Colours 0, 1 and 2 are for available, owned, and neither.
    std::vector<Ref<UIColorSwapper>> UiColorSwappers;

    static void Describe(TypeOf<UpgradeUIIcon>& type);

    void Populate(UpgradeDescription& upgradeDescription, Image& line);
    void AddLine(Image& line);
    UpgradeDescription& GetDescription() const;

    void OnButtonClicked(bool isRandomSelectionInput = false);
    void SetScaleToMouseOver() { Self().SetLocalScale(Vector3::One() * 1.1f); }
    void SetRandomSelectionActive(float timeToStayVisible);

    // The icons for challenge authors override these.
    virtual void OnButtonRightClicked() {}
    virtual bool GetAlreadyUnlocked(const std::string& playFabID) const;
    virtual bool GetCanUpgradeRightNow(const std::string& playFabID) const;
    virtual bool GetIsUnlocked(const std::string& playFabID) const;
    virtual bool GetIsDisabledForChallenge() const;
    virtual std::string GetUpgradeMaxRepetitions(const std::string& playFabID) const;
    virtual bool GetIsUpgradeLocked() const;
    virtual bool OnClickToUpgradeAbility(bool isRandomSelectionInput);

    void OnCreated() override;
    void OnFrame() override;
    void OnPointerEnter(const PointerEvent& event) override;
    void OnPointerExit(const PointerEvent& event) override;
    void OnPointerClick(const PointerEvent& event) override;
    void OnSelected() override;
    void OnDeselected() override { setHovered(false); }
    void OnSubmit() override { OnButtonClicked(); }

protected:
    void refreshDisplay();
    void showClicked();

private:
    /// The values are the colour numbers.
    enum class Status
    {
        Upgradable,
        AlreadyUpgraded,
        NotUpgradable
    };

    void onUpgradesReset();
    void setVisuals(Status status);
    void setHovered(bool isHovered);

    Ref<UpgradeDescription> _upgradeDescription;
    std::vector<Ref<Image>> _lines;
    double _timeToHideRandomSelectionOverlay = -1;
    bool _isTemporarilyLockedToCompleted = false;
};

} // namespace tarnwick
