#pragma once
#include "engine/base/Vector.h"
#include "ui/widgets/GamePanel.h"

namespace tarnwick
{

class TwitchBetPoolDisplayGroup;

/// A panel at the side of the screen that stands in a column with others, and makes way when those above it grow.
class TwitchSlidingSidePanel : public GamePanel
{
public:
    /// The column calls this. A panel without one stays where its template puts it.
    void SetGroupOwner(TwitchBetPoolDisplayGroup* group);
    /// From then on it glides to its places.
    bool HasHadInitialPositionSet() const { return _hasHadInitialPositionSet; }
    void SetInitialPosition(Vector2 anchoredPosition);

    /// Of what it lists; its heading has room in any case.
    virtual float GetHeightOfChildren() const { return 0; }
    /// By how much it stands aside, because what it shows is wide.
    virtual float GetXOffset() const { return 0; }

protected:
    /// To call when one of the two above has changed.
    void refreshGroupLayout() const;

private:
    Ref<TwitchBetPoolDisplayGroup> _groupOwner;
    bool _hasHadInitialPositionSet = false;
};

} // namespace tarnwick
