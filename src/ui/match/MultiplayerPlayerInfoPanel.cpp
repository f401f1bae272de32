#include "ui/match/MultiplayerPlayerInfoPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/GridLayout.h"
#include "engine/ui/Label.h"
#include "net/schema/PlayerStates.h"
#include "online/ProfanityChecker.h"

namespace tarnwick
{

void MultiplayerPlayerInfoItem::Describe(TypeOf<MultiplayerPlayerInfoItem>& type)
{
    type.Field("Username", &MultiplayerPlayerInfoItem::Username);
    type.Field("Ping", &MultiplayerPlayerInfoItem::Ping);
}

void MultiplayerPlayerInfoItem::SubscribeToState(PlayerInfoState& state)
{
    _multiplayerPlayerInfoState = &state;
    state.Ping.AddCallback(this, &MultiplayerPlayerInfoItem::UpdatePing);
    state.DisplayName.AddCallback(this, &MultiplayerPlayerInfoItem::UpdateUsername);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::MultiplayerPlayerInfoStateDetached, this,
                                                     &MultiplayerPlayerInfoItem::onDetached);
}

void MultiplayerPlayerInfoItem::UpdateUsername()
{
    Username->Text.clear();
    ProfanityChecker::FilterForProfanities(
        _multiplayerPlayerInfoState->DisplayName,
        Callback<const std::string&>(*this, [this](const std::string& name) { Username->Text = name; }));
}

void MultiplayerPlayerInfoItem::UpdatePing() { Ping->Text = std::to_string(_multiplayerPlayerInfoState->Ping.Get()); }

void MultiplayerPlayerInfoItem::onDetached(PlayerInfoState* state)
{
    if (state != _multiplayerPlayerInfoState)
        return;
    forget();
    Self().Destroy();
}

void MultiplayerPlayerInfoItem::OnDestroyed() { forget(); }

void MultiplayerPlayerInfoItem::forget()
{
    PlayerInfoState* state = std::exchange(_multiplayerPlayerInfoState, nullptr);
    if (!state)
        return;
    state->Ping.RemoveCallback({this, &MultiplayerPlayerInfoItem::UpdatePing});
    state->DisplayName.RemoveCallback({this, &MultiplayerPlayerInfoItem::UpdateUsername});
}

void MultiplayerPlayerInfoPanel::Describe(TypeOf<MultiplayerPlayerInfoPanel>& type)
{
    type.Field("PlayerInfoItemTemplate", &MultiplayerPlayerInfoPanel::PlayerInfoItemTemplate);
    type.Field("PlayerGridLayoutGroup", &MultiplayerPlayerInfoPanel::PlayerGridLayoutGroup);
}

void MultiplayerPlayerInfoPanel::OnStarted()
{
    PlayerGridLayoutGroup->Self().DestroyChildren();
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::MultiplayerPlayerInfoStateAttached, this,
                                                     &MultiplayerPlayerInfoPanel::onAttached);
}

void MultiplayerPlayerInfoPanel::onAttached(PlayerInfoState* state)
{
    App::Current()
        .World.Instantiate(*PlayerInfoItemTemplate, Placement(PlayerGridLayoutGroup->Self()))
        .Find<MultiplayerPlayerInfoItem>()
        ->SubscribeToState(*state);
}

} // namespace tarnwick
