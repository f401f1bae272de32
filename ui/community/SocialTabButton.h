#pragma once
#include "engine/world/App.h"

namespace tarnwick
{

class SocialButtonPanel;
class SocialTabPopout;

/// A tab of the community's row.
class SocialTabButton : public Component
{
public:
    Ref<SocialTabPopout> PopoutToShow;
    /// Never opened by chance.
    bool DontSelectOnStartup = false;
    /// Seen while its popout is open; may be none.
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
