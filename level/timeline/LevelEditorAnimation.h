#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

class ObjectPlacedInLevel;

/// A placed object that moves others, key by key, on the server's clock.
class LevelEditorAnimation : public Component
{
public:
    bool HasTransformTracksForObject(const ObjectPlacedInLevel&) const
    {
        NotYet();
        return false;
    }
};

} // namespace tarnwick
