#pragma once
#include <map>
#include <string>
#include <variant>

namespace tarnwick
{

/// Small settings that are kept between runs: whole numbers and texts by name, in one file. Do not store progress here,
/// which has save files, and never passwords or tokens: anyone can read the file.
class Preferences
{
public:
    /// Reads the file. A missing or unreadable file counts as empty, and broken lines are skipped.
    explicit Preferences(std::string path);

    bool Has(const std::string& name) const;
    /// Returns `otherwise` if there is no whole number with that name.
    int Int(const std::string& name, int otherwise = 0) const;
    std::string Text(const std::string& name, const std::string& otherwise = "") const;
    void Set(const std::string& name, int value);
    void Set(const std::string& name, std::string value);
    void Delete(const std::string& name);
    void DeleteAll();

    /// Writes all changes since the last call to disk; without it, they are lost. Cheap if nothing has changed.
    void Flush();

private:
    using Value = std::variant<int, std::string>;

    void set(const std::string& name, Value value);

    std::string _path;
    std::map<std::string, Value> _values;
    bool _changed = false;
};

} // namespace tarnwick
