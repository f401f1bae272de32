#include "ui/online/custom/CustomGameSettingsPanels.h"
#include "core/settings/SettingsManager.h"
#include "engine/base/Text.h"
#include "engine/session/Session.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Slider.h"
#include "engine/ui/Toggle.h"
#include "flow/EndlessModeManager.h"
#include "modes/CoopCustomGameManager.h"
#include "modes/MatchLeader.h"
#include "modes/Multiplayer1v1CustomGameManager.h"
#include "net/schema/CustomGameEvents.h"
#include "ui/GameUIRoot.h"
#include "ui/online/MultiplayerInviteCodeUI.h"
#include <cmath>

namespace tarnwick
{

namespace
{
int wholeValueOf(const Slider& slider) { return static_cast<int>(std::lrint(slider.Value())); }
} // namespace

void CustomGameSettingsPanel::Describe(TypeOf<CustomGameSettingsPanel>& type)
{
    type.Base<GamePanel>();
    type.Field("StartGameButton", &CustomGameSettingsPanel::StartGameButton);
    type.Field("ConnectingGraphic", &CustomGameSettingsPanel::ConnectingGraphic);
    type.Method("OnStartGameClicked", &CustomGameSettingsPanel::OnStartGameClicked);
}

void CustomGameSettingsPanel::open()
{
    Self().SetActive(true);
    ConnectingGraphic->SetActive(true);
    StartGameButton->SetActive(false);
}

void CustomGameSettingsPanel::close()
{
    Hide();
    GameUIRoot::Instance()->MultiplayerInviteCodeUI->ResetSelectedButton();
}

void CustomGameSettingsPanel::OnFrame()
{
    const bool isReady = TheSession().IsConnected() && MatchLeader::Instance();
    StartGameButton->SetActive(isReady);
    ConnectingGraphic->SetActive(!isReady);
}

// --- A duel ---

void Multiplayer1v1CustomGameSettingsPanel::Describe(TypeOf<Multiplayer1v1CustomGameSettingsPanel>& type)
{
    using T = Multiplayer1v1CustomGameSettingsPanel;
    type.Base<CustomGameSettingsPanel>();
    type.Field("StartingSkillPointsSlider", &T::StartingSkillPointsSlider);
    type.Field("SkillPointsPerDeathSlider", &T::SkillPointsPerDeathSlider);
    type.Field("ClonesSlider", &T::ClonesSlider);
    type.Field("StartingSkillPointsLabel", &T::StartingSkillPointsLabel);
    type.Field("SkillPointsPerDeathLabel", &T::SkillPointsPerDeathLabel);
    type.Field("ClonesLabel", &T::ClonesLabel);
    type.Method("OnStartingSkillPointsChanged", &T::OnStartingSkillPointsChanged);
    type.Method("OnSkillPointsPerDeathChanged", &T::OnSkillPointsPerDeathChanged);
    type.Method("OnClonesChanged", &T::OnClonesChanged);
}

void Multiplayer1v1CustomGameSettingsPanel::Initialize()
{
    const Multiplayer1v1CustomGameManager& rules = *Multiplayer1v1CustomGameManager::Instance();
    _isInitializing = true;
    open();
    StartingSkillPointsSlider->SetValue(static_cast<float>(rules.GetSavedStartSkillPoints()));
    SkillPointsPerDeathSlider->SetValue(static_cast<float>(rules.GetSavedSkillPointsPerDeath()));
    ClonesSlider->SetValue(static_cast<float>(rules.GetSavedStartClones()));
    OnStartingSkillPointsChanged();
    OnSkillPointsPerDeathChanged();
    OnClonesChanged();
    _isInitializing = false;
}

void Multiplayer1v1CustomGameSettingsPanel::OnStartingSkillPointsChanged()
{
    StartingSkillPointsLabel->Text = Format("{0}", StartingSkillPointsSlider->Value());
    if (!_isInitializing)
        Multiplayer1v1CustomGameManager::Instance()->SetSavedStartSkillPoints(wholeValueOf(*StartingSkillPointsSlider));
}

void Multiplayer1v1CustomGameSettingsPanel::OnSkillPointsPerDeathChanged()
{
    SkillPointsPerDeathLabel->Text = Format("{0}", SkillPointsPerDeathSlider->Value());
    if (!_isInitializing)
        Multiplayer1v1CustomGameManager::Instance()->SetSkillPointsPerDeath(wholeValueOf(*SkillPointsPerDeathSlider));
}

void Multiplayer1v1CustomGameSettingsPanel::OnClonesChanged()
{
    ClonesLabel->Text = Format("{0}", ClonesSlider->Value());
    if (!_isInitializing)
        Multiplayer1v1CustomGameManager::Instance()->SetSavedStartClones(wholeValueOf(*ClonesSlider));
}

void Multiplayer1v1CustomGameSettingsPanel::OnStartGameClicked()
{
    auto rules = ClientCustomize1v1GameEvent::Create(GlobalTargets::OnlyServer);
    rules->StartingSkillPoints = wholeValueOf(*StartingSkillPointsSlider);
    rules->SkillPointsPerDeath = wholeValueOf(*SkillPointsPerDeathSlider);
    rules->StartClones = wholeValueOf(*ClonesSlider);
    rules->Send();
    close();
}

// --- Co-op ---

void CoopSettingsPanelBase::Describe(TypeOf<CoopSettingsPanelBase>& type)
{
    type.Base<CustomGameSettingsPanel>();
    type.Field("FriendlyFireToggle", &CoopSettingsPanelBase::FriendlyFireToggle);
}

void CoopSettingsPanelBase::send(const CoopCustomGameSettings& settings)
{
    auto rules = ClientCustomizeCoopGameEvent::Create(GlobalTargets::OnlyServer);
    settings.WriteValuesTo(*rules);
    rules->Send();
    close();
}

void MultiplayerCoopCustomGameSettingsPanel::Describe(TypeOf<MultiplayerCoopCustomGameSettingsPanel>& type)
{
    using T = MultiplayerCoopCustomGameSettingsPanel;
    type.Base<CoopSettingsPanelBase>();
    type.Field("StartingTierDropdown", &T::StartingTierDropdown);
    type.Field("StartingSkillPointsSlider", &T::StartingSkillPointsSlider);
    type.Field("StartingSkillPointsLabel", &T::StartingSkillPointsLabel);
    type.Method("OnStartingSkillPointsChanged", &T::OnStartingSkillPointsChanged);
}

void MultiplayerCoopCustomGameSettingsPanel::Show()
{
    const EndlessModeManager& tiers = *EndlessModeManager::Instance();
    const CoopCustomGameSettings& saved = CoopCustomGameManager::Instance()->GetSavedHostSettings();
    open();
    StartingTierDropdown->Options = tiers.GetDifficultyTierDropdownOptions();
    StartingTierDropdown->SetValue(std::max(0, tiers.GetDifficultyIndex(saved.StartingTier)));
    StartingTierDropdown->RefreshShownValue();
    FriendlyFireToggle->SetOn(saved.FriendlyFire);
    StartingSkillPointsSlider->SetValue(static_cast<float>(saved.StartSkillPoints));
    OnStartingSkillPointsChanged();
}

void MultiplayerCoopCustomGameSettingsPanel::OnStartingSkillPointsChanged()
{
    StartingSkillPointsLabel->Text = std::to_string(wholeValueOf(*StartingSkillPointsSlider));
}

void MultiplayerCoopCustomGameSettingsPanel::OnStartGameClicked()
{
    CoopCustomGameSettings settings;
    settings.StartingTier = EndlessModeManager::Instance()->GetDifficultyTier(StartingTierDropdown->Value());
    settings.FriendlyFire = FriendlyFireToggle->IsOn();
    settings.StartSkillPoints = wholeValueOf(*StartingSkillPointsSlider);
    CoopCustomGameManager::Instance()->SaveHostSettings(settings);
    send(settings);
}

void CoopChallengesCustomGameSettingsPanel::Describe(TypeOf<CoopChallengesCustomGameSettingsPanel>& type)
{
    type.Base<CoopSettingsPanelBase>();
}

void CoopChallengesCustomGameSettingsPanel::Show()
{
    open();
    FriendlyFireToggle->SetOn(SettingsManager::Instance()->GetCustomCoopChallengesUseFriendlyFire());
}

void CoopChallengesCustomGameSettingsPanel::OnStartGameClicked()
{
    CoopCustomGameSettings settings;
    settings.FriendlyFire = FriendlyFireToggle->IsOn();
    SettingsManager::Instance()->SetCustomCoopChallengesUseFriendlyFire(settings.FriendlyFire);
    send(settings);
}

} // namespace tarnwick
