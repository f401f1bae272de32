#include "ui/upgrades/UpgradeUI.h"
#include "ai/HumanFactsManager.h"
#include "core/audio/AudioLibrary.h"
#include "core/audio/AudioManager.h"
#include "core/foundation/DelegateScheduler.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "core/localization/LocalizedTextField.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Cover.h"
#include "engine/ui/Image.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "flow/GameModeManager.h"
#include "flow/records/GameDataManager.h"
#include "flow/records/MetagameProgressManager.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "modes/ArenaCoopManager.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerLoginManager.h"
#include "presentation/effects/DestroyAfterWait.h"
#include "story/Story3_IntroCutScene.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/mobile/MobileCtrLib.h"
#include "ui/upgrades/UpgradeUIIcon.h"
#include "ui/upgrades/UpgradeUITooltip.h"
#include "upgrades/UpgradeManager.h"

namespace tarnwick
{

namespace
{
bool areUpgradesRandom()
{
    return ChallengeManager::Instance()->HasGameplayModifier(GameplayModifierType::UpgradesAreRandom);
}

void showTranslated(Label& label, const std::string& id)
{
    label.Find<LocalizedTextField>()->ChangeIDAndTryLocalize(id);
}

/// The last icon whose upgrade definition is a T, or null.
template <class T>
UpgradeUIIcon* lastIconFor(const std::vector<Ref<UpgradeUIIcon>>& icons)
{
    UpgradeUIIcon* found = nullptr;
    for (UpgradeUIIcon* icon : icons)
        if (dynamic_cast<const T*>(&icon->GetDescription()))
            found = icon;
    return found;
}
} // namespace

void UpgradeUI::Describe(TypeOf<UpgradeUI>& type)
{
    type.Base<GamePanel>();
    type.Field("IconTemplate", &UpgradeUI::IconTemplate);
    type.Field("UpgradeConfigIconTemplate", &UpgradeUI::UpgradeConfigIconTemplate);
    type.Field("IconLineTemplate", &UpgradeUI::IconLineTemplate);
    type.Field("CenterContainer", &UpgradeUI::CenterContainer);
    type.Field("IconContainer", &UpgradeUI::IconContainer);
    type.Field("NormalOffset", &UpgradeUI::NormalOffset);
    type.Field("FirstCircleRadius", &UpgradeUI::FirstCircleRadius);
    type.Field("UpgradeLevelRadius", &UpgradeUI::UpgradeLevelRadius);
    type.Field("ConsumablesBranchRadius", &UpgradeUI::ConsumablesBranchRadius);
    type.Field("ChildAngle", &UpgradeUI::ChildAngle);
    type.Field("ConsumablesChildAngle", &UpgradeUI::ConsumablesChildAngle);
    type.Field("Consumables3PlusChildAngle", &UpgradeUI::Consumables3PlusChildAngle);
    type.Field("Consumables3PlusChildRadius", &UpgradeUI::Consumables3PlusChildRadius);
    type.Field("RotationOffset", &UpgradeUI::RotationOffset);
    type.Field("HackyHammerHiddenCompensationAngle", &UpgradeUI::HackyHammerHiddenCompensationAngle);
    type.Field("HackySpearHiddenCompensationAngle", &UpgradeUI::HackySpearHiddenCompensationAngle);
    type.Field("UpgradeTooltip", &UpgradeUI::UpgradeTooltip);
    type.Field("UpgradeVFX", &UpgradeUI::UpgradeVFX);
    type.Field("AvailableUpgradesLabel", &UpgradeUI::AvailableUpgradesLabel);
    type.Field("AvailableBoxAnimator", &UpgradeUI::AvailableBoxAnimator);
    type.Field("ExitButton", &UpgradeUI::ExitButton);
    type.Field("UpgradeUIBackground", &UpgradeUI::UpgradeUIBackground);
    type.Field("ExitText", &UpgradeUI::ExitText);
    type.Field("TitleText", &UpgradeUI::TitleText);
    type.Field("Chapter3RadiusDelta", &UpgradeUI::Chapter3RadiusDelta);
    type.Field("StoryTreeAngleOffset", &UpgradeUI::StoryTreeAngleOffset);
    type.Field("StoryCutsceneOffset", &UpgradeUI::StoryCutsceneOffset);
    type.Field("StoryCutsceneBG", &UpgradeUI::StoryCutsceneBG);
    type.Field("StoryBackButton", &UpgradeUI::StoryBackButton);
    type.Field("StoryCutsceneAvailableBoxLocation", &UpgradeUI::StoryCutsceneAvailableBoxLocation);
    type.Field("StoryModeHumanLabel", &UpgradeUI::StoryModeHumanLabel);
    type.Field("StoryConfirmButtonLabel", &UpgradeUI::StoryConfirmButtonLabel);
    type.Field("WaitBeforeRandomSelection", &UpgradeUI::WaitBeforeRandomSelection);
    type.Field("WaitBetweenRandomDisplays", &UpgradeUI::WaitBetweenRandomDisplays).AtLeast(0.01);
    type.Field("WaitAfterRandomDisplays", &UpgradeUI::WaitAfterRandomDisplays);
    type.Field("NumRandomUpgradesToConsider", &UpgradeUI::NumRandomUpgradesToConsider).AtLeast(0);
    type.Field("ChanceToRandomlySelectClone", &UpgradeUI::ChanceToRandomlySelectClone);
    type.Field("ChanceToRandomlySelectTeamRevive", &UpgradeUI::ChanceToRandomlySelectTeamRevive);
    type.Method("OnExitButtonClicked", &UpgradeUI::OnExitButtonClicked);
    type.Method("OnCancelButtonClicked", &UpgradeUI::OnCancelButtonClicked);
    type.Method("OnResetButtonClicked", &UpgradeUI::OnResetButtonClicked);
    type.Method("OnConfirmButtonClicked", &UpgradeUI::OnConfirmButtonClicked);
    type.Method("OnStoryBackButtonClicked", &UpgradeUI::OnStoryBackButtonClicked);
}

UpgradeUI* UpgradeUI::OfScene()
{
    const GameUIRoot* root = GameUIRoot::Instance();
    return root ? root->UpgradeUI.Get() : nullptr;
}

void UpgradeUI::OnCreated()
{
    InteractableBehaviour::OnCreated();
    _availableBoxOriginalPosition = AvailableBoxAnimator->Find<Rectangle>()->AnchoredPosition();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::AvailableSkillPointsChanged, this, &UpgradeUI::onSkillPointsChanged);
    events.AddEventListener(GlobalEvents::MultiplayerSkillPointsUpdated, this, &UpgradeUI::refreshSkillPoints);
    events.AddEventListener(GlobalEvents::MultiplayerUpgradesAwaitingServerConfirmationChanged, this,
                            &UpgradeUI::onAwaitingConfirmationChanged);
    events.AddEventListener(GlobalEvents::MultiplayerUpgradeConfirmationChanged, this,
                            &UpgradeUI::onConfirmationChanged);
}

