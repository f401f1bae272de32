#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class SocialButtonPanel;
class SocialTabPopout;

/// One tab of the community row.
class SocialTabButton : public Component
{
public:
    Ref<SocialTabPopout> PopoutToShow;
    /// True if the tab must not be picked at random when the title screen opens.
    bool DontSelectOnStartup = false;
    /// Shown while the tab's popout is open. Optional.
    Ref<Object> SelectedMark;

    static void Describe(TypeOf<SocialTabButton>& type);

    void Initialize(SocialButtonPanel& panel);
    void OnButtonClick();
    void Hide() { Self().SetActive(false); }
    void SetWantsToBeShownFirst() { _wantsToBeShownFirst = true; }
    bool WantsToBeShownFirst() const { return _wantsToBeShownFirst; }
    bool CanShowPanelOnStartup() const { return !DontSelectOnStartup && Self().IsActiveSelf(); }

private:
    Ref<SocialButtonPanel> _panel;
    bool _wantsToBeShownFirst = false;
};

} // namespace tarnwick
