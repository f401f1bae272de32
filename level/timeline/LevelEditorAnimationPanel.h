#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Where the editor shows the tracks of an animation.
class LevelEditorAnimationPanel : public Component
{
public:
    void HideIfOpen() { NotYet(); }
};

} // namespace tarnwick
