#include "ui/match/CurrentlySpectatingUI.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/localization/LocalizedTextField.h"
#include "engine/ui/Label.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerSpectateManager.h"

namespace tarnwick
{

void CurrentlySpectatingUI::Describe(TypeOf<CurrentlySpectatingUI>& type)
{
    type.Field("CurrentPlayerText", &CurrentlySpectatingUI::CurrentPlayerText);
    type.Field("CurrentModeText", &CurrentlySpectatingUI::CurrentModeText);
}

void CurrentlySpectatingUI::Show()
{
    if (!std::exchange(_hasAddedEventListeners, true))
        GlobalEventManager::Instance()->AddEventListener(GlobalEvents::CurrentlySpectatingPlayerChanged, this,
                                                         &CurrentlySpectatingUI::onSpectatedChanged);
    showName({});
    Self().SetActive(true);
}

void CurrentlySpectatingUI::Hide()
{
    GamePanel::Hide();
    if (std::exchange(_hasAddedEventListeners, false))
        GlobalEventManager::Instance()->RemoveEventListener(GlobalEvents::CurrentlySpectatingPlayerChanged, this,
                                                            &CurrentlySpectatingUI::onSpectatedChanged);
}

void CurrentlySpectatingUI::onSpectatedChanged(const SpectateTransitionInfo& change)
{
    MultiplayerPlayerInfoManager::Instance()->TryGetDisplayName(
        change.NextPlayFabID, Callback<const std::string&>(*this,
                                                           [this, number = ++_change](const std::string& name)
                                                           {
                                                               if (number == _change)
                                                                   showName(name);
                                                           }));
}

void CurrentlySpectatingUI::showName(const std::string& name)
{
    CurrentPlayerText->Text = name;
    CurrentPlayerText->Self().SetActive(!name.empty());
    CurrentModeText->Find<LocalizedTextField>()->ChangeIDAndTryLocalize(name.empty() ? "Spectating" : "Spectating:");
}

} // namespace tarnwick
