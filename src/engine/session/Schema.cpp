/*
 * Handles the properties of an object through a table that gives each one's kind, offset and wire
 * format, so that other code can send, compare, copy, reset and print objects without knowing
 * their classes. Schema keeps the types by id, and describe must have completed a type's table
 * before the other methods can use it. Write and Read put no names or lengths of their own around
 * a value, so both peers need the same tables. Pooled objects go out through Take and come back
 * through DropHold, which empties them for the next use.
 */
#include "engine/session/Schema.h"
#include "engine/base/Text.h"
#include "engine/session/Ascii.h"
#include "engine/world/App.h"

namespace tarnwick
{

// --- Types ---

int SchemaType::IndexOf(std::string_view property) const
{
    // Elements of an array share one name, so this finds the first of them. The result is -1 if
    // there is none.
    for (size_t i = 0; i < Properties.size(); ++i)
        if (Properties[i].Name == property)
            return static_cast<int>(i);
    return -1;
}

// Wide enough for the number of properties itself: 5 properties need 3 bits, and 8 need 4. Both
// peers must have the same number, or they would disagree on where the next value starts.
int SchemaType::IndexBits() const { return static_cast<int>(std::bit_width(Properties.size())); }

// Hands out an object that no longer belongs to the pool; it returns when its last hold is
// dropped. The class of this type must derive from Pooled, because the cast is not checked.
Pooled& SchemaType::Take()
{
    if (_pool.empty())
        _pool.emplace_back(static_cast<Pooled*>(Make().release()));
    Pooled& taken = *_pool.back().release();
    _pool.pop_back();
    // Keeps the type alive while the object is in use, as DropHold needs its properties and its
    // pool.
    taken._home = shared_from_this();
    return taken;
}

// Takes one hold away and, when none is left, empties the object and puts it back into its type's
// pool.
void DropHold(Pooled& pooled)
{
    if (--pooled._holds > 0)
        return;
    // This object may be the last owner of its type. Then both are destroyed at the end of this function.
    std::shared_ptr<SchemaType> home = std::move(pooled._home);
    // Resetting here means that Take need not do it, and that tokens and texts are not kept by an
    // idle object. For a command this covers its parts too, since describe adds their properties.
    for (size_t i = 0; i < home->Properties.size(); ++i)
        home->Reset(pooled, static_cast<int>(i));
    pooled.forget();
    home->_pool.emplace_back(&pooled);
}

namespace
{
uint32_t packed(float value, const Sent& how)
{
    // Counts whole steps above the lowest value and cuts off the rest. With lowest -1, step 0.5
    // and 3 bits, 0.7 gives 3.4, is sent as 3 and is read as 0.5.
    float steps = (value - how.Lowest) * (1 / how.Step);
    auto most = static_cast<float>((1ull << how.Bits) - 1);
    // Values below the range become 0, and so does NaN, because the comparison is false for it.
    // Values above it become the largest number that the bits can hold, 7 for 3 bits.
    return steps > 0 ? static_cast<uint32_t>(std::min(steps, most)) : 0;
}

void writeFloat(BitWriter& to, float value, const Sent& how)
{
    if (how.IsRanged)
        to.Bits(packed(value, how), how.Bits);
    else
        to.Float(value);
}

float readFloat(BitReader& from, const Sent& how)
{
    if (!how.IsRanged)
        return from.Float();
    // The largest number of steps can reach past the range: with lowest 0, highest 10, step 4 and
    // 2 bits, 3 would give 12 and is limited to 10.
    return std::min(static_cast<float>(from.Bits(how.Bits)) * how.Step + how.Lowest, how.Highest);
}
} // namespace

std::string ToAscii(const std::string& text)
{
    // Text that is already ASCII is returned unchanged. The cast makes bytes from 0x80 up negative
    // whether or not char is signed.
    if (std::all_of(text.begin(), text.end(), [](char c) { return static_cast<signed char>(c) >= 0; }))
        return text;
    std::string ascii;
    // Going by code points gives one '?' for each character, not one for each of its bytes.
    for (char32_t c : ToCodePoints(text))
        ascii += c < 0x80 ? static_cast<char>(c) : '?';
    return ascii;
}

// Each case must write exactly what the same case in Read takes. A difference would shift
// everything that follows in the packet. The index is not checked here, so the caller must pass a
// valid one.
void SchemaType::Write(BitWriter& to, const SchemaObject& object, int property, const TokenClasses& tokens) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    switch (info.Kind)
    {
    case PropertyKind::Bool:
        to.Bool(info.In<bool>(object));
        break;
    case PropertyKind::Int:
        // A ranged int is sent in full as well; its range is applied in Read.
        to.Int(info.In<int32_t>(object));
        break;
    case PropertyKind::Float:
        writeFloat(to, info.In<float>(object), info.How);
        break;
    case PropertyKind::Text:
        to.Text(info.IsUtf8 ? info.In<std::string>(object) : ToAscii(info.In<std::string>(object)));
        break;
    case PropertyKind::Vector:
        for (int axis = 0; axis < 3; ++axis)
            writeFloat(to, info.In<Vector3>(object)[axis], info.How);
        break;
    case PropertyKind::Rotation:
        to.Rotation(info.In<Quaternion>(object));
        break;
    case PropertyKind::Id:
        to.Id(info.In<NetworkId>(object));
        break;
    case PropertyKind::Token:
    {
        const auto& token = info.In<std::shared_ptr<const Token>>(object);
        // This bit tells Read whether a token follows, so a null token costs a single bit.
        to.Bool(token != nullptr);
        if (token)
            tokens.Write(to, *token);
        break;
    }
    case PropertyKind::Place:
    {
        const auto& place = info.In<PlaceProperty>(object);
        to.Vector(place._value.Position);
        // HasRotation is not sent. It comes from the table, which must agree on both sides.
        if (info.How.HasRotation)
            to.Rotation(place._value.Rotation);
        break;
    }
    }
}

