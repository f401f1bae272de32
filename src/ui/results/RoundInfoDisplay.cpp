#include "ui/results/RoundInfoDisplay.h"

#include "core/foundation/GlobalEventManager.h"
#include "editor/WorkshopLevelManager.h"
#include "editor/challenges/ChallengeManager.h"
#include "engine/render/Camera.h"
#include "engine/ui/Label.h"
#include "flow/EndlessModeManager.h"
#include "flow/GameModeManager.h"
#include "flow/LevelManager.h"
#include "ui/results/ResultScreen.h"

namespace tarnwick
{

void RoundInfoDisplay::Describe(TypeOf<RoundInfoDisplay>& type)
{
    using T = RoundInfoDisplay;
    type.Field("Panel", &T::Panel);
    type.Field("RoundNumberLabel", &T::RoundNumberLabel);
    type.Field("DifficultyLabel", &T::DifficultyLabel);
    type.Field("PlaytestPanel", &T::PlaytestPanel);
    type.Field("PlaytestRoundNumberLabel", &T::PlaytestRoundNumberLabel);
    type.Field("PlaytestDifficultyLabel", &T::PlaytestDifficultyLabel);
    type.Field("ChallengePlaytestWarningLabel", &T::ChallengePlaytestWarningLabel);
    type.Field("DisplayCamera", &T::DisplayCamera);
}

void RoundInfoDisplay::OnStarted()
{
    for (Event<> event : {GlobalEvents::GameRestarted, GlobalEvents::LevelSpawned, GlobalEvents::ArenaLiftArrived,
                          GlobalEvents::UILanguageChanged})
        GlobalEventManager::Instance()->AddEventListener(event, this, &RoundInfoDisplay::refreshlabel);
    RoundNumberLabel->Text = DifficultyLabel->Text = PlaytestRoundNumberLabel->Text = PlaytestDifficultyLabel->Text =
        "";
    PlaytestPanel->SetActive(false);
    ChallengePlaytestWarningLabel->SetActive(false);
    _endlessTextPosition = RoundNumberLabel->Frame()->AnchoredPosition();
    stayAwake(); // until the screen no longer shows the previous game
}

void RoundInfoDisplay::OnFrame()
{
    if (_disableTimer < Time().UnscaledNow)
        setAwake(false);
}

void RoundInfoDisplay::setAwake(bool isAwake)
{
    Self().SetActive(isAwake);
    DisplayCamera->Self().SetActive(isAwake);
}

void RoundInfoDisplay::stayAwake()
{
    setAwake(true);
    _disableTimer = Time().UnscaledNow + 0.5;
}

void RoundInfoDisplay::refreshlabel()
{
    stayAwake();

    RoundNumberLabel->Text = std::to_string(LevelManager::Instance()->GetNumberOfLevelsWon() + 1);
    if (GameModeManager::UsesChallengeRoundInfoProgressNumbers())
        if (const int goal = ChallengeManager::Instance()->GetCurrentChallengeNumLevelsToBeat(); goal >= 1)
            RoundNumberLabel->Text += "/" + std::to_string(goal);

    const bool isPlaytest = GameModeManager::UsesPlaytestRoundInfoPanel();
    PlaytestPanel->SetActive(isPlaytest);
    Panel->SetActive(!isPlaytest);
    ChallengePlaytestWarningLabel->SetActive(GameModeManager::UsesChallengePlaytestRoundInfoWarning());
    if (isPlaytest)
        return showPlaytest();
    const bool hasTiers = GameModeManager::HasDifficultyTiers();
    ShowTier(*DifficultyLabel, hasTiers ? EndlessModeManager::Instance()->GetCurrentDifficultyDescription() : nullptr);
    RoundNumberLabel->Frame()->SetAnchoredPosition(hasTiers ? _endlessTextPosition : Vector2());
}

void RoundInfoDisplay::showPlaytest()
{
    const EndlessModeManager& tiers = *EndlessModeManager::Instance();
    const auto levels = WorkshopLevelManager::Instance()->GetLevelsForPlaytest();
    const EndlessTierDescription* tier =
        levels.empty() ? nullptr : tiers.GetTierDescriptionFromTier(levels.front()->DifficultyTier);
    ShowTier(*PlaytestDifficultyLabel, tier);
    PlaytestRoundNumberLabel->Text =
        tier ? std::to_string(tiers.GetNumLevelsToBeatToStartDifficultyTierDescription(*tier) + 1) : "";
}

} // namespace tarnwick