float UpgradeUI::GetScreenFractionVisible() const { return 300 / FindAbove<Canvas>()->Width(); }

// --- Opening ---

void UpgradeUI::Show(const UpgradeUIMode& mode)
{
    const bool isAuthor = _authoringChallengeUpgrades = mode.ChallengeUpgradeConfigMode;
    const bool isStoryCutsceneMode = _isInStoryCutsceneMode = mode.IsStoryCutsceneMode;
    Self().SetActive(true);
    if (!mode.IsMultiplayerSelection && !isStoryCutsceneMode) // these two show it unasked
        App::Current().Get<Interface>().IgnorePresses(0);
    StopRoutines();
    Rectangle& box = *AvailableBoxAnimator->Find<Rectangle>();
    StoryCutsceneBG->SetActive(isStoryCutsceneMode);
    TitleText->Self().SetActive(!isStoryCutsceneMode);
    CenterContainer->SetAnchoredPosition(isStoryCutsceneMode ? StoryCutsceneOffset : NormalOffset);
    if (isStoryCutsceneMode)
    {
        box.SetPosition(StoryCutsceneAvailableBoxLocation->Position());
        showStoryCutscene();
    }
    else
        box.SetAnchoredPosition(_availableBoxOriginalPosition);
    UpgradeTooltip->Hide();
    populateIcons();
    refreshSkillPoints();

    UpgradeUIBackground->Self().SetActive(isAuthor);
    box.Self().SetActive(!isAuthor);
    if (!isAuthor)
        AvailableBoxAnimator->Play(UpgradeManager::Instance()->GetAvailableSkillPoints() > 0 ? "Positive" : "Zero");
    showTranslated(*TitleText, isAuthor ? "CONFIGURE UPGRADES" : "SELECT UPGRADE");
    showTranslated(*ExitText, isAuthor ? "DONE" : "EXIT");

    _isInRandomSelectionMode = !isStoryCutsceneMode && isRandomSelectionOwed();
    ExitButton->SetActive(!isStoryCutsceneMode && !_isInRandomSelectionMode &&
                          !GameModeManager::ShouldHideUpgradeExitButton());
    if (_isInRandomSelectionMode)
        Start(selectAtRandom());
    else if (!_icons.empty() && !Cover::Covers(Self())) // a menu in front keeps its selection
    {
        const std::vector<Ref<UpgradeUIIcon>> buyable = buyableIcons();
        InputManager::Instance()->SetControllerSelectTarget(
            &(isStoryCutsceneMode || buyable.empty() ? _icons : buyable).front()->Self());
    }
    DispatchEvent(GlobalEvents::UpgradeUIOpened);
}