void SchemaType::Read(BitReader& from, SchemaObject& object, int property, const TokenClasses& tokens) const
{
    // Unlike Write, this throws if the index is out of range.
    const PropertyInfo& info = Properties.at(static_cast<size_t>(property));
    switch (info.Kind)
    {
    case PropertyKind::Bool:
        info.In<bool>(object) = from.Bool();
        break;
    case PropertyKind::Int:
    {
        int32_t value = from.Int();
        if (info.How.IsRanged) // it may be used as an index
            value = std::clamp(value, static_cast<int32_t>(info.How.Lowest), static_cast<int32_t>(info.How.Highest));
        info.In<int32_t>(object) = value;
        break;
    }
    case PropertyKind::Float:
        info.In<float>(object) = readFloat(from, info.How);
        break;
    case PropertyKind::Text:
    {
        std::string text = from.Text();
        // Converted again on arrival, so that the property stays ASCII whatever bytes the peer has
        // sent.
        info.In<std::string>(object) = info.IsUtf8 ? std::move(text) : ToAscii(text);
        break;
    }
    case PropertyKind::Vector:
        for (int axis = 0; axis < 3; ++axis)
            info.In<Vector3>(object)[axis] = readFloat(from, info.How);
        break;
    case PropertyKind::Rotation:
        info.In<Quaternion>(object) = from.Rotation();
        break;
    case PropertyKind::Id:
        info.In<NetworkId>(object) = from.Id();
        break;
    case PropertyKind::Token:
    {
        std::shared_ptr<Token> token = from.Bool() ? tokens.Read(from) : nullptr;
        // The class must match exactly; a token of a derived class is refused too. Null is
        // accepted.
        if (token && typeid(*token) != *info.TokenClass)
            throw WireError("'" + std::string(info.Name) + "' arrived with a token of the wrong class");
        info.In<std::shared_ptr<const Token>>(object) = std::move(token);
        break;
    }
    case PropertyKind::Place:
    {
        auto& place = info.In<PlaceProperty>(object);
        place._value.Position = from.Vector();
        // If no rotation is sent, the object keeps the one it has.
        if (info.How.HasRotation)
            place._value.Rotation = from.Rotation();
        break;
    }
    }
}

// Writes neither a count nor indices. ReadAll relies on the order of the properties alone.
void SchemaType::WriteAll(BitWriter& to, const SchemaObject& object, const TokenClasses& tokens) const
{
    for (size_t i = 0; i < Properties.size(); ++i)
        Write(to, object, static_cast<int>(i), tokens);
}

void SchemaType::ReadAll(BitReader& from, SchemaObject& object, const TokenClasses& tokens) const
{
    // If a value is invalid and Read throws, the earlier properties have already been overwritten.
    for (size_t i = 0; i < Properties.size(); ++i)
        Read(from, object, static_cast<int>(i), tokens);
}

