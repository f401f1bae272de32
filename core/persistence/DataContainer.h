#pragma once
#include "engine/describe/Record.h"
#include <span>

namespace tarnwick
{

/// Records that are stored together, as one text: consoles have no files for them. They are kept in memory and found by
/// the data names that are files elsewhere. DataRepository says when the text is written.
class DataContainer
{
public:
    /// A member of the text.
    struct Property
    {
        std::string_view Name;
        /// Where it holds many records, by their data names: how those names begin.
        std::vector<std::string_view> DataNames;
        bool HoldsMany = false;
    };

    DataContainer(std::span<const Property> properties, RecordStyle style);

    /// How its records are written.
    const RecordStyle Style;

    bool HasPlaceFor(std::string_view dataName) const { return propertyOf(dataName); }
    /// Null where there is none.
    const Node* Find(std::string_view dataName) const;
    void Set(std::string_view dataName, Node record);

    std::string ToJson() const { return WriteJson(_records, true); }
    /// Takes over what such a text holds. Throws DataError, and takes nothing, where it is none.
    void ReadJson(const std::string& json);
    /// Set by every change, and cleared by whoever stores the text.
    bool IsChanged = false;

private:
    const Property* propertyOf(std::string_view dataName) const;

    std::span<const Property> _properties;
    /// As they stand in the text.
    Node _records;
};

/// Everything but levels.
struct SaveDataContainer : DataContainer
{
    SaveDataContainer();
};

/// Levels that were fetched, by data name.
struct LevelDataContainer : DataContainer
{
    static constexpr const char* DataContainerLabel = "levelData";
    LevelDataContainer();
};

} // namespace tarnwick
