#pragma once
#include "engine/base/Quaternion.h"
#include "engine/describe/EnumNames.h"
#include "engine/session/NetworkId.h"
#include "engine/world/Callback.h"
#include <array>
#include <memory>
#include <string>
#include <string_view>
#include <typeinfo>

namespace tarnwick
{

class Living;
class Object;
class SchemaObject;
class SchemaType;
class State;
class Token;

enum class PropertyKind : uint8_t
{
    Bool,
    Int,
    Float,
    Text,
    Vector,
    Rotation,
    Id,
    Token,
    Place
};

/// How a property is sent. The default is its full value.
struct Sent
{
    constexpr Sent() = default;
    /// Clamps the value to a range. Floats and vectors are sent in this many bits, rounded down to steps. Ints are
    /// still sent in full.
    constexpr Sent(int bits, float lowest, float highest, float step = 1)
        : Bits(static_cast<uint8_t>(bits)), IsRanged(true), Lowest(lowest), Highest(highest), Step(step)
    {
    }
    /// On other peers, the value moves smoothly instead of jumping, unless a position moves further than `snap` at
    /// once.
    constexpr Sent Smooth(float snap) const
    {
        Sent with = *this;
        with.IsSmooth = true, with.Snap = snap;
        return with;
    }
    /// An angle in degrees, smoothed along the shorter way.
    constexpr Sent Angle() const
    {
        Sent with = *this;
        with.IsAngle = true;
        return with;
    }
    /// 1 to 100. If not everything fits into a packet, higher priorities are sent first.
    constexpr Sent Priority(int priority) const
    {
        Sent with = *this;
        with.Urgency = static_cast<uint8_t>(priority < 1 ? 1 : priority > 100 ? 100 : priority);
        return with;
    }
    /// Sends the rotation of a transform, too.
    constexpr Sent WithRotation() const
    {
        Sent with = *this;
        with.HasRotation = true;
        return with;
    }

    uint8_t Bits = 32;
    uint8_t Urgency = 1;
    bool IsRanged = false, IsSmooth = false, IsAngle = false, HasRotation = false;
    float Lowest = 0, Highest = 0, Step = 1;
    float Snap = 0;
};

/// A value of an event, a state or a command that is sent over the network. Read it like a plain value, and write it by
/// assignment. An assignment checks whether this peer may write, clamps the value to its range with a warning, and
/// records the change. Only its object can create a property.
class Property
{
public:
    Property(const Property&) = delete;

    /// Only for properties of a state. The callback is called in the entity's next tick after the value has changed, on
    /// every peer, including the one that wrote it. On other peers, a smoothed property calls it in every tick in which
    /// it moves. It is removed when the entity is detached.
    void AddCallback(Callback<> callback);
    template <class T, class C>
    void AddCallback(T* target, void (C::*method)())
    {
        AddCallback(Callback<>(target, method));
    }
    void RemoveCallback(const Callback<>& callback);

protected:
    struct Made
    {
        PropertyKind Kind;
        void* Value;
        int Count = 1;
        bool IsUtf8 = false;
        const std::type_info* TokenClass = nullptr;
        std::string_view TokenName = {};
    };
    Property(SchemaObject* owner, const char* name, const Sent& how, const Made& made);
    ~Property() = default;
    SchemaObject& owner() const;
    /// Returns false and logs an error if this peer may not write the property.
    bool mayWrite(int element = 0) const;
    void wasChanged(int element = 0) const;
    int32_t kept(int32_t value) const;
    float kept(float value, const char* axis = nullptr) const;