namespace
{
/// Calls `visit` with the C++ type that holds a property's value.
template <class Visit>
auto withValue(const PropertyInfo& info, Visit&& visit)
{
    // The visitor gets a freshly made empty value. Reset and IsReset use the value itself, while
    // Copy and AreSame need only its type. All calls must return the same type, since the result
    // is deduced.
    switch (info.Kind)
    {
    case PropertyKind::Bool:
        return visit(bool());
    case PropertyKind::Int:
        return visit(int32_t());
    case PropertyKind::Float:
        return visit(float());
    case PropertyKind::Text:
        return visit(std::string());
    case PropertyKind::Vector:
        return visit(Vector3());
    case PropertyKind::Rotation:
        return visit(Quaternion());
    case PropertyKind::Id:
        return visit(NetworkId());
    case PropertyKind::Token:
        return visit(std::shared_ptr<const Token>());
    case PropertyKind::Place:
        break;
    }
    // A place is passed as its pose, not as the property that wraps it, so each visitor has a
    // separate branch that goes through `_value`.
    return visit(PlaceProperty::Pose());
}
} // namespace

// Sets the property to the empty value from withValue: false, 0, an empty text or a null token,
// for example.
void SchemaType::Reset(SchemaObject& object, int property) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    withValue(info,
              [&]<class V>(V none)
              {
                  if constexpr (std::is_same_v<V, PlaceProperty::Pose>)
                      info.In<PlaceProperty>(object)._value = none;
                  else
                      info.In<V>(object) = std::move(none);
              });
}

bool SchemaType::IsReset(const SchemaObject& object, int property) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    return withValue(info,
                     [&]<class V>(const V& none)
                     {
                         // Reset and IsReset must use the same empty value, or a property that was
                         // just reset would not count as reset.
                         if constexpr (std::is_same_v<V, PlaceProperty::Pose>)
                             return info.In<PlaceProperty>(object)._value == none;
                         else
                             return info.In<V>(object) == none;
                     });
}

// Both objects must have the layout of this type, because the same offset is applied to each. A
// token is not duplicated: both objects then share it.
void SchemaType::Copy(const SchemaObject& from, SchemaObject& to, int property) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    withValue(info,
              [&]<class V>(const V&)
              {
                  if constexpr (std::is_same_v<V, PlaceProperty::Pose>)
                      info.In<PlaceProperty>(to)._value = info.In<PlaceProperty>(from)._value;
                  else
                      info.In<V>(to) = info.In<V>(from);
              });
}

bool SchemaType::AreSame(const SchemaObject& a, const SchemaObject& b, int property) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    return withValue(info,
                     [&]<class V>(const V&)
                     {
                         // The comparison is exact, with no tolerance for floats, and NaN differs
                         // even from itself. Tokens are compared by address, so two separate
                         // tokens with equal contents are not the same.
                         if constexpr (std::is_same_v<V, PlaceProperty::Pose>)
                             return info.In<PlaceProperty>(a)._value == info.In<PlaceProperty>(b)._value;
                         else
                             return info.In<V>(a) == info.In<V>(b);
                     });
}

bool SchemaType::AreSame(const SchemaObject& a, const SchemaObject& b) const
{
    // Stops at the first difference. Without any properties the objects are the same.
    for (size_t i = 0; i < Properties.size(); ++i)
        if (!AreSame(a, b, static_cast<int>(i)))
            return false;
    return true;
}

// Copies the value out as plain floats and returns how many there are: 1, 3 or 7, or 0 for a kind
// that has none here. `into` needs room for 7 if the property may be a place.
int SchemaType::Numbers(const SchemaObject& object, int property, float* into) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    auto take = [&](const float* from, int count) { std::copy_n(from, count, into); };
    switch (info.Kind)
    {
    case PropertyKind::Float:
        return take(&info.In<float>(object), 1), 1;
    case PropertyKind::Vector:
        return take(&info.In<Vector3>(object).X, 3), 3;
    case PropertyKind::Place:
        // Reads the pose as seven floats in a row, so the rotation must follow the position in
        // memory without a gap. All seven are copied even if the rotation is not sent.
        return take(&info.In<PlaceProperty>(object)._value.Position.X, 7), 7;
    default:
        return 0;
    }
}

