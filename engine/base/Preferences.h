#pragma once
#include <map>
#include <string>
#include <variant>

namespace tarnwick
{

/// Small choices that outlast the program: whole numbers and texts by name, in one file. Not for progress, which has
/// save files, and never for passwords or tokens: anyone can read the file.
class Preferences
{
public:
    /// Reads the file; one that is missing or cannot be opened holds nothing, and broken lines are left out.
    explicit Preferences(std::string path);

    bool Has(const std::string& name) const;
    /// `otherwise` when there is no whole number of that name.
    int Int(const std::string& name, int otherwise = 0) const;
    std::string Text(const std::string& name, const std::string& otherwise = "") const;
    void Set(const std::string& name, int value);
    void Set(const std::string& name, std::string value);
    void Delete(const std::string& name);
    void DeleteAll();

    /// Writes what has changed since the last time. Cheap to call when nothing has; changes are lost without it.
    void Flush();

private:
    using Value = std::variant<int, std::string>;

    void set(const std::string& name, Value value);

    std::string _path;
    std::map<std::string, Value> _values;
    bool _changed = false;
};

} // namespace tarnwick
