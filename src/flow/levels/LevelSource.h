#pragma once
#include "engine/world/Routine.h"
#include "flow/LevelDescription.h"
#include <optional>

namespace tarnwick
{

class Object;
struct LevelEditorLevelData;

/// What a level is built from: either a document from any source, or a template.
struct LevelSource
{
    /// The folder of the level templates.
    static constexpr std::string_view TemplateFolder = "levels/templates/";

    std::shared_ptr<const LevelEditorLevelData> Document;
    const Object* Template = nullptr;
    /// Which difficulty to play. Only set for challenges, whose files define it themselves.
    std::optional<int> DifficultyIndex;

    /// If the level cannot be read, logs a warning and returns a source without document and template. This is not an
    /// error, because the run can continue in another level.
    static LevelSource Of(const LevelDescription& level);
    /// The same, over several frames if `isAsync` is true.
    static Routine Read(const LevelDescription& level, bool isAsync, LevelSource& source);
    /// Makes the next `Read` of this level return this source, which has just been read. Any other `Read` drops it.
    static void KeepForNextRead(const LevelDescription& level, LevelSource source);
    static bool IsTemplate(const LevelDescription& level);
    bool IsThere() const { return Document || Template; }
};

} // namespace tarnwick