// Takes the floats in the order in which Numbers gives them. Other kinds are left unchanged.
void SchemaType::SetNumbers(SchemaObject& object, int property, const float* from) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    if (info.Kind == PropertyKind::Float)
        info.In<float>(object) = *from;
    else if (info.Kind == PropertyKind::Vector)
        info.In<Vector3>(object) = {from[0], from[1], from[2]};
    else if (info.Kind == PropertyKind::Place)
        info.In<PlaceProperty>(object)._value = {{from[0], from[1], from[2]}, {from[3], from[4], from[5], from[6]}};
}

// Tells how much room a value takes, so that writeUpdate can fill an update without writing it
// first. If the format in Write changes, the sizes here must follow.
int SchemaType::BitsOf(const SchemaObject& object, int property, const TokenClasses& tokens) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    // Each byte of an id carries 7 bits, and even 0 takes one byte. 300 has 9 bits, so (9 + 6) / 7
    // = 2 bytes, or 16 bits.
    auto id = [](uint32_t half) { return 8 * std::max(1, (static_cast<int>(std::bit_width(half)) + 6) / 7); };
    switch (info.Kind)
    {
    case PropertyKind::Bool:
        return 1;
    case PropertyKind::Int:
        return 32;
    case PropertyKind::Float:
        return info.How.Bits;
    case PropertyKind::Vector:
        return 3 * info.How.Bits;
    case PropertyKind::Rotation:
        return 4 * 32;
    case PropertyKind::Place:
        return info.How.HasRotation ? 7 * 32 : 3 * 32;
    case PropertyKind::Id:
        return id(info.In<NetworkId>(object).Entity) + id(info.In<NetworkId>(object).Connection);
    case PropertyKind::Text:
        // 16 bits for the length and 8 for each byte: "abc" takes 40. Text that Write turns into
        // ASCII may come out shorter, since several bytes can become one '?'.
        return 16 + 8 * static_cast<int>(std::min<size_t>(info.In<std::string>(object).size(), 0xFFFF));
    case PropertyKind::Token:
        break;
    }
    // The length of a token depends on its contents, so it is written to a spare writer and
    // measured.
    BitWriter probe;
    Write(probe, object, property, tokens);
    return static_cast<int>(probe.BitCount());
}

// Gives a text for people to read, not one to restore the value from: a rotation appears as Euler
// angles, a place as its position alone, and a token as its class name, or as nothing if it is
// null.
std::string SchemaType::Print(const SchemaObject& object, int property) const
{
    const PropertyInfo& info = Properties[static_cast<size_t>(property)];
    auto vector = [](const Vector3& v) { return "(" + ToText(v.X) + ", " + ToText(v.Y) + ", " + ToText(v.Z) + ")"; };
    switch (info.Kind)
    {
    case PropertyKind::Bool:
        return info.In<bool>(object) ? "True" : "False";
    case PropertyKind::Int:
        return ToText(info.In<int32_t>(object));
    case PropertyKind::Float:
        return ToText(info.In<float>(object));
    case PropertyKind::Text:
        return info.In<std::string>(object);
    case PropertyKind::Vector:
        return vector(info.In<Vector3>(object));
    case PropertyKind::Rotation:
        return vector(info.In<Quaternion>(object).Euler());
    case PropertyKind::Id:
        return ToText(info.In<NetworkId>(object));
    case PropertyKind::Token:
        return info.In<std::shared_ptr<const Token>>(object) ? std::string(info.TokenName) : "";
    case PropertyKind::Place:
        return vector(info.In<PlaceProperty>(object).Position());
    }
    return {};
}

// --- Schema ---

std::shared_ptr<SchemaType>& Schema::place(int id)
{
    // Ids may leave gaps, which stay null, so loops over `_types` must check for that. The
    // reference is valid until a higher id makes the vector grow. The id must not be negative.
    auto index = static_cast<size_t>(id);
    if (index >= _types.size())
        _types.resize(index + 1);
    return _types[index];
}

SchemaType& Schema::At(int id) const
{
    // For ids that must exist. An id from a packet belongs in Find, which returns null instead of
    // throwing.
    if (SchemaType* type = Find(id))
        return *type;
    throw std::logic_error("type " + std::to_string(id) + " is not part of the schema");
}