void UpgradeUI::showStoryCutscene()
{
    const HumanFactSet& human = GameDataManager::Instance()->GetHumanFacts();
    StoryModeHumanLabel->Text = human.GetFullName();
    const HumanFactsManager& humans = *HumanFactsManager::Instance();
    StoryModeHumanLabel->Tint = humans.GetTextColorForColor(humans.GetFavColor(human.FavouriteColorIndex));
    const Story3_IntroCutScene* intro = Story3_IntroCutScene::Instance();
    const bool isSecond = intro && intro->IsSelectingUpgradesForHuman2();
    StoryBackButton->SetActive(isSecond);
    showTranslated(*StoryConfirmButtonLabel, isSecond ? "START MISSION" : "NEXT HUMAN");
}

void UpgradeUI::refreshSkillPoints()
{
    AvailableUpgradesLabel->Text =
        std::to_string(_authoringChallengeUpgrades ? 0 : UpgradeManager::Instance()->GetAvailableSkillPoints());
}

void UpgradeUI::onSkillPointsChanged()
{
    refreshSkillPoints();
    if (!AvailableBoxAnimator->IsActiveAndEnabled())
        return;
    AvailableBoxAnimator->SetBool("HasPoints", UpgradeManager::Instance()->GetAvailableSkillPoints() > 0);
    AvailableBoxAnimator->Play("Change");
}

// --- The tree ---

void UpgradeUI::populateIcons()
{
    _icons.clear();
    IconContainer->Self().DestroyChildren();

    auto isHiddenBefore = [](MetagameProgress progress)
    {
        return !GameModeManager::ShowsStoryBlockedUpgrades() &&
               !MetagameProgressManager::Instance()->CurrentProgressHasReached(progress);
    };
    float angle = RotationOffset + (_isInStoryCutsceneMode ? StoryTreeAngleOffset : 0);
    if (isHiddenBefore(MetagameProgress::P2_FirstHumanEscaped))
        angle += HackyHammerHiddenCompensationAngle;
    if (GameModeManager::IsMultiplayer() || isHiddenBefore(MetagameProgress::P5_DestroyedAlphaCentauri))
        angle += HackySpearHiddenCompensationAngle;

    std::vector<UpgradeDescription*> roots = UpgradeManager::Instance()->GetVisibleUpgradesWithRequirement(nullptr);
    const auto consumables = std::ranges::count_if(roots, &UpgradeDescription::IsConsumable);
    const float step = 360 / static_cast<float>(std::ssize(roots) - consumables + 1);
    if (consumables >= 2)
    {
        std::erase_if(roots, [](const UpgradeDescription* one) { return one->IsConsumable; });
        roots.push_back(nullptr);
    }
    createChildIcons(roots, {}, angle, step, FirstCircleRadius + (_isInStoryCutsceneMode ? Chapter3RadiusDelta : 0));

    for (UpgradeUIIcon* icon : _icons)
    {
        const UpgradeDescription* second = icon->GetDescription().Requirement2;
        const auto other =
            std::ranges::find_if(_icons, [&](const UpgradeUIIcon* one) { return &one->GetDescription() == second; });
        if (other != _icons.end())
            icon->AddLine(createLine(icon->Find<Rectangle>()->AnchoredPosition(),
                                     (*other)->Find<Rectangle>()->AnchoredPosition()));
    }
}

