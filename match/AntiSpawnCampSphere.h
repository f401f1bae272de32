#pragma once
#include "core/foundation/Unfinished.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The shield round a spawn point of a match. Shots do not get through.
class AntiSpawnCampSphere : public Component
{
public:
    void SetVisible(bool /*visible*/) { NotYet(); }
};

} // namespace tarnwick
