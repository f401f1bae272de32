/*
 * Keeps settings in a map in memory and mirrors them in a text file with one tab-separated line
 * per entry. The constructor parses the file once; after that, lookups and changes touch just the
 * map. Real changes raise `_changed`, and Flush rewrites the whole file if it is raised.
 */
#include "engine/base/Preferences.h"
#include "engine/base/Files.h"
#include "engine/base/Text.h"
#include <stdexcept>

namespace tarnwick
{

namespace
{

// Each line holds a kind, a name and a value, separated by tabs. A backslash escapes characters that would break the
// line.
std::string written(std::string_view text)
{
    // Backslashes go first. Done last, this would double the ones just added for line breaks and
    // tabs, and `read` would return a backslash and an n instead of a line break.
    return Replace(Replace(Replace(text, "\\", "\\\\"), "\n", "\\n"), "\t", "\\t");
}

std::string read(std::string_view text)
{
    std::string result;
    for (size_t i = 0; i < text.size(); ++i)
    {
        // A lone backslash at the very end has nothing to escape and is kept.
        bool escaped = text[i] == '\\' && i + 1 < text.size();
        char c = escaped ? text[++i] : text[i];
        result += !escaped ? c : c == 'n' ? '\n' : c == 't' ? '\t' : c;
    }
    return result;
}

} // namespace

Preferences::Preferences(std::string path) : _path(std::move(path))
{
    std::string text;
    try
    {
        text = Files::ReadText(_path);
    }
    catch (const std::runtime_error&) // a broken file must not keep the game from starting
    {
    }
    // Fills the map directly instead of through `set`, so that loading does not count as a change.
    // If a name occurs twice, the last valid line wins.
    for (const std::string& line : Split(text, '\n'))
    {
        auto parts = Split(line, '\t');
        if (parts.size() != 3)
            continue;
        if (parts[0] == "text")
            _values[read(parts[1])] = read(parts[2]);
        else if (auto number = ToInt(parts[2]); number && parts[0] == "int")
            _values[read(parts[1])] = *number;
    }
}

int Preferences::Int(const std::string& name, int otherwise) const
{
    auto found = _values.find(name);
    // A text under this name gives `otherwise` too: after Set("volume", "7"), Int("volume", 3)
    // returns 3, although Has returns true.
    const int* value = found == _values.end() ? nullptr : std::get_if<int>(&found->second);
    return value ? *value : otherwise;
}

std::string Preferences::Text(const std::string& name, const std::string& otherwise) const
{
    auto found = _values.find(name);
    const std::string* value = found == _values.end() ? nullptr : std::get_if<std::string>(&found->second);
    return value ? *value : otherwise;
}

bool Preferences::Has(const std::string& name) const { return _values.contains(name); }

void Preferences::Set(const std::string& name, int value) { set(name, value); }

void Preferences::Set(const std::string& name, std::string value) { set(name, std::move(value)); }

void Preferences::Delete(const std::string& name) { _changed |= _values.erase(name) > 0; }

void Preferences::DeleteAll()
{
    _changed |= !_values.empty();
    _values.clear();
}

void Preferences::Flush()
{
    if (!_changed)
        return;
    std::string text;
    for (const auto& [name, value] : _values)
    {
        const int* number = std::get_if<int>(&value);
        text += Format("{0}\t{1}\t{2}\n", number ? "int" : "text", written(name),
                       number ? ToText(*number) : written(std::get<std::string>(value)));
    }
    Files::SaveText(_path, text);
    // Not reached if saving throws, so the next Flush tries again.
    _changed = false;
}

void Preferences::set(const std::string& name, Value value)
{
    auto found = _values.find(name);
    // The kind counts as well: replacing the number 5 by the text "5" is a change.
    if (found != _values.end() && found->second == value)
        return;
    _values[name] = std::move(value);
    _changed = true;
}

} // namespace tarnwick
