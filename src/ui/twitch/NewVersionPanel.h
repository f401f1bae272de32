#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// Tells the player that the store has a newer version.
class NewVersionPanel : public GamePanel
{
public:
    Ref<Label> LocalVersionLabel, RemoteVersionLabel, NewVersionBody;
    /// Text ids. "|||" is a line break in these texts.
    std::string MajorVersionText, MinorVersionText;
    /// The addresses that its buttons open. A button without an address is hidden.
    std::string DownloadAddress, BlogAddress;
    Ref<Object> DownloadButton, BlogButton;

    static void Describe(TypeOf<NewVersionPanel>& type);

    /// Asks the store for the latest version, and appears only if that is newer.
    void ShowIfNewerVersion();
    void ShowGameNeedUpdatePS4();
    void OnDownloadButtonClicked();
    void OnBlogVersionClicked();

private:
    void onRemoteVersionLoaded();
};

} // namespace tarnwick
