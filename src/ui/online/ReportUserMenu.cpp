#include "ui/online/ReportUserMenu.h"
#include "core/foundation/GlobalEventManager.h"
#include "core/input/InputManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextInput.h"
#include "match/MultiplayerPlayerInfoManager.h"
#include "match/MultiplayerPlayerInfoState.h"
#include "online/ReportManager.h"
#include "ui/GameUIRoot.h"
#include "ui/menus/EscMenu.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void ReportUserMenu::Describe(TypeOf<ReportUserMenu>& type)
{
    using T = ReportUserMenu;
    type.Base<GamePanel>();
    type.Field("ReportHeader", &T::ReportHeader);
    type.Field("CauseDropdown", &T::CauseDropdown);
    type.Field("DescriptionText", &T::DescriptionText);
    type.Field("CancelButton", &T::CancelButton);
    type.Field("ReportButton", &T::ReportButton);
    type.Field("ReportTypeOptions", &T::ReportTypeOptions);
}

void ReportUserMenu::OnCreated()
{
    CancelButton->Clicked.Add(this, &ReportUserMenu::Hide);
    ReportButton->Clicked.Add(this, &ReportUserMenu::send);
    fillCauses();
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::UILanguageChanged, this,
                                                     &ReportUserMenu::fillCauses);
}

void ReportUserMenu::fillCauses()
{
    CauseDropdown->Options.clear();
    for (const std::string& cause : ReportTypeOptions)
        CauseDropdown->Options.push_back({.Text = Translated(cause)});
    CauseDropdown->RefreshShownValue();
}

void ReportUserMenu::Show(const std::string& reportedUserDisplayName, const std::string& reportedUserPlayfabId,
                          const Callback<>& onReportSent)
{
    _lastSelectedObject = InputManager::Instance()->GetCurrentControllerTarget();
    Self().SetActive(true);
    ReportHeader->Text = Format(Translated("reportUsername"), reportedUserDisplayName);
    FocusOn(*CauseDropdown);
    _displayName = reportedUserDisplayName;
    _playfabId = reportedUserPlayfabId;
    _onReportSent = onReportSent;
    CauseDropdown->SetValue(0);
    DescriptionText->SetText("");
}

void ReportUserMenu::Hide()
{
    const bool wasOpen = IsOpen();
    GamePanel::Hide();
    if (wasOpen)
        GameUIRoot::Instance()->EscMenu->SetMenuNavigationCanvasState(
            EscMenu::NavigationState::MultiplayerPlayerOptions);
    if (const Ref<Object> before = std::exchange(_lastSelectedObject, nullptr))
        FocusOn(before);
}

void ReportUserMenu::send()
{
    const auto cause = static_cast<size_t>(std::max(0, CauseDropdown->Value()));
    const std::string reportId = cause < ReportTypeOptions.size() ? ReportTypeOptions[cause] : "",
                      description = DescriptionText->Text();
    MultiplayerPlayerInfoState* self = MultiplayerPlayerInfoManager::Instance()->GetLocalPlayerInfoState();
    Hide();
    const auto report =
        [=, displayName = _displayName, playfabId = _playfabId,
         onReportSent = std::exchange(_onReportSent, {})](const std::string& senderId, const std::string& senderName)
    {
        TheLog().Message("User Reported");
        ReportManager::SendUserReport(reportId, description, senderId, senderName, playfabId, displayName);
        onReportSent();
    };
    if (!self)
        return report("", ""); // the backend knows who is reporting
    self->GetOrPrepareSafeDisplayName([report, senderId = std::string(self->State()->PlayFabID)](
                                          const std::string& name) { report(senderId, name); });
}

} // namespace tarnwick