    uint16_t _index; // index in its object's type
    uint16_t _place; // offset in its object

private:
    State& state() const;
};

/// The kinds of properties. Each can be read as its value and written by assignment.
class BoolProperty : public Property
{
public:
    BoolProperty(SchemaObject* owner, const char* name, const Sent& how = {})
        : Property(owner, name, how, {PropertyKind::Bool, &_value})
    {
    }
    bool Get() const { return _value; }
    operator bool() const { return _value; }
    BoolProperty& operator=(bool value);
    BoolProperty& operator=(const BoolProperty& other) { return *this = other._value; }

private:
    bool _value = false;
};

class IntProperty : public Property
{
public:
    IntProperty(SchemaObject* owner, const char* name, const Sent& how = {})
        : Property(owner, name, how, {PropertyKind::Int, &_value})
    {
    }
    int32_t Get() const { return _value; }
    operator int32_t() const { return _value; }
    /// The value as an enumerator.
    template <class E>
    E As() const
    {
        return static_cast<E>(_value);
    }
    IntProperty& operator=(int32_t value);
    IntProperty& operator=(const IntProperty& other) { return *this = other._value; }
    IntProperty& operator+=(int32_t more) { return *this = _value + more; }
    template <class E>
    requires std::is_enum_v<E> IntProperty& operator=(E value) { return *this = static_cast<int32_t>(value); }

private:
    int32_t _value = 0;
};

class FloatProperty : public Property
{
public:
    FloatProperty(SchemaObject* owner, const char* name, const Sent& how = {})
        : Property(owner, name, how, {PropertyKind::Float, &_value})
    {
    }
    float Get() const { return _value; }
    operator float() const { return _value; }
    FloatProperty& operator=(float value);
    FloatProperty& operator=(const FloatProperty& other) { return *this = other._value; }

private:
    float _value = 0;
};

/// Sent as ASCII, with "?" for all other characters, unless it is declared as UTF-8.
class TextProperty : public Property
{
public:
    TextProperty(SchemaObject* owner, const char* name, bool isUtf8 = false)
        : Property(owner, name, {}, {.Kind = PropertyKind::Text, .Value = &_value, .IsUtf8 = isUtf8})
    {
    }
    const std::string& Get() const { return _value; }
    operator const std::string&() const { return _value; }
    const std::string* operator->() const { return &_value; }
    TextProperty& operator=(std::string value);
    TextProperty& operator=(const char* value) { return *this = std::string(value); }
    TextProperty& operator=(const TextProperty& other) { return *this = other._value; }
    friend bool operator==(const TextProperty& a, std::string_view b) { return a._value == b; }
    friend bool operator==(const TextProperty& a, const TextProperty& b) { return a._value == b._value; }

private:
    std::string _value;
};

class VectorProperty : public Property
{
public:
    VectorProperty(SchemaObject* owner, const char* name, const Sent& how = {})
        : Property(owner, name, how, {PropertyKind::Vector, &_value})
    {
    }
    const Vector3& Get() const { return _value; }
    operator const Vector3&() const { return _value; }
    const Vector3* operator->() const { return &_value; }
    VectorProperty& operator=(const Vector3& value);
    VectorProperty& operator=(const VectorProperty& other) { return *this = other._value; }

private:
    Vector3 _value;
    Vector3 _told; // the last value that counted as a change, so that slow movement adds up
};

class RotationProperty : public Property
{
public:
    RotationProperty(SchemaObject* owner, const char* name, const Sent& how = {})
        : Property(owner, name, how, {PropertyKind::Rotation, &_value})
    {
    }
    const Quaternion& Get() const { return _value; }
    operator const Quaternion&() const { return _value; }
    const Quaternion* operator->() const { return &_value; }
    RotationProperty& operator=(const Quaternion& value);
    RotationProperty& operator=(const RotationProperty& other) { return *this = other._value; }

private:
    Quaternion _value;
    Quaternion _told; // as in VectorProperty
};

/// Refers to another entity, which may not exist yet; see NetworkId.
class IdProperty : public Property
{
public:
    IdProperty(SchemaObject* owner, const char* name) : Property(owner, name, {}, {PropertyKind::Id, &_value}) {}
    NetworkId Get() const { return _value; }
    operator NetworkId() const { return _value; }
    IdProperty& operator=(NetworkId value);
    IdProperty& operator=(const IdProperty& other) { return *this = other._value; }
    friend bool operator==(const IdProperty& a, NetworkId b) { return a._value == b; }

private:
    NetworkId _value;
};

/// Compared by identity: assigning another token counts as a change, even if its content is the same.
template <class T>
class TokenProperty : public Property
{
public:
    TokenProperty(SchemaObject* owner, const char* name)
        : Property(owner, name, {},
                   {.Kind = PropertyKind::Token,
                    .Value = &_value,
                    .TokenClass = &typeid(T),
                    .TokenName = detail::ClassName<T>()})
    {
    }
    std::shared_ptr<const T> Get() const { return std::static_pointer_cast<const T>(_value); }
    /// Null if there is no token. To use it later, keep the result of Get().
    operator const T*() const { return static_cast<const T*>(_value.get()); }
    const T* operator->() const { return static_cast<const T*>(_value.get()); }
    TokenProperty& operator=(std::shared_ptr<const T> value)
    {
        if (mayWrite())
        {
            bool differs = value != _value;
            _value = std::move(value);
            if (differs)
                wasChanged();
        }
        return *this;
    }
    TokenProperty& operator=(const TokenProperty& other) { return *this = other.Get(); }

private:
    std::shared_ptr<const Token> _value;
};

/// A position relative to the parent and, if declared, a rotation. On the owner, the value is read from the bound
/// object after each tick. On other peers, the bound object follows the value. Without a bound object, the value does
/// not change.
class PlaceProperty : public Property
{
public:
    PlaceProperty(SchemaObject* owner, const char* name, const Sent& how = {});
    ~PlaceProperty();
    /// Each peer binds its own object. Null unbinds it.
    void Bind(Object* object);
    Object* Bound() const;
    const Vector3& Position() const { return _value.Position; }
    const Quaternion& Rotation() const { return _value.Rotation; }

