/*
 * Checks for a newer version and fills in and opens the panel only if there is one.
 * ShowIfNewerVersion starts the load and returns, and the rest happens in onRemoteVersionLoaded
 * when the event arrives. Until then, the panel stays as it was.
 */
#include "ui/twitch/NewVersionPanel.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/base/Text.h"
#include "engine/ui/Label.h"
#include "twitch/VersionNumberManager.h"
#include "ui/widgets/MenuHelpers.h"

namespace tarnwick
{

void NewVersionPanel::Describe(TypeOf<NewVersionPanel>& type)
{
    type.Base<GamePanel>();
    type.Field("LocalVersionLabel", &NewVersionPanel::LocalVersionLabel);
    type.Field("RemoteVersionLabel", &NewVersionPanel::RemoteVersionLabel);
    type.Field("NewVersionBody", &NewVersionPanel::NewVersionBody);
    type.Field("MajorVersionText", &NewVersionPanel::MajorVersionText);
    type.Field("MinorVersionText", &NewVersionPanel::MinorVersionText);
    type.Field("DownloadAddress", &NewVersionPanel::DownloadAddress);
    type.Field("BlogAddress", &NewVersionPanel::BlogAddress);
    type.Field("DownloadButton", &NewVersionPanel::DownloadButton);
    type.Field("BlogButton", &NewVersionPanel::BlogButton);
    type.Method("OnDownloadButtonClicked", &NewVersionPanel::OnDownloadButtonClicked);
    type.Method("OnBlogVersionClicked", &NewVersionPanel::OnBlogVersionClicked);
}

void NewVersionPanel::ShowIfNewerVersion()
{
    // The listener is added before the load starts, so that an event raised during the call is not
    // missed. It serves one event, so each check adds its own.
    GlobalEventManager::Instance()->AddEventListenerOnce(GlobalEvents::RemoteVersionLoaded, this,
                                                         &NewVersionPanel::onRemoteVersionLoaded);
    VersionNumberManager::Instance()->LoadRemoteVersion();
}

void NewVersionPanel::ShowGameNeedUpdatePS4()
{
    TheLog().Warning("update panel visuals");
    ShowIfNewerVersion();
}

void NewVersionPanel::onRemoteVersionLoaded()
{
    const VersionNumberManager& versions = *VersionNumberManager::Instance();
    // Returning here leaves the panel's active state alone; it does not hide a panel that is
    // already open.
    if (!versions.HasNewerMajorVersion() && !versions.HasNewerMinorVersion())
        return;
    Self().SetActive(true);
    LocalVersionLabel->Text = versions.GetVersionString();
    RemoteVersionLabel->Text = versions.GetRemoteVersion();
    // A newer major version takes precedence over a minor one. The line breaks are put in after
    // translation, because the marker is in the translated text, not in the text id.
    NewVersionBody->Text =
        Replace(Translated(versions.HasNewerMajorVersion() ? MajorVersionText : MinorVersionText), "|||", "\n");
    DownloadButton->SetActive(!DownloadAddress.empty());
    BlogButton->SetActive(!BlogAddress.empty());
}

void NewVersionPanel::OnDownloadButtonClicked() { OpenInBrowser(DownloadAddress); }
void NewVersionPanel::OnBlogVersionClicked() { OpenInBrowser(BlogAddress); }

} // namespace tarnwick
