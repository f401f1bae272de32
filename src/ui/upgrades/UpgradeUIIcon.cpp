#include "ui/upgrades/UpgradeUIIcon.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/input/Input.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selectable.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "online/MultiplayerLoginManager.h"
#include "ui/upgrades/UpgradeUI.h"
#include "ui/upgrades/UpgradeUITooltip.h"
#include "ui/widgets/UIColorSwapper.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

void UpgradeUIIcon::Describe(TypeOf<UpgradeUIIcon>& type)
{
    type.Field("IconImage", &UpgradeUIIcon::IconImage);
    type.Field("SelectableFrame", &UpgradeUIIcon::SelectableFrame);
    type.Field("AdditionalCostBGImage", &UpgradeUIIcon::AdditionalCostBGImage);
    type.Field("AdditionalCostLabel", &UpgradeUIIcon::AdditionalCostLabel);
    type.Field("BGUnlockedSprite", &UpgradeUIIcon::BGUnlockedSprite);
    type.Field("BGLockedSprite", &UpgradeUIIcon::BGLockedSprite);
    type.Field("LimitedAmountText", &UpgradeUIIcon::LimitedAmountText);
    type.Field("LevelText", &UpgradeUIIcon::LevelText);
    type.Field("DisabledOverlay", &UpgradeUIIcon::DisabledOverlay);
    type.Field("DisabledForChallengeOverlay", &UpgradeUIIcon::DisabledForChallengeOverlay);
    type.Field("LockedOverlay", &UpgradeUIIcon::LockedOverlay);
    type.Field("RandomSelectionOverlay", &UpgradeUIIcon::RandomSelectionOverlay);
    type.Field("LineUnlockedColor", &UpgradeUIIcon::LineUnlockedColor);
    type.Field("LineDisabledColor", &UpgradeUIIcon::LineDisabledColor);
    type.Field("LineUnlockableColor", &UpgradeUIIcon::LineUnlockableColor);
    type.Field("UiColorSwappers", &UpgradeUIIcon::UiColorSwappers);
}

void UpgradeUIIcon::OnCreated()
{
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::UpgradeCompleted,
                            Callback<UpgradeDescription*>(*this, [this](UpgradeDescription*) { refreshDisplay(); }));
    events.AddEventListener(GlobalEvents::UpgradesReset, this, &UpgradeUIIcon::onUpgradesReset);
    for (Event<> name :
         {GlobalEvents::MultiplayerUpgradesUpdated, GlobalEvents::MultiplayerUpgradesAwaitingServerConfirmationChanged,
          GlobalEvents::MultiplayerArmorApplied,
          GlobalEvents::NumMultiplayerPlayersChanged}) // a weapon may be free again
        events.AddEventListener(name, this, &UpgradeUIIcon::refreshDisplay);
}

void UpgradeUIIcon::Populate(UpgradeDescription& upgradeDescription, Image& line)
{
    _upgradeDescription = upgradeDescription;
    _lines.clear();
    AddLine(line);
}

void UpgradeUIIcon::AddLine(Image& line)
{
    _lines.emplace_back(line);
    refreshDisplay();
}

UpgradeDescription& UpgradeUIIcon::GetDescription() const { return *_upgradeDescription; }

// --- Its state ---

bool UpgradeUIIcon::GetAlreadyUnlocked(const std::string& playFabID) const
{
    // A clone that has been used up still counts as bought, although the player no longer has it.
    if (GetDescription().UpgradeType == UpgradeType::Clone && GameDataManager::Instance()->GetNumClones() == 0)
        return false;
    return GetIsUnlocked(playFabID) && !GetCanUpgradeRightNow(playFabID);
}

bool UpgradeUIIcon::GetCanUpgradeRightNow(const std::string& playFabID) const
{
    return UpgradeManager::Instance()->CanUpgrade(GetDescription(), playFabID);
}

bool UpgradeUIIcon::GetIsUnlocked(const std::string& playFabID) const
{
    const UpgradeManager& shop = *UpgradeManager::Instance();
    return shop.IsUnlocked(GetDescription(), playFabID) || shop.IsWaitingForServerToConfirmUnlock(GetDescription());
}

bool UpgradeUIIcon::GetIsDisabledForChallenge() const { return UpgradeManager::IsUpgradeDisabled(GetDescription()); }

std::string UpgradeUIIcon::GetUpgradeMaxRepetitions(const std::string& playFabID) const
{
    const int level = UpgradeManager::Instance()->GetPlayerUpgradeLevel(GetDescription().UpgradeType, playFabID);
    return std::to_string(level) + "/" + std::to_string(GetDescription().GetMaxRepetitions());
}

bool UpgradeUIIcon::GetIsUpgradeLocked() const
{
    const UpgradeManager& shop = *UpgradeManager::Instance();
    return !shop.IsOwnedForGood(GetDescription()) && (shop.IsUpgradeLockedByChallengeCompletion(GetDescription()) ||
                                                      shop.IsUpgradeLockedByLifetimeMetagameProgress(GetDescription()));
}

// --- Its appearance ---

void UpgradeUIIcon::onUpgradesReset()
{
    _isTemporarilyLockedToCompleted = false;
    refreshDisplay();
}

