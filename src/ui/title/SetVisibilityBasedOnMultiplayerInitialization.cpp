#include "ui/title/SetVisibilityBasedOnMultiplayerInitialization.h"

#include "core/foundation/GlobalEventManager.h"
#include "core/util/StringUtils.h"
#include "engine/ui/Label.h"
#include "online/Backend.h"
#include "online/MultiplayerLoginManager.h"

namespace tarnwick
{

using Visibility = SetVisibilityBasedOnMultiplayerInitialization;

void Visibility::Describe(TypeOf<Visibility>& type)
{
    type.Field("ShowWhenInitialized", &Visibility::ShowWhenInitialized);
    type.Field("ErrorLabel", &Visibility::ErrorLabel);
}

void Visibility::OnCreated()
{
    refresh();
    GlobalEventManager& events = *GlobalEventManager::Instance();
    events.AddEventListener(GlobalEvents::PlayfabLoginSuccess, this, &Visibility::refresh);
    events.AddEventListener(GlobalEvents::PlayfabLoginFail, this, &Visibility::refreshAfterFailure);
}

void Visibility::refresh() { Self().SetActive(Backend::IsLoggedIn() == ShowWhenInitialized); }

void Visibility::refreshAfterFailure()
{
    refresh();
    if (!Self().IsActiveSelf() || !ErrorLabel)
        return;
    const MultiplayerLoginManager& login = *MultiplayerLoginManager::Instance();
    ErrorLabel->Text = "Error: " + StringUtils::AddSpacesToCamelCasedString(EnumName(login.GetLoginFailureCode()));
    if (const std::string& message = login.GetPlayfabLoginErrorMessage(); !message.empty())
        ErrorLabel->Text += "\n" + message;
}

} // namespace tarnwick
