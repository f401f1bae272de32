#include "level/document/LevelReader.h"
#include "engine/world/App.h"

namespace tarnwick
{

LevelReader::LevelReader(std::string_view text, std::string source) : _text(text), _source(std::move(source))
{
    // The format that LevelEditorLevelData::ToJson writes. Inside a string value, these quotation marks would be
    // escaped.
    constexpr std::string_view begin = R"({"$type":"LevelEditorLevelData, )", values = R"("$values":[)";
    const size_t children = _text.starts_with(begin) ? _text.find(R"("Children":{"$type":)") : std::string::npos;
    if (children != std::string::npos && (_list = _text.find(values, children)) != std::string::npos)
        _next = _list += values.size();
    else
        _list = 0;
}

size_t LevelReader::endOfObject()
{
    int depth = 0;
    for (size_t at = _next; at < _text.size(); ++at)
        switch (_text[at])
        {
        case '"':
            while (++at < _text.size() && _text[at] != '"')
                at += _text[at] == '\\';
            break;
        case '{':
        case '[':
            ++_values, ++depth;
            break;
        case ',':
            ++_values;
            break;
        case '}':
        case ']':
            if (--depth == 0)
                return at + 1;
            break;
        default:
            break;
        }
    throw DataError(_source, 1, "it ends in the middle of an object");
}

void LevelReader::Advance()
{
    Types& types = App::Current().Types;
    if (_list > 0 && _next < _text.size() && _text[_next] == '{')
    {
        const size_t end = endOfObject();
        if (_values > ParseLimits().Values)
            throw DataError(_source, 1, "it has too many values");
        ReadRecord(types, _text.substr(_next, end - _next), _objects.emplace_back(), {}, _source);
        _amounts.Count(_objects.back().LevelObjectEntry.get());
        if (const std::string excess = _amounts.Excess(); !excess.empty())
            throw DataError(_source, 1, "it has " + excess);
        _next = end + (end < _text.size() && _text[end] == ',');
        return;
    }
    ReadRecord(types, std::string(_text.substr(0, _list)).append(_text.substr(_next)), _level, {}, _source);
    if (!_level)
        throw DataError(_source, 1, "it is empty");
    if (_list > 0 && _level->RootLevelObject)
        _level->RootLevelObject->Children = std::move(_objects);
    _isDone = true;
}

} // namespace tarnwick
