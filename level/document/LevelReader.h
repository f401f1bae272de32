#pragma once
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

/// Reads the text of a level one object at a time. Reading everything at once would take longer than a frame, and ten
/// times as much memory as the text. Text that the game did not write itself, such as that of people and tests, is read
/// in one go.
class LevelReader
{
public:
    /// `source` names the text in error messages.
    explicit LevelReader(std::string text, std::string source = "level");

    bool IsDone() const { return _isDone; }
    /// Reads the next object, or the rest of the text. Throws DataError if the text is not a level.
    void Advance();
    /// Null until IsDone.
    const std::shared_ptr<LevelEditorLevelData>& Level() const { return _level; }

private:
    size_t endOfObject();

    const std::string _text, _source;
    /// The offset where the list of objects begins, and that of the next object.
    size_t _list = 0, _next = 0;
    int _values = 0;
    std::vector<LevelEditorLevelObject> _objects;
    LevelEditorLevelData::Amounts _amounts;
    std::shared_ptr<LevelEditorLevelData> _level;
    bool _isDone = false;
};

} // namespace tarnwick
