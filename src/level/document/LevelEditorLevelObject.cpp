/*
 * Turns placed objects into the records that a level stores, and applies such records to objects
 * again. Saving starts at the root, whose SerializeFrom adds one child record for each
 * ObjectPlacedInLevel found below it. Loading calls DeserializeInto for one record and an object
 * that the caller has already placed. In between, a record holds the object's inspector values in
 * five lists by type, which SetValues fills and GetValues joins.
 */
#include "level/document/LevelEditorLevelObject.h"
#include "level/objects/ObjectPlacedInLevel.h"

namespace tarnwick
{

namespace
{
// Picks the values whose dynamic type is V; a null pointer fails the cast and is left out. The
// list is present afterwards even if nothing matched.
template <class V>
void keepOfKind(const CustomInspectorValues& all, LevelEditorLevelObject::Values<V>& list)
{
    // This also empties a list from an earlier save, so a record that is used again does not
    // collect values twice.
    list.emplace();
    for (const auto& value : all)
        if (auto ofKind = std::dynamic_pointer_cast<V>(value))
            list->push_back(std::move(ofKind));
}

// Gives each pointer in the list a new value of its own. An absent list stays absent, and a
// present one must hold no null pointers, which keepOfKind ensures.
template <class V>
void copyEach(LevelEditorLevelObject::Values<V>& list)
{
    if (list)
        for (auto& value : *list)
            value = std::make_shared<V>(*value);
}

template <class V>
void appendValues(CustomInspectorValues& all, const LevelEditorLevelObject::Values<V>& list)
{
    if (list)
        std::ranges::copy_if(*list, std::back_inserter(all), [](const auto& value) { return value != nullptr; });
}
} // namespace

void LevelEditorTransform::Describe(TypeOf<LevelEditorTransform>& type)
{
    type.Field("Position", &LevelEditorTransform::Position);
    type.Field("Rotation", &LevelEditorTransform::Rotation);
    type.Field("Scale", &LevelEditorTransform::Scale);
    type.AfterReading(&LevelEditorTransform::checkRead);
}

// Runs after the fields have been read, and throws if a number is out of range.
void LevelEditorTransform::checkRead()
{
    auto check = [](std::span<const float> numbers, float most, const char* what)
    {
        // The comparison is negated so that NaN, which compares false with everything, is rejected
        // together with infinity.
        for (float number : numbers)
            if (!(std::abs(number) <= most))
                throw std::invalid_argument(std::string("no ") + what + " holds " + FloatText(number));
    };
    check(Position, Farthest, "position");
    check(Rotation, 10, "rotation");
    check(Scale, Farthest, "scale");
    // A quaternion that is not of unit length would also scale the object.
    const Quaternion turn(Rotation[0], Rotation[1], Rotation[2], Rotation[3]);
    // Example: (0, 0, 0, 2) has length 2 and becomes (0, 0, 0, 1). A length near 0 gives no
    // direction to divide by, so the rotation becomes the identity. Deviations up to 0.0001 are
    // left as they are.
    const float length = std::sqrt(Dot(turn, turn));
    if (length < 1e-3f)
        Rotation = {0, 0, 0, 1};
    else if (std::abs(length - 1) > 1e-4f)
        for (float& number : Rotation)
            number /= length;
}

// NaN is tested first because std::clamp would pass it on. A position of 250000 is stored as
// 100000, the most that checkRead accepts for a position.
void LevelEditorTransform::SerializeFrom(const Object& transform)
{
    const Vector3 place = transform.Position(), size = transform.LocalScale();
    const Quaternion turn = transform.Rotation();
    Position = {place.X, place.Y, place.Z};
    Rotation = {turn.X, turn.Y, turn.Z, turn.W};
    Scale = {size.X, size.Y, size.Z};
    // An object that was dragged too far away must not make the whole level unreadable.
    for (std::span<float> numbers : std::initializer_list<std::span<float>>{Position, Rotation, Scale})
        for (float& number : numbers)
            number = std::isnan(number) ? 0 : std::clamp(number, -Farthest, Farthest);
}

void LevelEditorTransform::DeserializeInto(Object& transform) const
{
    transform.SetPosition({Position[0], Position[1], Position[2]});
    transform.SetRotation({Rotation[0], Rotation[1], Rotation[2], Rotation[3]});
    transform.SetLocalScale({Scale[0], Scale[1], Scale[2]});
}

void LevelEditorLevelObject::Describe(TypeOf<LevelEditorLevelObject>& type)
{
    using Self = LevelEditorLevelObject;
    type.Field("Name", &Self::Name);
    type.Field("UniqueIndex", &Self::UniqueIndex).Range(-1e9, 1e9); // new indices continue from the highest one
    type.Field("LevelObjectEntry", &Self::LevelObjectEntry);
    type.Field("Transform", &Self::Transform);
    type.Field("CustomInspectorFloatValues", &Self::CustomInspectorFloatValues);
    type.Field("CustomInspectorIntValues", &Self::CustomInspectorIntValues);
    type.Field("CustomInspectorStringValues", &Self::CustomInspectorStringValues);
    type.Field("CustomInspectorBoolValues", &Self::CustomInspectorBoolValues);
    type.Field("CustomInspectorColorValues", &Self::CustomInspectorColorValues);
    // LevelReader searches the text for this name to find the objects, so the two must stay the
    // same.
    type.Field("Children", &Self::Children);
}

// A value of any other type than these five ends up in no list and is not stored.
void LevelEditorLevelObject::SetValues(const CustomInspectorValues& values)
{
    keepOfKind(values, CustomInspectorFloatValues);
    keepOfKind(values, CustomInspectorIntValues);
    keepOfKind(values, CustomInspectorStringValues);
    keepOfKind(values, CustomInspectorBoolValues);
    keepOfKind(values, CustomInspectorColorValues);
}

void LevelEditorLevelObject::KeepPresentValues()
{
    copyEach(CustomInspectorFloatValues);
    copyEach(CustomInspectorIntValues);
    copyEach(CustomInspectorStringValues);
    copyEach(CustomInspectorBoolValues);
    copyEach(CustomInspectorColorValues);
}

// The result is grouped by type, so the original order is lost: a bool followed by a float comes
// back as the float, then the bool.
CustomInspectorValues LevelEditorLevelObject::GetValues() const
{
    CustomInspectorValues all;
    appendValues(all, CustomInspectorFloatValues);
    appendValues(all, CustomInspectorIntValues);
    appendValues(all, CustomInspectorStringValues);
    appendValues(all, CustomInspectorBoolValues);
    appendValues(all, CustomInspectorColorValues);
    return all;
}

void LevelEditorLevelObject::SerializeFrom(ObjectPlacedInLevel& objectPlacedInLevel)
{
    LevelObjectEntry = objectPlacedInLevel.LevelObjectEntry;
    UniqueIndex = objectPlacedInLevel.UniqueIndex;
    SetValues(objectPlacedInLevel.GetCustomInspectorValues());
    SerializeFrom(objectPlacedInLevel.Self());
}

void LevelEditorLevelObject::SerializeFrom(Object& gameObject)
{
    Name = gameObject.Name;
    Transform.SerializeFrom(gameObject);
    Children.clear();
    serializeChildrenOf(gameObject);
}

// The comparison keeps an object from being recorded as its own child, which would make
// SerializeFrom call itself without end.
void LevelEditorLevelObject::serializeChildrenOf(Object& gameObject)
{
    for (ObjectPlacedInLevel* placed : gameObject.AllBelow<ObjectPlacedInLevel>(Look::Everywhere))
        if (&placed->Self() != &gameObject)
            Children.emplace_back().SerializeFrom(*placed);
}

// The index has to be set before OnUniqueIndexDeserialized reports it. GetValues passes the
// record's own shared values, not copies.
void LevelEditorLevelObject::DeserializeInto(ObjectPlacedInLevel& objectPlacedInLevel) const
{
    objectPlacedInLevel.Self().Name = Name;
    Transform.DeserializeInto(objectPlacedInLevel.Self());
    objectPlacedInLevel.UniqueIndex = UniqueIndex;
    objectPlacedInLevel.OnUniqueIndexDeserialized();
    objectPlacedInLevel.SetCustomInspectorValuesFromData(GetValues());
}

} // namespace tarnwick
