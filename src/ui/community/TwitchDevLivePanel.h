#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The badge that shows that a developer is live.
class TwitchDevLivePanel : public GamePanel
{
public:
    /// The developer's user id on the streaming service.
    int DeveloperUserID = 0;
    Ref<Object> SpeechBubble;

    static void Describe(TypeOf<TwitchDevLivePanel>& type);

    void SetSpeechBubbleVisible(bool visible) { SpeechBubble->SetActive(visible); }
    /// Hides the badge until the program is restarted.
    void OnDismissButtonPressed();
};

/// Creates that badge at its place on the title screen.
class TwitchDevLiveInstantiator : public Component
{
public:
    bool ShowSpeechBubble = false;

    static void Describe(TypeOf<TwitchDevLiveInstantiator>& type);

    void RefreshWhoIsLive();

    void OnStarted() override;
    void OnEnabled() override;

private:
    Ref<TwitchDevLivePanel> _activePanel;
};

} // namespace tarnwick
