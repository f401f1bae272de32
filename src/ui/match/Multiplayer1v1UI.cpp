#include "ui/match/Multiplayer1v1UI.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/input/Input.h"
#include "engine/session/Session.h"
#include "modes/GameFlow1v1Manager.h"
#include "ui/GameUIRoot.h"
#include "ui/match/Multiplayer1v1ResultScreen.h"
#include "ui/match/PlayerStatusPanel1v1.h"
#include "ui/mobile/MobileCtrLib.h"

namespace tarnwick
{

void Multiplayer1v1UI::Describe(TypeOf<Multiplayer1v1UI>& type)
{
    type.Field("WaitingOnOpponentLabel", &Multiplayer1v1UI::WaitingOnOpponentLabel);
    type.Field("NoticeInDuel", &Multiplayer1v1UI::NoticeInDuel);
    type.Field("WinUI", &Multiplayer1v1UI::WinUI);
    type.Field("PlayerStatsPanel", &Multiplayer1v1UI::PlayerStatsPanel);
}

void Multiplayer1v1UI::Show()
{
    Self().SetActive(true);
    if (!std::exchange(_hasAddedEventListeners, true))
        for (Event<> event :
             {GlobalEvents::Multiplayer1v1GameProgressUpdated, GlobalEvents::MultiplayerUpgradeConfirmationChanged,
              GlobalEvents::MultiplayerUpgradeScreenOpened})
            GlobalEventManager::Instance()->AddEventListener(event, this, &Multiplayer1v1UI::refreshUIVisibility);
    refreshUIVisibility();
}

void Multiplayer1v1UI::Hide()
{
    InteractableBehaviour::Hide();
    WaitingOnOpponentLabel->SetActive(false);
    NoticeInDuel->SetActive(false);
    WinUI->SetVisible(false);
    PlayerStatsPanel->SetVisible(false);
}

bool Multiplayer1v1UI::ShouldEnableMouseCursor() const { return WinUI->Self().IsActive(); }

void Multiplayer1v1UI::refreshUIVisibility()
{
    const GameFlow1v1Manager* duel = GameFlow1v1Manager::Instance();
    if ((TheSession().IsServer() && !TheSession().IsSinglePlayer()) || !duel)
        return;
    WaitingOnOpponentLabel->SetActive(duel->IsProgress(MatchProgress1v1::NotStarted));
    NoticeInDuel->SetActive(!duel->IsProgress(MatchProgress1v1::NotStarted) && !duel->IsMatchSettled());
    PlayerStatsPanel->RefreshShouldBeVisible();
    if (WinUI->Self().IsActiveSelf() != duel->IsMatchSettled())
        WinUI->SetVisible(duel->IsMatchSettled());
    if (!_hasShownInitialPlayerStatus &&
        (duel->IsProgress(MatchProgress1v1::Fighting) || duel->IsProgress(MatchProgress1v1::SelectingUpgrades)))
    {
        _hasShownInitialPlayerStatus = true;
        PlayerStatsPanel->ShowForGameIntro();
    }
}

void Multiplayer1v1UI::OnFrame()
{
    const InputPlayer& keys = App::Current().Get<Input>().Player();
    if (!GameUIRoot::IsUpgradeOrEscapeMenuEnabled() && TheSession().IsClient() &&
        (keys.WentDown(PlayerStatusPanel1v1::PlayerListAction) || keys.WentUp(PlayerStatusPanel1v1::PlayerListAction)))
        PlayerStatsPanel->RefreshShouldBeVisible();
    // Thumbs have better things to do than to hold the button, so a tap shows the panel for some seconds.
    if (MobileCtrLib* thumbs = MobileCtrLib::Instance(); thumbs && std::exchange(thumbs->isPlayerList, false))
        PlayerStatsPanel->ShowForGameIntro();
}

} // namespace tarnwick
