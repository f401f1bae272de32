#include "editor/tools/LevelEditorToolButton.h"
#include "core/foundation/GlobalEventManager.h"
#include "engine/ui/Button.h"

namespace tarnwick
{

void LevelEditorToolButton::Describe(TypeOf<LevelEditorToolButton>& type)
{
    type.Field("ToolType", &LevelEditorToolButton::ToolType);
}

void LevelEditorToolButton::OnCreated()
{
    Find<Button>()->Clicked.Add(this, &LevelEditorToolButton::onClicked);
    GlobalEventManager::Instance()->AddEventListener(GlobalEvents::LevelEditorToolChanged, this,
                                                     &LevelEditorToolButton::refresh);
    refresh();
}

void LevelEditorToolButton::refresh()
{
    Find<Button>()->Interactable = LevelEditorToolManager::Instance()->GetActiveToolType() != ToolType;
}

} // namespace tarnwick
