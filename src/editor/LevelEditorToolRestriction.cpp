/*
 * Decides whether a tool may be used on an object, from the list on its restriction component and
 * an optional override found from there. The static check starts at a clicked component and asks
 * about the active tool.
 */
#include "editor/LevelEditorToolRestriction.h"

namespace tarnwick
{

void LevelEditorToolRestriction::Describe(TypeOf<LevelEditorToolRestriction>& type)
{
    type.Field("DisallowedTools", &LevelEditorToolRestriction::DisallowedTools);
}

bool LevelEditorToolRestriction::IsToolRestricted(LevelEditorToolType toolType) const
{
    const LevelEditorToolRestrictionOverride* exception = Find<LevelEditorToolRestrictionOverride>();
    // The override wins over the list: if Rotate is disallowed but AllowCustomRotation is set,
    // rotation is unrestricted, while a disallowed Move stays restricted.
    return !(exception && exception->AllowsType(toolType)) && std::ranges::count(DisallowedTools, toolType) > 0;
}

bool LevelEditorToolRestriction::CurrentToolIsRestricted() const
{
    return IsToolRestricted(LevelEditorToolManager::Instance()->GetActiveToolType());
}

bool LevelEditorToolRestriction::ObjectRestrictedWithCurrentTool(const Component& objectClicked)
{
    const LevelEditorToolRestriction* restriction = objectClicked.Find<LevelEditorToolRestriction>();
    // Objects without a restriction component accept every tool.
    return restriction && restriction->CurrentToolIsRestricted();
}

void LevelEditorToolRestrictionOverride::Describe(TypeOf<LevelEditorToolRestrictionOverride>& type)
{
    type.Field("AllowCustomRotation", &LevelEditorToolRestrictionOverride::AllowCustomRotation).IncludeInLevelEditor();
    type.Field("AllowXZRotation", &LevelEditorToolRestrictionOverride::AllowXZRotation).IncludeInLevelEditor();
}

} // namespace tarnwick
