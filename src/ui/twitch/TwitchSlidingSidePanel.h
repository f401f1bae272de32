#pragma once
#include "engine/base/Vector.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class TwitchBetPoolDisplayGroup;

/// A panel in a column at the side of the screen. It moves when the panels above it grow.
class TwitchSlidingSidePanel : public GamePanel
{
public:
    /// Called by the column. A panel without a column stays where its template puts it.
    void SetGroupOwner(TwitchBetPoolDisplayGroup* group);
    /// Once this is true, the panel slides to new positions instead of jumping.
    bool HasHadInitialPositionSet() const { return _hasHadInitialPositionSet; }
    void SetInitialPosition(Vector2 anchoredPosition);

    /// Height of the content without the heading, for which there is always room.
    virtual float GetHeightOfChildren() const { return 0; }
    /// Horizontal offset for a panel that needs more room because its content is wide.
    virtual float GetXOffset() const { return 0; }

protected:
    /// Call this when one of the two values above has changed.
    void refreshGroupLayout() const;

private:
    Ref<TwitchBetPoolDisplayGroup> _groupOwner;
    bool _hasHadInitialPositionSet = false;
};

} // namespace tarnwick
