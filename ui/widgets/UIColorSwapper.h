#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// Gives an image or a text one of several colours.
class UIColorSwapper : public Component
{
public:
    void SetColorIndex(int /*colorIndex*/) { NotYet(); }
};

} // namespace tarnwick
