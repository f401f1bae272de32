#pragma once
#include "editor/LevelEditorToolManager.h"

namespace tarnwick
{

/// Chooses a tool; that of the active one cannot be pressed.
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
