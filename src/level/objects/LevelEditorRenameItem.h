#pragma once
#include "engine/describe/TypeOf.h"
#include "engine/world/Component.h"

namespace tarnwick
{

/// The name of a template in the library, if the name of its file is unsuitable.
class LevelEditorRenameItem : public Component
{
public:
    std::string DisplayName;

    static void Describe(TypeOf<LevelEditorRenameItem>& type);
};

/// Lets the author of a level name the object.
class LevelEditorRenameItemInEditor : public Component
{
public:
    std::string DisplayName;

    static void Describe(TypeOf<LevelEditorRenameItemInEditor>& type);
    void OnStarted() override;

private:
    void onValueChanged(const std::string& fieldName);
};

/// Explains to the author of a level what the object is for, at the end of the inspector.
class LevelEditorComponentDescription : public Component
{
public:
    /// The id of a translated text.
    std::string Description;

    static void Describe(TypeOf<LevelEditorComponentDescription>& type);
};

} // namespace tarnwick
