#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class SocialTabButton;

/// The panel that a tab of the community row opens.
class SocialTabPopout : public GamePanel
{
public:
    static void Describe(TypeOf<SocialTabPopout>& type) { type.Base<GamePanel>(); }

    /// Called when the title screen is shown.
    virtual void Initialize(SocialTabButton& button);
    virtual void Show() { Self().SetActive(true); }
    /// The tab is shown only if this is true.
    virtual bool HasContent() const { return true; }
    /// True if the content is worth showing the row for.
    virtual bool IsNews() const { return HasContent(); }

protected:
    Ref<SocialTabButton> _tabButton;
};

} // namespace tarnwick
