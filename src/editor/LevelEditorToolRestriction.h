#pragma once
#include "editor/LevelEditorToolManager.h"

namespace tarnwick
{

/// Sits on a placeable template and names the tools that make no sense for it.
class LevelEditorToolRestriction : public Component
{
public:
    std::vector<LevelEditorToolType> DisallowedTools;

    static void Describe(TypeOf<LevelEditorToolRestriction>& type);

    bool IsToolRestricted(LevelEditorToolType toolType) const;
    bool CurrentToolIsRestricted() const;
    static bool ObjectRestrictedWithCurrentTool(const Component& objectClicked);
};

/// Used together with a restriction: lets authors allow rotation anyway.
class LevelEditorToolRestrictionOverride : public Component
{
public:
    bool AllowCustomRotation = false, AllowXZRotation = false;

    static void Describe(TypeOf<LevelEditorToolRestrictionOverride>& type);

    bool AllowsType(LevelEditorToolType activeToolType) const
    {
        return activeToolType == LevelEditorToolType::Rotate && AllowCustomRotation;
    }
};

} // namespace tarnwick
