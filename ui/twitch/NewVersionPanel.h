#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class Label;

/// Says that the store has a newer version.
class NewVersionPanel : public GamePanel
{
public:
    Ref<Label> LocalVersionLabel, RemoteVersionLabel, NewVersionBody;
    /// Ids of texts, in which "|||" breaks a line.
    std::string MajorVersionText, MinorVersionText;
    /// Where its buttons lead; one without an address is not shown.
    std::string DownloadAddress, BlogAddress;
    Ref<Object> DownloadButton, BlogButton;

    static void Describe(TypeOf<NewVersionPanel>& type);

    /// Asks the store, and appears with its answer if at all.
    void ShowIfNewerVersion();
    void ShowGameNeedUpdatePS4();
    void OnDownloadButtonClicked();
    void OnBlogVersionClicked();

private:
    void onRemoteVersionLoaded();
};

} // namespace tarnwick
