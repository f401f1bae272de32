#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The name of a template in the library, where that of its file will not do.
class LevelEditorRenameItem : public Component
{
public:
    std::string DisplayName;

    static void Describe(TypeOf<LevelEditorRenameItem>& type);
};

/// Lets a level's author name the object.
class LevelEditorRenameItemInEditor : public Component
{
public:
    std::string DisplayName;

    static void Describe(TypeOf<LevelEditorRenameItemInEditor>& type);
    void OnStarted() override;

private:
    void onValueChanged(const std::string& fieldName);
};

/// Tells a level's author, at the end of the inspector, what the object is for.
class LevelEditorComponentDescription : public Component
{
public:
    /// An id of the texts.
    std::string Description;

    static void Describe(TypeOf<LevelEditorComponentDescription>& type);
};

} // namespace tarnwick
