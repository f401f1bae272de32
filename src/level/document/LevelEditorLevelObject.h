#pragma once
#include "level/objects/CustomInspectorValue.h"
#include "level/objects/LevelObjectEntry.h"

namespace tarnwick
{

/// Position and rotation in the world, and the object's own scale.
struct LevelEditorTransform
{
    /// The largest absolute value that a level may contain.
    static constexpr float Farthest = 100000;

    std::array<float, 3> Position{};
    std::array<float, 4> Rotation{};
    std::array<float, 3> Scale{};

    static void Describe(TypeOf<LevelEditorTransform>& type);
    void SerializeFrom(const Object& transform);
    void DeserializeInto(Object& transform) const;

private:
    void checkRead();
};

/// One placed object as a level stores it, or the root that holds all of them.
struct LevelEditorLevelObject
{
    template <class V>
    using Values = std::optional<std::vector<std::shared_ptr<V>>>;

    std::string Name;
    int UniqueIndex = 0;
    /// Null for the root, which has no lists of values either.
    std::shared_ptr<tarnwick::LevelObjectEntry> LevelObjectEntry;
    LevelEditorTransform Transform;
    Values<CustomInspectorFloatValue> CustomInspectorFloatValues;
    Values<CustomInspectorIntValue> CustomInspectorIntValues;
    Values<CustomInspectorStringValue> CustomInspectorStringValues;
    Values<CustomInspectorBoolValue> CustomInspectorBoolValues;
    Values<CustomInspectorColorValue> CustomInspectorColorValues;
    /// Only the root's children become objects.
    std::vector<LevelEditorLevelObject> Children;

    static void Describe(TypeOf<LevelEditorLevelObject>& type);

    /// Shares the values with the object, so they keep changing with it until KeepPresentValues is called.
    void SerializeFrom(ObjectPlacedInLevel& objectPlacedInLevel);
    /// For the root.
    void SerializeFrom(Object& gameObject);
    /// Applies the stored data to an object that has just been created from this entry.
    void DeserializeInto(ObjectPlacedInLevel& objectPlacedInLevel) const;

    /// Replaces the values that it shares with an object by copies.
    void KeepPresentValues();
    /// Sorts them into the five lists.
    void SetValues(const CustomInspectorValues& values);
    /// The values of all five lists.
    CustomInspectorValues GetValues() const;

private:
    void serializeChildrenOf(Object& gameObject);
};

} // namespace tarnwick
