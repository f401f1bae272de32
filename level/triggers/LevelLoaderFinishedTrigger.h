#pragma once
#include "level/triggers/LevelEditorBaseTrigger.h"

namespace tarnwick
{

/// Fires when the LevelLoader on its object has brought its level, on every peer by itself.
class LevelLoaderFinishedTrigger : public LevelEditorBaseTrigger
{
public:
    void DispatchTheTrigger() { triggerAllReceiversAndEnemies(true); }
};

} // namespace tarnwick