void UpgradeUIIcon::refreshDisplay()
{
    if (!Self().IsActive() || !_upgradeDescription)
        return;
    const UpgradeDescription& upgrade = GetDescription();
    const std::string player = MultiplayerLoginManager::Instance()->GetLocalPlayFabIDForUpgrades();
    IconImage->Sprite = upgrade.Icon;
    LockedOverlay->SetActive(GetIsUpgradeLocked());
    LimitedAmountText->Self().SetActive(upgrade.GetMaxRepetitions() > 0);
    LimitedAmountText->Text = GetUpgradeMaxRepetitions(player);
    LevelText->Text = std::string(upgrade.Level > 1 ? static_cast<size_t>(upgrade.Level) : 0, 'I');
    AdditionalCostBGImage->Self().SetActive(upgrade.GetSkillPointCost() != 1);
    AdditionalCostLabel->Text = std::to_string(upgrade.GetSkillPointCost());
    setVisuals(_isTemporarilyLockedToCompleted || GetAlreadyUnlocked(player) ? Status::AlreadyUpgraded
               : GetCanUpgradeRightNow(player)                               ? Status::Upgradable
                                                                             : Status::NotUpgradable);
    DisabledForChallengeOverlay->SetActive(GetIsDisabledForChallenge());
    RandomSelectionOverlay->SetActive(false);
}

void UpgradeUIIcon::setVisuals(Status status)
{
    for (UIColorSwapper* swapper : UiColorSwappers)
        swapper->SetColorIndex(static_cast<int>(status));
    AdditionalCostBGImage->Sprite = status == Status::AlreadyUpgraded ? BGUnlockedSprite : BGLockedSprite;
    DisabledOverlay->SetActive(status == Status::NotUpgradable);
    SelectableFrame->Self().SetActive(status == Status::Upgradable);
    for (Image* line : _lines)
        line->Tint = status == Status::AlreadyUpgraded ? LineUnlockedColor
                     : status == Status::Upgradable    ? LineUnlockableColor
                                                       : LineDisabledColor;
}

void UpgradeUIIcon::SetRandomSelectionActive(float timeToStayVisible)
{
    RandomSelectionOverlay->SetActive(true);
    _timeToHideRandomSelectionOverlay = Time().Now + timeToStayVisible;
}

void UpgradeUIIcon::OnFrame()
{
    if (_timeToHideRandomSelectionOverlay > 0 && Time().Now > _timeToHideRandomSelectionOverlay)
    {
        RandomSelectionOverlay->SetActive(false);
        _timeToHideRandomSelectionOverlay = -1;
    }
    if (App::Current().Get<Input>().WentDown(Key::J))
        refreshDisplay();
}

// --- Choosing ---

bool UpgradeUIIcon::OnClickToUpgradeAbility(bool isRandomSelectionInput)
{
    UpgradeManager& shop = *UpgradeManager::Instance();
    return GameModeManager::UsesMultiplayerUpgrades()
               ? shop.TryRequestMultiplayerUpgradeFromServer(GetDescription(), isRandomSelectionInput)
               : shop.TryUpgradeAbility(GetDescription(), isRandomSelectionInput);
}

void UpgradeUIIcon::OnButtonClicked(bool isRandomSelectionInput)
{
    if (_isTemporarilyLockedToCompleted || !OnClickToUpgradeAbility(isRandomSelectionInput))
        return;
    AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->UpgradeButtonClicked);
    showClicked();
    if (!GetDescription().MarkIconCompletedUntilnextUIRefresh)
        return;
    _isTemporarilyLockedToCompleted = true;
    setVisuals(Status::AlreadyUpgraded);
}

void UpgradeUIIcon::showClicked()
{
    FindAbove<UpgradeUI>()->CreateUpgradedVFX(Find<Rectangle>()->AnchoredPosition());
    setHovered(true);
}

void UpgradeUIIcon::setHovered(bool isHovered)
{
    UpgradeUI* screen = FindAbove<UpgradeUI>();
    // While the game is ending, the description may already be gone.
    if (!screen || !_upgradeDescription || screen->IsInRandomSelectionMode())
        return;
    if (isHovered)
    {
        screen->OnMouseOverIcon(*this);
        return SetScaleToMouseOver();
    }
    if (screen->UpgradeTooltip->IsShowing(GetDescription()))
        screen->OnMouseOutIcon();
    Self().SetLocalScale(Vector3::One());
}

void UpgradeUIIcon::OnPointerEnter(const PointerEvent& event)
{
    if (event.IsMouse())
        setHovered(true);
}

void UpgradeUIIcon::OnPointerExit(const PointerEvent& event)
{
    if (event.IsMouse())
        setHovered(false);
}

void UpgradeUIIcon::OnSelected()
{
    // A press also selects the icon, and the pointer has already set the hover state.
    if (!Find<Selectable>()->IsPressed())
        setHovered(true);
}

void UpgradeUIIcon::OnPointerClick(const PointerEvent& event)
{
    if (!Find<Selectable>()->IsInteractable())
        return;
    if (event.Button == 1)
        OnButtonRightClicked();
    else if (!event.IsMouse() && !FindAbove<UpgradeUI>()->UpgradeTooltip->IsShowing(GetDescription()))
        setHovered(true);
    else if (event.Button == 0)
        OnButtonClicked();
}

} // namespace tarnwick
