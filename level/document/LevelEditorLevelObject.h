#pragma once
#include "level/objects/CustomInspectorValue.h"
#include "level/objects/LevelObjectEntry.h"

namespace tarnwick
{

/// Place and turn in the world, and the object's own scale.
struct LevelEditorTransform
{
    /// No number of a level that is read lies further from zero.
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

/// One placed object as a level stores it, or the root that they hang on.
struct LevelEditorLevelObject
{
    template <class V>
    using Values = std::optional<std::vector<std::shared_ptr<V>>>;

    std::string Name;
    int UniqueIndex = 0;
    /// The root has none, and no lists of values.
    std::shared_ptr<tarnwick::LevelObjectEntry> LevelObjectEntry;
    LevelEditorTransform Transform;
    Values<CustomInspectorFloatValue> CustomInspectorFloatValues;
    Values<CustomInspectorIntValue> CustomInspectorIntValues;
    Values<CustomInspectorStringValue> CustomInspectorStringValues;
    Values<CustomInspectorBoolValue> CustomInspectorBoolValues;
    Values<CustomInspectorColorValue> CustomInspectorColorValues;
    /// Only those of the root become objects.
    std::vector<LevelEditorLevelObject> Children;

    static void Describe(TypeOf<LevelEditorLevelObject>& type);

    /// The values are the object's own, and go on changing with it.
    void SerializeFrom(ObjectPlacedInLevel& objectPlacedInLevel);
    /// For the root.
    void SerializeFrom(Object& gameObject);
    /// Into an object that was just made of this entry.
    void DeserializeInto(ObjectPlacedInLevel& objectPlacedInLevel) const;

    /// Sorts them into the five lists.
    void SetValues(const CustomInspectorValues& values);
    /// Of all five.
    CustomInspectorValues GetValues() const;

private:
    void serializeChildrenOf(Object& gameObject);
};

} // namespace tarnwick
