#pragma once

namespace tarnwick
{

/// What the ground asks about the game that is being played. Before the gameplay scene nobody answers, and no game is.
class GameRules
{
public:
    virtual ~GameRules() = default;
    virtual bool IsInEditorMode() const = 0;
    virtual bool TimeScaleChangesAllowed() const = 0;
    virtual bool UseChapter3CombatMusic() const = 0;
    virtual bool ShouldUpdateVoxelMeshes() const = 0;
};

} // namespace tarnwick