void UpgradeUI::createChildIcons(const std::vector<UpgradeDescription*>& entries, Vector2 from, float parentAngle,
                                 float step, float length)
{
    float evenAngle = parentAngle - step * static_cast<float>(std::ssize(entries) - 1) / 2;
    for (UpgradeDescription* entry : entries)
    {
        float reach = entry ? length : ConsumablesBranchRadius;
        if (entry &&
            (!entry->ApplyRadiusOffsetIfVisible || entry->ApplyRadiusOffsetIfVisible->IsUpgradeCurrentlyVisible()))
            reach += entry->RadiusOffset;
        const float angle = evenAngle + (entry ? entry->GetAngleOffset() : 0);
        evenAngle += step;
        const Vector2 at =
            from + Vector2(std::cos(angle * DegreesToRadians), std::sin(angle * DegreesToRadians)) * reach;
        Image& line = createLine(from, at);
        if (!entry)
        {
            createConsumables(at, angle);
            continue;
        }
        UpgradeUIIcon& icon = App::Current().World.Instantiate(
            _authoringChallengeUpgrades ? *UpgradeConfigIconTemplate : *IconTemplate, Placement(IconContainer->Self()));
        icon.Find<Rectangle>()->SetAnchoredPosition(at);
        icon.Populate(*entry, line);
        _icons.emplace_back(icon);
        createChildIcons(UpgradeManager::Instance()->GetVisibleUpgradesWithRequirement(entry), at, angle, ChildAngle,
                         UpgradeLevelRadius);
    }
}

void UpgradeUI::createConsumables(Vector2 from, float parentAngle)
{
    std::vector<UpgradeDescription*> consumables =
        UpgradeManager::Instance()->GetVisibleUpgradesWithRequirement(nullptr);
    std::erase_if(consumables, [](const UpgradeDescription* one) { return !one->IsConsumable; });
    const bool areFew = consumables.size() < 3;
    createChildIcons(consumables, from, parentAngle, areFew ? ConsumablesChildAngle : Consumables3PlusChildAngle,
                     areFew ? UpgradeLevelRadius : Consumables3PlusChildRadius);
}

Image& UpgradeUI::createLine(Vector2 from, Vector2 to)
{
    const Vector2 way = to - from;
    Rectangle& line = App::Current().World.Instantiate(*IconLineTemplate, Placement(IconContainer->Self()));
    line.Self().MakeFirst();
    line.SetAnchoredPosition(from);
    line.Self().SetLocalEuler({0, 0, std::atan2(way.Y, way.X) / DegreesToRadians});
    line.SetWidth(way.Length());
    return *line.Find<Image>();
}

void UpgradeUI::OnMouseOverIcon(UpgradeUIIcon& upgradeUIIcon)
{
    upgradeUIIcon.Self().MakeLast();
    UpgradeTooltip->Show(upgradeUIIcon);
}

void UpgradeUI::OnMouseOutIcon() { UpgradeTooltip->HideWithDelay(); }

void UpgradeUI::CreateUpgradedVFX(Vector2 anchoredPosition)
{
    Rectangle& effect = App::Current().World.Instantiate(*UpgradeVFX, Placement(CenterContainer->Self()));
    effect.Self().PutBefore(IconContainer->Self());
    effect.SetAnchoredPosition(anchoredPosition);
}

// --- Random selection ---

std::vector<Ref<UpgradeUIIcon>> UpgradeUI::buyableIcons() const
{
    const std::string player = MultiplayerLoginManager::Instance()->GetLocalPlayFabIDForUpgrades();
    std::vector<Ref<UpgradeUIIcon>> icons = _icons;
    std::erase_if(icons, [&](const UpgradeUIIcon* icon) { return !icon->GetCanUpgradeRightNow(player); });
    return icons;
}

bool UpgradeUI::isRandomSelectionOwed() const
{
    return !_authoringChallengeUpgrades && areUpgradesRandom() &&
           UpgradeManager::Instance()->GetAvailableSkillPoints() > 0 && !buyableIcons().empty();
}

