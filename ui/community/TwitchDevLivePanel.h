#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

/// The badge that says that one of the makers is live.
class TwitchDevLivePanel : public GamePanel
{
public:
    /// His number at the streaming service.
    int DeveloperUserID = 0;
    Ref<Object> SpeechBubble;

    static void Describe(TypeOf<TwitchDevLivePanel>& type);

    void SetSpeechBubbleVisible(bool visible) { SpeechBubble->SetActive(visible); }
    /// Not before the program starts anew does it come back.
    void OnDismissButtonPressed();
};

/// The place on the title screen where that badge appears.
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
