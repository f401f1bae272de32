/*
 * Lets objects describe their own layout while they are constructed, and guards assignments to
 * their properties. Make or Command::open leaves a type in `making`, and the constructor of
 * SchemaObject takes it. Each property then claims the next index and, while the type is open,
 * adds its description there. Later, a property finds its object through its stored offset, asks
 * it for permission to write, and reports changes to it.
 */
#include "engine/session/Properties.h"
#include "engine/base/Text.h"
#include "engine/session/Schema.h"
#include "engine/world/App.h"

namespace tarnwick
{

namespace
{
/// The type of the object that is being created. The constructor takes it from here, so that declarations stay short.
thread_local SchemaType* making = nullptr;

std::string signedText(float value) { return (value < 0 ? "" : "+") + ToText(value); }

void warnOfRange(std::string_view name, const char* axis, const std::string& lowest, const std::string& highest)
{
    std::string text = axis ? "Axis '" + std::string(axis) + "' of property '" : "Property '";
    TheLog().Warning(text + std::string(name) +
                     "' is being set to a value larger than the compression settings, it will be clamped to [" +
                     lowest + ", " + highest + "]");
}
} // namespace

// Taking the type also clears `making`, so an object constructed without a schema finds null and
// throws.
SchemaObject::SchemaObject() : _type(std::exchange(making, nullptr))
{
    if (!_type)
        throw std::logic_error("only a schema can create events, states and commands");
}

SchemaObject::~SchemaObject() = default;

std::string SchemaObject::Printed() const
{
    std::string text = "[" + std::string(_type->Name);
    for (size_t i = 0; i < _type->Properties.size(); ++i)
        text.append(" ").append(_type->Properties[i].Name).append("=").append(_type->Print(*this, static_cast<int>(i)));
    return text + "]";
}

std::unique_ptr<SchemaObject> SchemaType::Make()
{
    making = this;
    return std::unique_ptr<SchemaObject>(_make());
}

// The part must be the next SchemaObject constructed on this thread, because whichever comes first
// takes the type.
void Command::open(int part) const { making = Type()._schema->Find(part); }

// Runs before the value in the derived class is constructed, so only its address may be used here.
Property::Property(SchemaObject* owner, const char* name, const Sent& how, const Made& made)
{
    char* start = reinterpret_cast<char*>(owner);
    // Every element takes an index of its own: after one Int and an array of four, the next
    // property gets index 5.
    _index = owner->_declared;
    _place = static_cast<uint16_t>(reinterpret_cast<char*>(this) - start);
    owner->_declared = static_cast<uint16_t>(_index + made.Count);
    if (!owner->_type->_isOpen)
        return;
    auto offset = static_cast<uint32_t>(static_cast<char*>(made.Value) - start);
    for (int i = 0; i < made.Count; ++i)
        owner->_type->Properties.push_back({name, made.Kind, how, made.IsUtf8, made.Count > 1,
                                            offset + static_cast<uint32_t>(i * static_cast<int>(sizeof(int32_t))),
                                            _place, made.TokenClass, made.TokenName});
}

SchemaObject& Property::owner() const
{
    // Reverses the subtraction in the constructor. This holds because a property can't be copied
    // or moved out of its object.
    return *reinterpret_cast<SchemaObject*>(reinterpret_cast<char*>(const_cast<Property*>(this)) - _place);
}

State& Property::state() const
{
    // Must come before the cast, which is undefined for any other kind of object.
    if (owner().Type().Kind != SchemaKind::State)
        throw std::logic_error(std::string(owner().Type().Name) + " is not a state: its properties have no callbacks");
    return static_cast<State&>(owner());
}

void Property::AddCallback(Callback<> callback) { state().AddCallback(_index, std::move(callback)); }
void Property::RemoveCallback(const Callback<>& callback) { state().RemoveCallback(_index, callback); }

bool Property::mayWrite(int element) const
{
    return static_cast<const SchemaObject&>(owner()).mayWrite(_index + element);
}

void Property::wasChanged(int element) const { owner().wasChanged(_index + element); }

int32_t Property::kept(int32_t value) const
{
    const PropertyInfo& info = owner()._type->Properties[_index];
    auto lowest = static_cast<int32_t>(info.How.Lowest), highest = static_cast<int32_t>(info.How.Highest);
    if (!info.How.IsRanged || (value >= lowest && value <= highest))
        return value;
    warnOfRange(info.Name, nullptr, signedText(info.How.Lowest), signedText(info.How.Highest));
    return std::clamp(value, lowest, highest);
}

float Property::kept(float value, const char* axis) const
{
    const PropertyInfo& info = owner()._type->Properties[_index];
    // NaN fails both comparisons, so a ranged property never stores it.
    if (!info.How.IsRanged || (value >= info.How.Lowest && value <= info.How.Highest))
        return value;
    warnOfRange(info.Name, axis, signedText(info.How.Lowest) + "f", signedText(info.How.Highest) + "f");
    return value > info.How.Highest ? info.How.Highest : info.How.Lowest; // also for NaN
}

BoolProperty& BoolProperty::operator=(bool value)
{
    // Permission is asked first, so a forbidden write is reported even if the value is the same.
    if (mayWrite() && _value != value)
        _value = value, wasChanged();
    return *this;
}

IntProperty& IntProperty::operator=(int32_t value)
{
    if (!mayWrite())
        return *this;
    // Clamped before the comparison: with a range of 0 to 10, writing 15 and then 20 warns twice
    // but counts as one change at most.
    value = kept(value);
    if (_value != value)
        _value = value, wasChanged();
    return *this;
}

FloatProperty& FloatProperty::operator=(float value)
{
    if (!mayWrite())
        return *this;
    value = kept(value);
    if (_value != value)
        _value = value, wasChanged();
    return *this;
}

TextProperty& TextProperty::operator=(std::string value)
{
    if (mayWrite() && _value != value)
        _value = std::move(value), wasChanged();
    return *this;
}

VectorProperty& VectorProperty::operator=(const Vector3& value)
{
    if (!mayWrite())
        return *this;
    Vector3 now{kept(value.X, "x"), kept(value.Y, "y"), kept(value.Z, "z")};
    _value = now;
    // Changes count from a distance of about 0.00001. With steps of 0.000004 along one axis, the
    // third is the first to count, as _told stays behind until then. The negation makes NaN count
    // as a change.
    if (!(SquaredDistance(now, _told) < 1e-10f))
        _told = now, wasChanged();
    return *this;
}

RotationProperty& RotationProperty::operator=(const Quaternion& value)
{
    if (!mayWrite())
        return *this;
    _value = value;
    // For unit quaternions, the dot product is the cosine of half the angle between them, so turns
    // of more than about 0.16 degrees count. A quaternion with all signs flipped also counts,
    // although it is the same rotation.
    if (!(Dot(value, _told) > 0.999999f))
        _told = value, wasChanged();
    return *this;
}

IdProperty& IdProperty::operator=(NetworkId value)
{
    if (mayWrite() && _value != value)
        _value = value, wasChanged();
    return *this;
}

PlaceProperty::PlaceProperty(SchemaObject* owner, const char* name, const Sent& how)
    : Property(owner, name, how, {PropertyKind::Place, this}), _object(std::make_unique<Ref<Living>>())
{
}

PlaceProperty::~PlaceProperty() = default;

void PlaceProperty::Bind(Object* object) { *_object = static_cast<Living*>(object); }

// The cast is valid only while _object refers to an Object, which is all that Bind accepts.
Object* PlaceProperty::Bound() const { return static_cast<Object*>(_object->Get()); }

} // namespace tarnwick
