#pragma once
#include "editor/LevelEditorToolManager.h"

namespace tarnwick
{

/// Selects a tool. The button of the active tool is disabled.
class LevelEditorToolButton : public Component
{
public:
    LevelEditorToolType ToolType = LevelEditorToolType::DragFreely;

    static void Describe(TypeOf<LevelEditorToolButton>& type);
    void OnCreated() override;

private:
    void refresh();
    void onClicked() { LevelEditorToolManager::Instance()->SetActiveTool(ToolType); }
};

} // namespace tarnwick
