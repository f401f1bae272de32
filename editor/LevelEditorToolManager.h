#pragma once
#include "core/foundation/Singleton.h"
#include "core/foundation/Unfinished.h"

namespace tarnwick
{

enum class LevelEditorToolType : int
{
    DragFreely,
    Move,
    Scale,
    Rotate,
    Select
};

/// Knows the tool that the editor's pointer is.
class LevelEditorToolManager : public Singleton<LevelEditorToolManager>
{
public:
    LevelEditorToolType GetActiveToolType() const { return _toolType; }
    void SetActiveTool(LevelEditorToolType toolType)
    {
        NotYet(); // its handles
        _toolType = toolType;
    }
    bool IsMouseOverAnyTool() const
    {
        NotYet();
        return false;
    }
    /// Something is being dragged.
    bool IsAnyToolActive() const
    {
        NotYet();
        return false;
    }

private:
    LevelEditorToolType _toolType = LevelEditorToolType::DragFreely;
};

} // namespace tarnwick
