#include "ui/match/BattleRoyaleResultScreen.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/animation/Animator.h"
#include "engine/base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Interface.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "match/MultiplayerSpectateManager.h"
#include "modes/BattleRoyaleManager.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerLoginManager.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "online/ProfanityChecker.h"
#include "ui/results/RematchVotes.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/UIColorSwapper.h"

namespace tarnwick
{

using enum BattleRoyaleMatchProgress;

void BattleRoyaleResultScreen::Describe(TypeOf<BattleRoyaleResultScreen>& type)
{
    using T = BattleRoyaleResultScreen;
    type.Base<GamePanel>();
    type.Field("Window", &T::Window);
    type.Field("GameOverLabel", &T::GameOverLabel);
    type.Field("WinnerNameHeading", &T::WinnerNameHeading);
    type.Field("SpectateButton", &T::SpectateButton);
    type.Field("MainMenuButton", &T::MainMenuButton);
    type.Field("ResultsStats", &T::ResultsStats);
    type.Field("WinnerNameLabel", &T::WinnerNameLabel);
    type.Field("AutoExitLabel", &T::AutoExitLabel);
    type.Field("ResultLabel", &T::ResultLabel);
    type.Field("KillsLabel", &T::KillsLabel);
    type.Field("NextGameLabel", &T::NextGameLabel);
    type.Field("NextGameButton", &T::NextGameButton);
    type.Field("ColorSwappers", &T::ColorSwappers);
    type.Method("OnSpectateClicked", &T::OnSpectateClicked);
    type.Method("OnMainMenuButtonClicked", &T::OnMainMenuButtonClicked);
    type.Method("OnNextGameClicked", &T::OnNextGameClicked);
}

// --- In and out ---

template <class Change>
void BattleRoyaleResultScreen::eachListener(Change&& change)
{
    using T = BattleRoyaleResultScreen;
    change(GlobalEvents::BattleRoyaleMatchProgressChanged, &T::refreshUI);
    change(GlobalEvents::UILanguageChanged, &T::updateNextGameButton);
    change(GlobalEvents::MultiplayerKillsChanged, &T::refreshKills);
    change(GlobalEvents::GamePlacementUpdated, &T::refreshGamePlacement);
    change(GlobalEvents::MultiplayerClientWantsToPlayAgain, &T::onClientWantsToPlayAgain);
    // For players who come back after the end, the winner's record arrives after the result.
    change(GlobalEvents::NumMultiplayerPlayersChanged, &T::refreshUI);
}

void BattleRoyaleResultScreen::Show(bool isAskedFor)
{
    if (IsVisible())
        return;
    Self().SetActive(true);
    Find<Animator>()->Play(isAskedFor ? "Back" : "Intro");
    Start(listenInNextFrame());
    _hasVoted = false;
    _numPlayersWantingRematch = 0;
    refreshUI();
    if (isAskedFor)
        App::Current().Get<Interface>().IgnorePresses(0);
}

Routine BattleRoyaleResultScreen::listenInNextFrame()
{
    co_await NextFrame();
    if (!std::exchange(_hasAddedEventListeners, true))
        eachListener([this](auto event, auto method)
                     { GlobalEventManager::Instance()->AddEventListener(event, this, method); });
    refreshUI();
}

void BattleRoyaleResultScreen::Hide()
{
    GamePanel::Hide();
    if (std::exchange(_hasAddedEventListeners, false))
        eachListener([this](auto event, auto method)
                     { GlobalEventManager::Instance()->RemoveEventListener(event, this, method); });
}

// --- What it shows ---

void BattleRoyaleResultScreen::refreshUI()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (!match)
        return;
    const bool isSettled = match->IsProgress(MatchSettled), hasWon = match->IsLocalPlayerTheWinner();
    AutoExitLabel->Self().SetActive(false);
    updateNextGameButton();
    SpectateButton->Self().SetActive(!isSettled);
    GameOverLabel->SetActive(!isSettled);
    WinnerNameLabel->Self().SetActive(isSettled);
    WinnerNameHeading->SetActive(isSettled);
    ResultsStats->SetActive(!isSettled || hasWon);
    Window->SetSize(isSettled ? Vector2(460, hasWon ? 346 : 246)
                              : Vector2(620, 346)); // so that everyone can see the winner
    NextGameButton->Interactable = !match->IsPrivateMatch() || (isSettled && !_hasVoted);
    if (isSettled)
        showWinner();
    refreshKills();
    refreshGamePlacement();
    for (UIColorSwapper* swapper : ColorSwappers)
        swapper->SetColorIndex(hasWon ? 0 : 1);
}

void BattleRoyaleResultScreen::showWinner()
{
    const BattleRoyaleManager& match = *BattleRoyaleManager::Instance();
    const Callback<const std::string&> show(*this, [this](const std::string& name) { WinnerNameLabel->Text = name; });
    WinnerNameLabel->Text.clear();
    if (match.NobodyWon())
        show(match.GetWinnerName());
    else if (MultiplayerPlayerInfoState* winner = match.GetWinner()) // the full name of the winner
        winner->GetOrPrepareSafeDisplayName(show);
    else
        ProfanityChecker::FilterForProfanities(match.GetWinnerName(), show);
}

void BattleRoyaleResultScreen::refreshKills()
{
    KillsLabel->Text = std::to_string(MultiplayerPlayerInfoManager::Instance()->GetKillCount(
        MultiplayerLoginManager::Instance()->GetLocalPlayFabID()));
}

void BattleRoyaleResultScreen::refreshGamePlacement()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    const MultiplayerPlayerInfoManager& players = *MultiplayerPlayerInfoManager::Instance();
    const int place = match && match->IsLocalPlayerTheWinner() ? 1 : players.GetGamePlacementOfLocalPlayer();
    ResultLabel->Text = place == 0 ? "" : Format("{0}/{1}", place, players.GetPlayerCountIncludingDisconnects());
}

void BattleRoyaleResultScreen::updateNextGameButton()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (match && !match->IsPrivateMatch())
        NextGameLabel->Text = Translated("Next Game!");
    else
        NextGameLabel->Text = Translated("Rematch!") + DescribeRematchVotes(_numPlayersWantingRematch);
}

void BattleRoyaleResultScreen::onClientWantsToPlayAgain()
{
    ++_numPlayersWantingRematch;
    updateNextGameButton();
}

void BattleRoyaleResultScreen::OnFrame()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (!match || !match->ShouldShowAutoShutDownMessage())
        return;
    AutoExitLabel->Self().SetActive(true);
    if (const float left = match->GetTimeLeftToAutoExit(); left > 0)
        AutoExitLabel->Text = Format("({0} {1}s)", Trim(Translated("Auto-Exit in")), RoundToInt(left));
    else
        OnMainMenuButtonClicked();
}

// --- Buttons ---

void BattleRoyaleResultScreen::OnSpectateClicked()
{
    Hide();
    MultiplayerSpectateManager::Instance()->EnterSpectatorMode();
}

void BattleRoyaleResultScreen::OnMainMenuButtonClicked()
{
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

bool BattleRoyaleResultScreen::IsWaitingOn(const Object& button) const
{
    return _hasVoted && &button == &NextGameButton->Self();
}

void BattleRoyaleResultScreen::OnNextGameClicked()
{
    const BattleRoyaleManager* match = BattleRoyaleManager::Instance();
    if (match && match->IsPrivateMatch())
    {
        ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone);
        _hasVoted = true;
        NextGameButton->Interactable = false;
        return;
    }
    MultiplayerMatchmakingManager::ShouldStartBattleRoyaleGameOnLoad() = true;
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

} // namespace tarnwick
