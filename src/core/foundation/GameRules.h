#pragma once

namespace tarnwick
{

/// What the ground layer needs to know about the current game. Before the gameplay scene there is no GameRules, and no
/// game.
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
