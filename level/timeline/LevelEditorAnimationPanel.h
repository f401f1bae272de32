#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Where the editor shows the tracks of an animation.
class LevelEditorAnimationPanel : public Component
{
public:
    void Initialize() { NotYet(); }
    void HideIfOpen() { NotYet(); }
    bool IsShowing() const
    {
        NotYet();
        return false;
    }
    float GetHeight() const
    {
        NotYet();
        return 0;
    }
};

} // namespace tarnwick
