#pragma once
#include "engine/app/TestApp.h"
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

/// The whole game in a session, without a player or a level of its own, for viewing or trying out a level. Errors are
/// collected and do not stop it.
class LevelStage : public TestApp
{
public:
    explicit LevelStage(EngineOptions options = {});

    /// Replaces the previous level and returns the root of the new one, which starts in the next frame.
    Object& Stand(std::shared_ptr<const LevelEditorLevelData> level);
    /// Replaces the level with an empty root.
    Object& Clear();
};

} // namespace tarnwick