SchemaType* Schema::Find(int id) const
{
    // Checks the sign before the cast, as a negative id would turn into a huge index. An unused id
    // within the range gives null too.
    return id >= 0 && static_cast<size_t>(id) < _types.size() ? _types[static_cast<size_t>(id)].get() : nullptr;
}

SchemaType* Schema::Find(std::string_view name) const
{
    for (const auto& type : _types)
        if (type && type->Name == name)
            return type.get();
    return nullptr;
}

// Fills in a type from one sample object, which is made while the type is open and destroyed at
// the end.
void Schema::describe(SchemaType& type)
{
    type._schema = this;
    type._isOpen = true;
    std::unique_ptr<SchemaObject> first = type.Make();
    type._isOpen = false;
    for (size_t i = 0; i < type.Properties.size(); ++i)
        if (type.Properties[i].Kind == PropertyKind::Place)
            type._places.push_back(static_cast<int>(i));
    if (type.Kind != SchemaKind::Command)
        return;
    // A command has the properties of its parts.
    auto& command = static_cast<Command&>(*first);
    // The types of the parts must have been described before, because their finished tables are
    // copied. Each entry is copied by value, so that the new offset does not change the part's own
    // table.
    for (CommandData* part : command.Parts())
        for (PropertyInfo info : part->Type().Properties)
        {
            // Adds the distance of the part from the start of the command. If the part lies 64
            // bytes in and its property 8 bytes into the part, the offset becomes 72. Both
            // pointers are cast to SchemaObject first, so that they are measured from the same
            // base.
            info.Offset += static_cast<uint32_t>(reinterpret_cast<char*>(static_cast<SchemaObject*>(part)) -
                                                 reinterpret_cast<char*>(static_cast<SchemaObject*>(&command)));
            type.Properties.push_back(info);
        }
}

std::string Schema::Print() const
{
    // The lists below are indexed by the values of the enums, so a new or moved enum value must be
    // matched here.
    static constexpr const char* kinds[] = {"command", "global event", "entity event",
                                            "state",   "object",       "command data"};
    static constexpr const char* raisers[] = {"any", "server", "client", "owner"};
    static constexpr const char* values[] = {"bool",       "int",        "float", "string",   "vector",
                                             "quaternion", "network id", "token", "transform"};
    std::string text;
    for (const auto& type : _types)
    {
        if (!type)
            continue;
        text += std::to_string(type->Id) + " " + std::string(type->Name) + ": " + kinds[static_cast<int>(type->Kind)];
        if (type->Kind == SchemaKind::GlobalEvent || type->Kind == SchemaKind::EntityEvent)
            text += std::string(", raised by ") + raisers[static_cast<int>(type->MayRaise)];
        text += ", " + std::to_string(type->Properties.size()) + " properties\n";
        for (size_t i = 0; i < type->Properties.size(); ++i)
        {
            const PropertyInfo& info = type->Properties[i];
            // With three elements at indices 4, 5 and 6, only 6 is printed, with "[]" after the
            // name. The elements must therefore stand next to each other.
            if (info.IsElement && i + 1 < type->Properties.size() && type->Properties[i + 1].Name == info.Name)
                continue; // only the last element is listed, for all of them
            const Sent& how = info.How;
            text += "    " + std::to_string(i) + " " + std::string(info.Name) + (info.IsElement ? "[]" : "") + ": " +
                    values[static_cast<int>(info.Kind)];
            // An int has no step, since it is sent in full and only limited to its range.
            if (how.IsRanged)
                text += ", " + std::to_string(how.Bits) + " bits, " + ToText(how.Lowest) + " to " +
                        ToText(how.Highest) + (info.Kind == PropertyKind::Int ? "" : ", step " + ToText(how.Step));
            if (info.Kind == PropertyKind::Text)
                text += info.IsUtf8 ? ", UTF-8" : ", ASCII";
            if (info.Kind == PropertyKind::Token)
                text += ", " + std::string(info.TokenName);
            if (info.Kind == PropertyKind::Place)
                text += how.HasRotation ? ", with rotation" : ", without rotation";
            if (how.IsAngle)
                text += ", angle";
            if (how.IsSmooth)
                text += ", interpolated, snap " + ToText(how.Snap);
            // Priority 1 is left out, so a line without a priority means 1.
            if (how.Urgency != 1)
                text += ", priority " + std::to_string(how.Urgency);
            text += "\n";
        }
    }
    return text;
}

} // namespace tarnwick
