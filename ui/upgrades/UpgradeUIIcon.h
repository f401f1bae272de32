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

/// One upgrade in the tree. It and the lines that lead to it show whether it is owned, can be bought, or neither. A
/// click buys it; a finger, which cannot hover, reads about it with one tap and buys with the next.
class UpgradeUIIcon : public Component, public PointerReceiver, public FocusReceiver
{
public:
    Ref<Image> IconImage;
    /// While it can be bought.
    Ref<Image> SelectableFrame;
    /// When it does not cost 1.
    Ref<Image> AdditionalCostBGImage;
    Ref<Label> AdditionalCostLabel;
    std::shared_ptr<Sprite> BGUnlockedSprite, BGLockedSprite;
    /// "2/3", of what can be bought so often; and the level, from the second on.
    Ref<Label> LimitedAmountText, LevelText;
    Ref<Object> DisabledOverlay, DisabledForChallengeOverlay, LockedOverlay, RandomSelectionOverlay;
    Colour LineUnlockedColor, LineDisabledColor, LineUnlockableColor;
    /// Their colours are for: can be bought, owned, neither.
    std::vector<Ref<UIColorSwapper>> UiColorSwappers;

    static void Describe(TypeOf<UpgradeUIIcon>& type);

    void Populate(UpgradeDescription& upgradeDescription, Image& line);
    void AddLine(Image& line);
    UpgradeDescription& GetDescription() const;

    void OnButtonClicked(bool isRandomSelectionInput = false);
    void SetScaleToMouseOver() { Self().SetLocalScale(Vector3::One() * 1.1f); }
    void SetRandomSelectionActive(float timeToStayVisible);

    // Authors of challenges have icons that answer these in their own way.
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
    /// The numbers of their colours.
    enum class Status
    {
        Upgradable,
        AlreadyUpgraded,
        NotUpgradable
    };

    void setVisuals(Status status);
    void setHovered(bool isHovered);

    Ref<UpgradeDescription> _upgradeDescription;
    std::vector<Ref<Image>> _lines;
    double _timeToHideRandomSelectionOverlay = -1;
    bool _isTemporarilyLockedToCompleted = false;
};

} // namespace tarnwick
