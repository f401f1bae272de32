#include "ui/match/Multiplayer1v1ResultScreen.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/foundation/SceneTransitionManager.h"
#include "engine/animation/Animator.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "modes/GameFlow1v1Manager.h"
#include "net/schema/MatchEvents.h"
#include "online/MultiplayerMatchmakingManager.h"
#include "online/ProfanityChecker.h"
#include "ui/widgets/MenuHelpers.h"
#include "ui/widgets/UIColorSwapper.h"
#include <cmath>

namespace tarnwick
{

namespace
{
bool wasRandomDuel()
{
    const GameRequest* request = MultiplayerMatchmakingManager::LastDuelRequest();
    return request && request->GameType == GameRequestType::RandomDuel;
}
} // namespace

void Multiplayer1v1ResultScreen::Describe(TypeOf<Multiplayer1v1ResultScreen>& type)
{
    using T = Multiplayer1v1ResultScreen;
    type.Base<GamePanel>();
    type.Field("WinnerName", &T::WinnerName);
    type.Field("AutoExitLabel", &T::AutoExitLabel);
    type.Field("NextGameLabel", &T::NextGameLabel);
    type.Field("NextGameButton", &T::NextGameButton);
    type.Field("MainMenuButton", &T::MainMenuButton);
    type.Field("ColorSwappers", &T::ColorSwappers);
    type.Method("OnNextGameClicked", &T::OnNextGameClicked);
    type.Method("OnMainMenuButtonClicked", &T::OnMainMenuButtonClicked);
}

void Multiplayer1v1ResultScreen::SetVisible(bool visible)
{
    Self().SetActive(visible);
    if (!visible)
    {
        if (std::exchange(_hasAddedEventListeners, false))
            GlobalEventManager::Instance()->RemoveEventListener(GlobalEvents::MultiplayerClientWantsToPlayAgain, this,
                                                                &Multiplayer1v1ResultScreen::onClientWantsToPlayAgain);
        return;
    }
    _numPlayersWantingRematch = 0;
    NextGameButton->Interactable = true;
    updateNextGameLabel();
    Find<Animator>()->Play("Intro");
    showWinner();
    AutoExitLabel->Self().SetActive(false);
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::MultiplayerClientWantsToPlayAgain, this,
                                                         &Multiplayer1v1ResultScreen::onClientWantsToPlayAgain);
}

void Multiplayer1v1ResultScreen::showWinner()
{
    const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
    _shownWinner = duel ? duel->GetWinnerName() : std::string();
    WinnerName->Text.clear();
    ProfanityChecker::FilterForProfanities(_shownWinner,
                                           [label = WinnerName](const std::string& name)
                                           {
                                               if (label)
                                                   label->Text = name;
                                           });
    for (UIColorSwapper* swapper : ColorSwappers)
        swapper->SetColorIndex(duel && duel->IsLocalPlayerTheWinner() ? 0 : 1);
}

void Multiplayer1v1ResultScreen::updateNextGameLabel()
{
    if (wasRandomDuel())
        NextGameLabel->Text = Translated("Next Game!");
    else if (_numPlayersWantingRematch == 0)
        NextGameLabel->Text = Translated("Rematch!");
    else if (_numPlayersWantingRematch == 1)
        NextGameLabel->Text = Translated("Rematch!") + " (1/2)";
}

void Multiplayer1v1ResultScreen::onClientWantsToPlayAgain() { ++_numPlayersWantingRematch; }

void Multiplayer1v1ResultScreen::OnNextGameClicked()
{
    if (wasRandomDuel())
    {
        MultiplayerMatchmakingManager::ShouldStartDuelGameOnLoad() = true;
        return SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
    }
    ClientWantsToPlayAgainEvent::Post(GlobalTargets::Everyone);
    NextGameButton->Interactable = false;
}

bool Multiplayer1v1ResultScreen::IsWaitingOn(const Object& button) const
{
    return &button == &NextGameButton->Self() && !NextGameButton->Interactable;
}

void Multiplayer1v1ResultScreen::OnMainMenuButtonClicked()
{
    SceneTransitionManager::Instance()->DisconnectAndExitToMainMenu();
}

void Multiplayer1v1ResultScreen::OnFrame()
{
    updateNextGameLabel();
    const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
    if (duel && duel->GetWinnerName() != _shownWinner) // players who come back learn it a little later
        showWinner();
    const bool isCountingDown = duel && duel->ShouldShowAutoShutDownMessage();
    AutoExitLabel->Self().SetActive(isCountingDown);
    if (isCountingDown)
    {
        const float left = duel->GetTimeLeftToAutoExit();
        if (left <= 0)
            return OnMainMenuButtonClicked();
        AutoExitLabel->Text = "(" + Translated("Auto-Exit in") + " " + std::to_string(std::lrint(left)) + "s)";
    }
}

} // namespace tarnwick
