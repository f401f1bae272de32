#pragma once
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

/// Reads the text of a level object by object: all at once would take longer than a frame, and ten times the memory of
/// the text. Another text than the game writes, as people and tests may have, is read at once.
class LevelReader
{
public:
    /// Mistakes are told by the name of the source.
    explicit LevelReader(std::string text, std::string source = "level");

    bool IsDone() const { return _isDone; }
    /// Reads the next object, or the rest. Throws DataError for a text that is no level.
    void Advance();
    /// Once it is done.
    const std::shared_ptr<LevelEditorLevelData>& Level() const { return _level; }

private:
    size_t endOfObject();

    const std::string _text, _source;
    /// Where the list of objects begins, and where the next one does.
    size_t _list = 0, _next = 0;
    int _values = 0;
    std::vector<LevelEditorLevelObject> _objects;
    LevelEditorLevelData::Amounts _amounts;
    std::shared_ptr<LevelEditorLevelData> _level;
    bool _isDone = false;
};

} // namespace tarnwick
