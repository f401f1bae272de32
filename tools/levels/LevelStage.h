#pragma once
#include "engine/app/TestApp.h"
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

/// The whole game in a session, with no player and no level of its own: for looking at a level, or trying one out.
/// Errors are collected and stop nothing.
class LevelStage : public TestApp
{
public:
    explicit LevelStage(EngineOptions options = {});

    /// Takes the place of the one before; it starts in the next frame. The answer is its root.
    Object& Stand(std::shared_ptr<const LevelEditorLevelData> level);
    /// An empty root in place of the level before.
    Object& Clear();
};

} // namespace tarnwick
