#pragma once
#include "level/document/LevelEditorLevelData.h"

namespace tarnwick
{

/// The size from which a text is that of thousands of objects. Its level needs so much memory that what was freed
/// before is returned to the system first.
constexpr size_t LargeLevelText = 16 << 20;

/// Reads the text of a level one object at a time. Reading everything at once would take longer than a frame, and ten
/// times as much memory as the text.
class LevelReader
{
public:
    /// The text must outlive the reader. `source` names it in error messages.
    explicit LevelReader(std::string_view text, std::string source = "level");

    bool IsDone() const { return _isDone; }
    /// Reads the next object, or the rest of the text. Throws DataError if the text is not a level.
    void Advance();
    /// Null until IsDone.
    const std::shared_ptr<LevelEditorLevelData>& Level() const { return _level; }

private:
    // To find the objects. Mistakes in the text are left to the parser, which names their line.
    bool findList();
    bool enter(std::string_view member);
    char skipBlanks();
    void skipComment();
    void skipValue();
    void read(std::string_view object);

    const std::string_view _text;
    const std::string _source;
    /// The offset where the list of objects begins, or 0 if there is none, and that of the next object.
    size_t _list = 0, _next = 0;
    bool _isListDone = false;
    int _values = 0;
    /// Where the list begins, and where the next object does.
    int _firstLine = 1, _line = 1;
    std::vector<LevelEditorLevelObject> _objects;
    LevelEditorLevelData::Amounts _amounts;
    std::shared_ptr<LevelEditorLevelData> _level;
    bool _isDone = false;
};

} // namespace tarnwick
