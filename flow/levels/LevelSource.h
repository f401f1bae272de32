#pragma once
#include "flow/LevelDescription.h"
#include <optional>

namespace tarnwick
{

class Object;
struct LevelEditorLevelData;

/// What a level is built of: a document, wherever that lies, or a template.
struct LevelSource
{
    /// Templates of levels lie there.
    static constexpr std::string_view TemplateFolder = "levels/templates/";

    std::shared_ptr<const LevelEditorLevelData> Document;
    const Object* Template = nullptr;
    /// The files of challenges say themselves which difficulty is played.
    std::optional<int> DifficultyIndex;

    /// Has neither where it cannot be read; a warning says so. That is no error, for the run may go on in another
    /// level.
    static LevelSource Of(const LevelDescription& level);
    /// The same, over several frames if asked to.
    static Routine Read(const LevelDescription& level, bool isAsync, LevelSource& source);
    static bool IsTemplate(const LevelDescription& level);
    bool IsThere() const { return Document || Template; }
};

} // namespace tarnwick