    struct Pose
    {
        Vector3 Position;
        Quaternion Rotation;
        bool operator==(const Pose&) const = default;
    };
    static_assert(sizeof(Pose) == 7 * sizeof(float));

private:
    friend class State;
    friend class SchemaType;
    Pose _value;
    std::unique_ptr<Ref<Living>> _object;
};

/// A fixed number of ints, each replicated as a separate property.
template <int Count>
class IntsProperty : public Property
{
public:
    IntsProperty(SchemaObject* owner, const char* name)
        : Property(owner, name, {}, {PropertyKind::Int, &_values, Count})
    {
    }
    void AddCallback(Callback<>) = delete; // each element changes on its own
    int32_t operator[](int element) const { return _values.at(static_cast<size_t>(element)); }
    void Set(int element, int32_t value)
    {
        int32_t& now = _values.at(static_cast<size_t>(element));
        if (!mayWrite(element) || now == value)
            return;
        now = value;
        wasChanged(element);
    }

private:
    std::array<int32_t, Count> _values{};
};

/// The base class of everything that has properties: events, states and the parts of commands. Declare each property
/// with its object and its own name:
///     Int FireType{this, "FireType", Sent(4, 0, 10)};
/// The order of declaration is the order on the wire. Only a Schema can create these objects.
class SchemaObject
{
public:
    SchemaObject(const SchemaObject&) = delete;
    virtual ~SchemaObject();
    const SchemaType& Type() const { return *_type; }
    /// "[TriggerActivatedEvent TriggerZoneID=1f3c]"
    std::string Printed() const;

    using Bool = BoolProperty;
    using Int = IntProperty;
    using Float = FloatProperty;
    using Text = TextProperty;
    using Vector = VectorProperty;
    using Turn = RotationProperty;
    using Id = IdProperty;
    using Place = PlaceProperty;

protected:
    SchemaObject();

private:
    friend class Property;
    friend class SchemaType;
    virtual bool mayWrite(int) const { return true; }
    virtual void wasChanged(int) {}

    friend class Schema;
    SchemaType* _type;
    uint16_t _declared = 0;
};

} // namespace tarnwick
