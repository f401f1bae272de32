#pragma once
#include "engine/describe/Record.h"
#include <span>

namespace tarnwick
{

/// Records that are stored together in one JSON text, because consoles have no separate files for them. They are kept
/// in memory and found by their data names, which are file names on other platforms. DataRepository decides when to
/// write the text.
class DataContainer
{
public:
    /// A member of the JSON text.
    struct Property
    {
        std::string_view Name;
        /// The data name of its record. If the member holds many records, the prefixes of their data names.
        std::vector<std::string_view> DataNames;
        bool HoldsMany = false;
    };

    DataContainer(std::span<const Property> properties, RecordStyle style);

    /// The format in which its records are written.
    const RecordStyle Style;

    bool HasPlaceFor(std::string_view dataName) const { return propertyOf(dataName); }
    /// Returns null if there is no such record.
    const Node* Find(std::string_view dataName) const;
    void Set(std::string_view dataName, Node record);

    std::string ToJson() const { return WriteJson(_records, true); }
    /// Loads the records from such a text. If the text is invalid, throws DataError and changes nothing.
    void ReadJson(const std::string& json);
    /// Set by every change. The code that stores the text clears it.
    bool IsChanged = false;

private:
    const Property* propertyOf(std::string_view dataName) const;

    std::span<const Property> _properties;
    /// Structured as in the text.
    Node _records;
};

/// Everything except levels.
struct SaveDataContainer : DataContainer
{
    SaveDataContainer();
};

/// Downloaded levels, by data name.
struct LevelDataContainer : DataContainer
{
    static constexpr const char* DataContainerLabel = "levelData";
    LevelDataContainer();
};

} // namespace tarnwick