Routine UpgradeUI::selectAtRandom()
{
    co_await Seconds(WaitBeforeRandomSelection);
    for (int points = UpgradeManager::Instance()->GetAvailableSkillPoints(); points > 0; --points)
    {
        const std::vector<Ref<UpgradeUIIcon>> icons = buyableIcons();
        if (icons.empty())
            co_return;
        AudioManager::Instance()->PlayClipGlobal(AudioLibrary::Instance()->RandomUpgradeSelection);
        for (int i = 0; i < NumRandomUpgradesToConsider; ++i)
        {
            Chance().Pick(icons)->SetRandomSelectionActive(WaitBetweenRandomDisplays);
            co_await Seconds(WaitBetweenRandomDisplays);
        }
        UpgradeUIIcon* choice = Chance().Pick(icons);
        const ArenaCoopManager* coop = ArenaCoopManager::Instance();
        if (GameModeManager::UsesTeamRevival() && coop && coop->GetNumSharedClones() == 0 &&
            Chance().Value() < ChanceToRandomlySelectTeamRevive)
            if (UpgradeUIIcon* revival = lastIconFor<CoopCloneUpgrade>(icons))
                choice = revival;
        UpgradeUIIcon* clone = lastIconFor<CloneUpgrade>(icons);
        if (GameDataManager::Instance()->GetNumClones() == 0 && Chance().Value() < ChanceToRandomlySelectClone && clone)
            choice = clone;
        choice->OnButtonClicked(true);
        if (choice == clone)
            co_return;
        choice->SetScaleToMouseOver();
        UpgradeTooltip->Show(*choice);
        co_await Seconds(WaitAfterRandomDisplays);
    }
}

// --- Closing ---

void UpgradeUI::Hide()
{
    for (DestroyAfterWait* effect : Self().AllBelow<DestroyAfterWait>(Look::Everywhere))
        effect->Self().Destroy();
    UpgradeUIBackground->Self().SetActive(false);
    Self().SetActive(false);
    _isInStoryCutsceneMode = false;
    DispatchEvent(GlobalEvents::UpgradeUIClosed);
    if (MobileCtrLib* controls = MobileCtrLib::Instance())
    {
        controls->ActiveIgnoreTouches.clear();
        controls->m_Touches.clear();
    }
}

void UpgradeUI::HideIfExitButtonActive()
{
    if (ExitButton->IsActive())
        OnExitButtonClicked();
}

bool UpgradeUI::StepBack(const BackPress& press)
{
    if (!GameModeManager::ShouldExitUpgradeUIOnEscPressed() || !ExitButton->IsActive())
        return false; // so Escape opens the pause menu on top
    HideIfExitButtonActive();
    if (press.Pause)
        GameUIRoot::Instance()->EscMenu->Show();
    return true;
}

bool UpgradeUI::OnCancel()
{
    const bool canClose = ExitButton->IsActive();
    HideIfExitButtonActive();
    return canClose;
}

void UpgradeUI::OnExitButtonClicked()
{
    if (GameModeManager::IsMultiplayer())
        UpgradeSelectionCompleteEvent::Post(GlobalTargets::Everyone);
    else if (isRandomSelectionOwed())
        return;
    Hide();
}

void UpgradeUI::OnResetButtonClicked()
{
    UpgradeManager& shop = *UpgradeManager::Instance();
    shop.ResetPlayerUpgrades(shop.Chapter3SkillPoints - 1);
}

void UpgradeUI::OnConfirmButtonClicked()
{
    Hide();
    if (Story3_IntroCutScene* intro = Story3_IntroCutScene::Instance())
        intro->OnUpgradeConfirmButtonClicked();
}

void UpgradeUI::OnStoryBackButtonClicked()
{
    Hide();
    if (Story3_IntroCutScene* intro = Story3_IntroCutScene::Instance())
        intro->StartUpgradeSequenceForHuman1();
}

void UpgradeUI::onAwaitingConfirmationChanged()
{
    if (GameModeManager::IsCoop() && IsVisible() &&
        MultiplayerPlayerInfoManager::Instance()->GetLocalPlayerSkillPoints() == 0)
    {
        if (areUpgradesRandom())
            DelegateScheduler::Instance()->Schedule(this, &UpgradeUI::Hide,
                                                    UpgradeManager::Instance()->CloseUIDelayIfRandomSelectionCoop);
        else
            Hide();
    }
    onSkillPointsChanged();
}

void UpgradeUI::onConfirmationChanged()
{
    if (IsVisible() && MultiplayerPlayerInfoManager::Instance()->HasLocalPlayerConfirmedUpgrades())
        Hide();
}

} // namespace tarnwick
