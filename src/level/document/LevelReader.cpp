/*
 * Cuts the text of a level into its objects, so that each call of Advance parses only one. The
 * constructor looks for the list of objects; if there is none, the first Advance parses the whole
 * text. After the last object, one more call parses what surrounds the list and moves the
 * collected objects into the result. The scanning methods share the cursor _next, and _line
 * follows it from object to object for error messages.
 */
#include "level/document/LevelReader.h"
#include "engine/world/App.h"

namespace tarnwick
{

LevelReader::LevelReader(std::string_view text, std::string source)
    : _text(text), _source(source.empty() ? "level" : std::move(source))
{
    if (!findList()) // everything is read at once
    {
        // The search may have moved this. As _list is still 0, Advance then takes the whole text
        // as the rest.
        _next = 0;
        return;
    }
    _list = _next;
    _firstLine = _line = 1 + static_cast<int>(std::ranges::count(_text.substr(0, _list), '\n'));
    // Looks ahead only to recognise an empty list. Going back afterwards leaves the line breaks
    // before the first object to Advance, which counts them.
    _isListDone = skipBlanks() == ']';
    _next = _list;
}

bool LevelReader::findList()
{
    _next = _text.starts_with("\xEF\xBB\xBF") ? 3 : 0;
    if (!enter("RootLevelObject") || !enter("Children"))
        return false;
    // The list may also be wrapped in a record, as its member "$values".
    if (skipBlanks() == '{' && !enter("$values"))
        return false;
    if (skipBlanks() != '[')
        return false;
    ++_next;
    return true;
}

/// Moves from a record to the value of one of its members.
bool LevelReader::enter(std::string_view member)
{
    if (skipBlanks() != '{')
        return false;
    do
    {
        ++_next;
        // The closing quote is compared too, so "ChildrenCount" is not taken for "Children".
        if (skipBlanks() == '"' && _text.substr(_next + 1).starts_with(member) &&
            _text.substr(_next + 1 + member.size()).starts_with('"'))
        {
            _next += member.size() + 2;
            if (skipBlanks() != ':')
                return false;
            ++_next;
            return true;
        }
        // Skips name, colon and value together, since only a comma or closing bracket at this
        // level stops it.
        skipValue();
    } while (_next < _text.size() && _text[_next] == ',');
    return false;
}

/// Returns the next character that matters, or 0 at the end.
char LevelReader::skipBlanks()
{
    for (; _next < _text.size(); ++_next)
        if (_text[_next] == '/')
            skipComment();
        else if (constexpr std::string_view blanks = " \t\r\n"; blanks.find(_text[_next]) == blanks.npos)
            return _text[_next];
    return 0;
}

/// Moves to its last character.
void LevelReader::skipComment()
{
    const bool isLong = _text.substr(_next).starts_with("/*");
    const size_t end = isLong ? _text.find("*/", _next + 2) : _text.find('\n', _next);
    _next = end == std::string_view::npos ? _text.size() - 1 : end + isLong;
}

/// Moves to the comma or bracket that follows.
void LevelReader::skipValue()
{
    for (int depth = 0; _next < _text.size(); ++_next)
        switch (_text[_next])
        {
        case '"':
            // A backslash skips the character after it, so an escaped quote does not end the
            // string. Brackets and commas inside strings are not counted.
            while (++_next < _text.size() && _text[_next] != '"')
                _next += _text[_next] == '\\';
            break;
        case '/':
            skipComment();
            break;
        case '{':
        case '[':
            // Opening brackets and nested commas approximate the number of values:
            // {"a":1,"b":[2,3]} counts as 4.
            ++_values, ++depth;
            break;
        case ',':
            if (depth == 0)
                return;
            ++_values;
            break;
        case '}':
        case ']':
            if (depth == 0)
                return;
            --depth;
            break;
        default:
            break;
        }
    // An unclosed string can leave the cursor beyond the end, where substr would throw.
    _next = _text.size();
}

void LevelReader::read(std::string_view object)
{
    try
    {
        ReadRecord(App::Current().Types, object, _objects.emplace_back(), {}, _source);
    }
    catch (const DataError& error) // its line counts from the beginning of the object
    {
        const std::string place = _source + ":" + std::to_string(error.Line) + ": ", what = error.what();
        throw DataError(_source, _line + error.Line - 1, what.starts_with(place) ? what.substr(place.size()) : what);
    }
}

void LevelReader::Advance()
{
    if (_list > 0 && !_isListDone)
    {
        const size_t begin = _next;
        skipValue();
        const std::string_view object = _text.substr(begin, _next - begin);
        // _values adds up over all objects, because the parser sees them only one at a time.
        if (_values > ParseLimits().Values)
            throw DataError(_source, _line, "it has too many values");
        read(object);
        _amounts.Count(_objects.back().LevelObjectEntry.get());
        if (const std::string excess = _amounts.Excess(); !excess.empty())
            throw DataError(_source, _line, "it has " + excess);
        _line += static_cast<int>(std::ranges::count(object, '\n'));
        _isListDone = !_text.substr(_next).starts_with(',');
        // A comma is passed, but the closing bracket stays, as the rest of the text needs it.
        _next += !_isListDone;
        return;
    }
    // Without the objects, but with their lines, so that messages name the right one.
    std::string rest(_text.substr(0, _list));
    rest.append(static_cast<size_t>(_line - _firstLine), '\n').append(_text.substr(_next));
    ReadRecord(App::Current().Types, rest, _level, {}, _source);
    if (!_level)
        throw DataError(_source, 1, "it is empty");
    if (!_objects.empty())
    {
        if (!_level->RootLevelObject || !_level->RootLevelObject->Children.empty())
            throw DataError(_source, 1, "it has two lists of objects");
        _level->RootLevelObject->Children = std::move(_objects);
    }
    _isDone = true;
}

} // namespace tarnwick
