#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

/// Fires when the LevelLoader on the same object has loaded its level, on every peer separately.
class LevelLoaderFinishedTrigger : public LevelEditorBaseTrigger
{
public:
    void DispatchTheTrigger() { triggerAllReceiversAndEnemies(true); }
};

} // namespace tarnwick
