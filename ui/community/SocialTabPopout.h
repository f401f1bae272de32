#pragma once
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class SocialTabButton;

/// What a tab of the community's row opens.
class SocialTabPopout : public GamePanel
{
public:
    static void Describe(TypeOf<SocialTabPopout>& type) { type.Base<GamePanel>(); }

    /// Each time the title screen is shown.
    virtual void Initialize(SocialTabButton& button);
    virtual void Show() { Self().SetActive(true); }
    /// Its tab shows only then.
    virtual bool HasContent() const { return true; }
    /// Whether that is worth a row on the title screen.
    virtual bool IsNews() const { return HasContent(); }

protected:
    Ref<SocialTabButton> _tabButton;
};

} // namespace tarnwick
