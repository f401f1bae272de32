#include "ui/upgrades/UpgradeUITooltip.h"
#include "core/foundation/GameVersionManager.h"
#include "core/input/InputManager.h"
#include "core/input/navigation/ControllerActionGlyph.h"
#include "core/localization/LocalizationManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "ui/GameUIRoot.h"
#include "ui/online/ServerDisconnectedScreen.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void UpgradeUITooltip::Describe(TypeOf<UpgradeUITooltip>& type)
{
    type.Field("TitleLabel", &UpgradeUITooltip::TitleLabel);
    type.Field("DescriptionLabel", &UpgradeUITooltip::DescriptionLabel);
    type.Field("KeyGlyph", &UpgradeUITooltip::KeyGlyph);
    type.Field("AnchoredOffset", &UpgradeUITooltip::AnchoredOffset);
    type.Field("DelayBeforeHide", &UpgradeUITooltip::DelayBeforeHide);
    type.Field("UpgradeInstruction", &UpgradeUITooltip::UpgradeInstruction);
    type.Field("ControllerUpgradeInstruction", &UpgradeUITooltip::ControllerUpgradeInstruction);
    type.Field("LockedByChallengePanel", &UpgradeUITooltip::LockedByChallengePanel);
    type.Field("LockedByChallengeLabel", &UpgradeUITooltip::LockedByChallengeLabel);
}

void UpgradeUITooltip::Show(UpgradeUIIcon& upgradeUIIcon)
{
    if (!GameUIRoot::Instance()->ServerDisconnectedScreen->IsOpen())
        Show(*upgradeUIIcon.Find<Rectangle>(), upgradeUIIcon.GetDescription());
}

void UpgradeUITooltip::Show(const Rectangle& iconTransform, const UpgradeDescription& upgradeDescription)
{
    const UpgradeDescription& upgrade = upgradeDescription;
    const UpgradeManager& shop = *UpgradeManager::Instance();
    const LocalizationManager& texts = *LocalizationManager::Instance();
    Self().SetActive(true);
    _shown = upgrade;
    _timeToHide = -1;
    TitleLabel->Text = texts.GetTranslatedString(upgrade.UpgradeName);
    DescriptionLabel->Text = texts.GetTranslatedString(upgrade.Description);

    KeyGlyph->ActionName = upgrade.ActionName;
    KeyGlyph->Self().SetActive(!upgrade.ActionName.empty());
    refreshInstruction();
    const bool canBeLocked = !GameModeManager::IsInLevelEditor() && !shop.IsOwnedForGood(upgrade);
    const bool needsChallenge = canBeLocked && shop.IsUpgradeLockedByChallengeCompletion(upgrade);
    const bool needsStory = canBeLocked && shop.IsUpgradeLockedByLifetimeMetagameProgress(upgrade);
    LockedByChallengePanel->SetActive(needsChallenge || needsStory);
    if (needsChallenge)
        LockedByChallengeLabel->Text = texts.GetTranslatedString("Unlocked by:") + " " +
                                       ChallengeManager::Instance()->GetChallengeName(upgrade.RequiredChallengeID);
    else if (needsStory)
        LockedByChallengeLabel->Text = texts.GetTranslatedString(upgrade.ProgressLockedMessage);
    placeBeside(iconTransform);
}

void UpgradeUITooltip::refreshInstruction()
{
    const bool canBuy =
        _shown && !GameModeManager::IsInLevelEditor() && UpgradeManager::Instance()->CanUpgrade(*_shown);
    const bool byController = GameVersionManager::IsConsoleBuild() || InputManager::Instance()->IsControllerActive();
    UpgradeInstruction->SetActive(canBuy && !byController);
    ControllerUpgradeInstruction->SetActive(canBuy && byController);
}

void UpgradeUITooltip::placeBeside(const Rectangle& icon)
{
    constexpr float margin = 8;
    Rectangle& frame = *Find<Rectangle>();
    const Vector2 screen = frame.OnCanvas()->Size(), half = frame.Size() / 2;
    const Vector3 at = icon.Position();
    Vector2 offset = AnchoredOffset;
    if (at.Y + offset.Y + half.Y > screen.Y - margin || at.Y + offset.Y - half.Y < margin)
        offset.Y = -offset.Y;
    offset.X = std::min(std::max(at.X + offset.X, half.X + margin), screen.X - half.X - margin) - at.X;
    frame.SetAnchoredPosition(icon.AnchoredPosition() + offset);
}

void UpgradeUITooltip::HideWithDelay() { _timeToHide = Time().Now + DelayBeforeHide; }

bool UpgradeUITooltip::IsShowing(const UpgradeDescription& upgradeDescription) const
{
    return Self().IsActiveSelf() && _shown.Get() == &upgradeDescription;
}

void UpgradeUITooltip::OnFrame()
{
    if (_timeToHide > 0 && Time().Now > _timeToHide)
        Hide();
    refreshInstruction(); // the player may have just bought it
}

} // namespace tarnwick
