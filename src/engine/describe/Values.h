#pragma once
#include "engine/base/Bounds.h"
#include "engine/base/Colour.h"
#include "engine/describe/Asset.h"
#include "engine/describe/Types.h"
#include <limits>
#include <map>
#include <optional>
#include <utility>

namespace tarnwick
{

/// Reads the members of a record into a described object. Ignores its "$type".
void ReadFields(Reader& reader, const TypeInfo& type, const Node& node, void* into);
/// The same, for places where no derived class fits. Fails if "$type" names one.
void ReadExactly(Reader& reader, const TypeInfo& type, const Node& node, void* into);
/// Reads an enumerator by name or by number.
int64_t ReadEnumerator(Reader& reader, const Node& node, std::span<const EnumEntry> entries, std::string_view typeName,
                       int64_t low, int64_t high);
/// Writes all fields except those marked RunTimeOnly.
Node WriteFields(Writer& writer, const TypeInfo& type, const void* from);
/// Copies all fields, including those marked RunTimeOnly.
void CopyFields(Copier& copier, const TypeInfo& type, const void* from, void* to);
/// Returns the type named by a record's "$type". It must be `expected` or derive from it. Without a tag, returns
/// `expected`.
const TypeInfo& TypeNamedIn(Reader& reader, const Node& node, const TypeInfo& expected);
std::string TagOf(const TypeInfo& type);
std::string TagOfList(const std::string& itemTag);
std::string TagOfMap(const std::string& keyTag, const std::string& itemTag);
/// Returns the items of a list, which is either plain or inside "$values".
const std::vector<Node>& ItemsIn(Reader& reader, const Node& node, const std::string& tag);
Node TaggedList(Writer& writer, std::string tag, Node list);
/// Reads the numbers of a vector: [1, 2, 3] or {"x": 1, "y": 2, "z": 3}, in the order of `names`.
void ReadNumbers(Reader& reader, const Node& node, const char* names, float* into);
Node WriteNumbers(Writer& writer, const char* tag, const char* names, const float* from);

/// Records: any class with a Describe function.
template <class T>
struct ValueOps
{
    static constexpr ValueKind Kind = std::is_enum_v<T> ? ValueKind::Enumeration : ValueKind::Record;

    static void Read(Reader& reader, const Node& node, T& into)
    {
        if constexpr (std::is_enum_v<T>)
        {
            using Number = std::underlying_type_t<T>;
            into =
                static_cast<T>(ReadEnumerator(reader, node, EnumEntries<T>(), detail::ClassName<T>(),
                                              std::numeric_limits<Number>::min(), std::numeric_limits<Number>::max()));
        }
        else if (node.IsNone())
            into = T(); // old files store missing parts of records as null
        else
            ReadExactly(reader, reader.AllTypes.Of<T>(), node, &into);
    }
    static Node Write(Writer& writer, const T& value)
    {
        if constexpr (std::is_enum_v<T>)
            return Node::Of(static_cast<int64_t>(value));
        else
            return WriteFields(writer, writer.AllTypes.Of<T>(), &value);
    }
    static void Copy(Copier& copier, const T& from, T& to)
    {
        to = from; // copies members that are not described, too
        if constexpr (!std::is_trivially_copyable_v<T>)
            CopyFields(copier, copier.AllTypes.Of<T>(), &from, &to);
    }
    static std::string Tag(Types& types)
    {
        if constexpr (std::is_enum_v<T>)
            return std::string(detail::ClassName<T>()) + ", Tarnwick";
        else
            return TagOf(types.Of<T>());
    }
};

template <>
struct ValueOps<bool>
{
    static constexpr ValueKind Kind = ValueKind::Bool;
    static void Read(Reader& reader, const Node& node, bool& into)
    {
        into = reader.Expect(node, Node::Kind::Bool).Bool();
    }
    static Node Write(Writer&, bool value) { return Node::Of(value); }
    static std::string Tag(Types&) { return "System.Boolean, Selvane"; }
};

/// A constant that is kept as written until its type is known.
template <>
struct ValueOps<Node>
{
    static constexpr ValueKind Kind = ValueKind::Record;
    static void Read(Reader&, const Node& node, Node& into) { into = node; }
    static Node Write(Writer&, const Node& value) { return value; }
    static std::string Tag(Types&) { return "System.Object, Selvane"; }
};

template <class T>
requires(std::is_integral_v<T> && !std::is_same_v<T, bool>) struct ValueOps<T>
{
    static constexpr ValueKind Kind = ValueKind::Whole;
    static void Read(Reader& reader, const Node& node, T& into)
    {
        if constexpr (std::is_same_v<T, uint64_t>)
        {
            if (!node.Is(Node::Kind::Whole) || (node.Whole() < 0 && !node.IsUnsigned()))
                reader.Fail(node, "expected a whole number that is not negative");
            into = static_cast<uint64_t>(node.Whole());
        }
        else
            into = static_cast<T>(reader.Whole(node, std::numeric_limits<T>::min(), std::numeric_limits<T>::max()));
    }
    static Node Write(Writer&, T value)
    {
        if constexpr (std::is_same_v<T, uint64_t>)
            return Node::OfUnsigned(value);
        else
            return Node::Of(static_cast<int64_t>(value));
    }
    static std::string Tag(Types&)
    {
        constexpr bool isSigned = std::is_signed_v<T>;
        if (sizeof(T) == 1)
            return isSigned ? "System.SByte, Selvane" : "System.Byte, Selvane";
        if (sizeof(T) == 2)
            return isSigned ? "System.Int16, Selvane" : "System.UInt16, Selvane";
        if (sizeof(T) == 4)
            return isSigned ? "System.Int32, Selvane" : "System.UInt32, Selvane";
        return isSigned ? "System.Int64, Selvane" : "System.UInt64, Selvane";
    }
};

template <class T>
requires std::is_floating_point_v<T>
struct ValueOps<T>
{
    static constexpr ValueKind Kind = ValueKind::Real;
    static void Read(Reader& reader, const Node& node, T& into)
    {
        if constexpr (sizeof(T) == 4)
            into = reader.Float(node);
        else
            into = reader.Real(node);
    }
    static Node Write(Writer&, T value)
    {
        if constexpr (sizeof(T) == 4)
            return Node::OfFloat(value);
        else
            return Node::Of(value);
    }
    static std::string Tag(Types&) { return sizeof(T) == 4 ? "System.Single, Selvane" : "System.Double, Selvane"; }
};

template <>
struct ValueOps<std::string>
{
    static constexpr ValueKind Kind = ValueKind::Text;
    static void Read(Reader& reader, const Node& node, std::string& into)
    {
        if (node.IsNone())
            into.clear();
        else
            into = reader.Expect(node, Node::Kind::Text).Text();
    }
    static Node Write(Writer&, const std::string& value) { return Node::Of(value); }
    static std::string Tag(Types&) { return "System.String, Selvane"; }
};

namespace detail
{
template <class T, int Count>
struct NumbersOps
{
    static constexpr ValueKind Kind = ValueKind::Vector;
    static_assert(sizeof(T) == Count * sizeof(float));
    static void Read(Reader& reader, const Node& node, T& into) { ReadNumbers(reader, node, Names, &into.X); }
    static Node Write(Writer& writer, const T& value) { return WriteNumbers(writer, ClassTag, Names, &value.X); }
    static std::string Tag(Types&) { return ClassTag; }
    static constexpr const char* Names = Count == 2 ? "xy" : Count == 3 ? "xyz" : "xyzw";
    static constexpr const char* ClassTag = Count == 2   ? "Vector2, Tarnwick"
                                            : Count == 3 ? "Vector3, Tarnwick"
                                                         : "Quaternion, Tarnwick";
};
} // namespace detail
template <>
struct ValueOps<Vector2> : detail::NumbersOps<Vector2, 2>
{
};
template <>
struct ValueOps<Vector3> : detail::NumbersOps<Vector3, 3>
{
};
template <>
struct ValueOps<Quaternion> : detail::NumbersOps<Quaternion, 4>
{
};

/// Files may also write a colour as "#RRGGBB", "#RRGGBBAA" or [r, g, b, a].
template <>
struct ValueOps<Colour>
{
    static constexpr ValueKind Kind = ValueKind::Colour;
    static void Read(Reader& reader, const Node& node, Colour& into);
    static Node Write(Writer& writer, const Colour& value);
    static std::string Tag(Types&) { return "Colour, Tarnwick"; }
};
template <>
struct ValueOps<Colour32>
{
    static constexpr ValueKind Kind = ValueKind::Colour;
    static void Read(Reader& reader, const Node& node, Colour32& into)
    {
        Colour colour;
        ValueOps<Colour>::Read(reader, node, colour);
        into = colour.Bytes();
    }
    static Node Write(Writer& writer, Colour32 value) { return ValueOps<Colour>::Write(writer, value); }
    static std::string Tag(Types&) { return "Colour32, Tarnwick"; }
};

namespace detail
{
template <class T>
concept PlainCopy = !requires(Copier & copier, const T& a, T& b)
{
    ValueOps<T>::Copy(copier, a, b);
};
} // namespace detail

template <class T>
struct ValueOps<std::vector<T>>
{
    static constexpr ValueKind Kind = ValueKind::List;
    static void Read(Reader& reader, const Node& node, std::vector<T>& into)
    {
        if (!reader.AddToLists || node.IsNone())
            into.clear();
        if (node.IsNone())
            return;
        const std::string tag = Tag(reader.AllTypes);
        const std::vector<Node>& items = ItemsIn(reader, node, tag);
        size_t at = into.size();
        into.resize(at + items.size()); // read in place, because references to the items are filled in later
        for (const Node& item : items)
        {
            if constexpr (std::is_same_v<T, bool>)
                into[at++] = reader.Expect(item, Node::Kind::Bool).Bool();
            else
                ValueOps<T>::Read(reader, item, into[at++]);
        }
    }
    static Node Write(Writer& writer, const std::vector<T>& values)
    {
        Node list = Node::MakeList();
        for (const auto& value : values)
            list.Add(ValueOps<T>::Write(writer, value));
        return TaggedList(writer, writer.Tagged ? Tag(writer.AllTypes) : std::string(), std::move(list));
    }
    static void Copy(Copier& copier, const std::vector<T>& from, std::vector<T>& to)
    {
        if constexpr (detail::PlainCopy<T>)
            to = from;
        else
        {
            to.resize(from.size());
            for (size_t i = 0; i < from.size(); ++i)
                ValueOps<T>::Copy(copier, from[i], to[i]);
        }
    }
    static std::string Tag(Types& types) { return TagOfList(ValueOps<T>::Tag(types)); }
};

template <class T, size_t N>
struct ValueOps<std::array<T, N>>
{
    static constexpr ValueKind Kind = ValueKind::List;
    static void Read(Reader& reader, const Node& node, std::array<T, N>& into)
    {
        const std::string tag = Tag(reader.AllTypes);
        const std::vector<Node>& items = ItemsIn(reader, node, tag);
        if (items.size() != N)
            reader.Fail(node, "expected " + std::to_string(N) + " items");
        for (size_t i = 0; i < N; ++i)
            ValueOps<T>::Read(reader, items[i], into[i]);
    }
    static Node Write(Writer& writer, const std::array<T, N>& values)
    {
        Node list = Node::MakeList();
        for (const T& value : values)
            list.Add(ValueOps<T>::Write(writer, value));
        return TaggedList(writer, writer.Tagged ? Tag(writer.AllTypes) : std::string(), std::move(list));
    }
    static void Copy(Copier& copier, const std::array<T, N>& from, std::array<T, N>& to)
    {
        if constexpr (detail::PlainCopy<T>)
            to = from;
        else
            for (size_t i = 0; i < N; ++i)
                ValueOps<T>::Copy(copier, from[i], to[i]);
    }
    static std::string Tag(Types& types) { return ValueOps<std::vector<T>>::Tag(types); }
};

/// Keys are texts, whole numbers or enumerations. Enumerations are written by name.
template <class K, class T>
struct ValueOps<std::map<K, T>>
{
    static constexpr ValueKind Kind = ValueKind::Map;
    static void Read(Reader& reader, const Node& node, std::map<K, T>& into)
    {
        if (!reader.AddToLists || node.IsNone())
            into.clear();
        if (node.IsNone())
            return;
        for (const auto& [name, member] : reader.Expect(node, Node::Kind::Record).Members())
            if (name != "$type" && isKnown(reader, name))
                ValueOps<T>::Read(reader, member, into[key(reader, name, member)]);
    }
    static Node Write(Writer& writer, const std::map<K, T>& values)
    {
        Node record = Node::MakeRecord();
        if (writer.Tagged)
            record.Add("$type", Node::Of(Tag(writer.AllTypes)));
        for (const auto& [name, value] : values)
        {
            if constexpr (std::is_enum_v<K>)
                record.Add(EnumName(name), ValueOps<T>::Write(writer, value));
            else if constexpr (std::is_integral_v<K>)
                record.Add(std::to_string(name), ValueOps<T>::Write(writer, value));
            else
                record.Add(name, ValueOps<T>::Write(writer, value));
        }
        return record;
    }
    static void Copy(Copier& copier, const std::map<K, T>& from, std::map<K, T>& to)
    {
        to = from;
        if constexpr (!detail::PlainCopy<T>)
            for (const auto& [name, value] : from)
                ValueOps<T>::Copy(copier, value, to[name]);
    }
    static std::string Tag(Types& types) { return TagOfMap(ValueOps<K>::Tag(types), ValueOps<T>::Tag(types)); }

private:
    /// Saves can contain names that this version of the enumeration lacks. Like unknown fields, they are skipped.
    static bool isKnown(const Reader& reader, const std::string& name)
    {
        int64_t value;
        if constexpr (std::is_enum_v<K>)
            return reader.UnknownMembersFail || ValueInEnum(EnumEntries<K>(), name, value);
        else
            return true;
    }
    static K key(Reader& reader, const std::string& name, const Node& at)
    {
        if constexpr (std::is_same_v<K, std::string>)
            return name;
        else
        {
            K value{};
            Node text = Node::Of(name);
            text.Line = at.Line;
            if constexpr (std::is_enum_v<K>)
                ValueOps<K>::Read(reader, text, value);
            else
            {
                int64_t number;
                if (!ValueInEnum({}, name, number) || !std::in_range<K>(number))
                    reader.Fail(at, "'" + name + "' is not a number in range");
                value = static_cast<K>(number);
            }
            return value;
        }
    }
};

/// An optional value. Written as null if missing.
template <class T>
struct ValueOps<std::optional<T>>
{
    static constexpr ValueKind Kind = ValueOps<T>::Kind;
    static void Read(Reader& reader, const Node& node, std::optional<T>& into)
    {
        if (node.IsNone())
            into.reset();
        else
            ValueOps<T>::Read(reader, node, into ? *into : into.emplace());
    }
    static Node Write(Writer& writer, const std::optional<T>& value)
    {
        return value ? ValueOps<T>::Write(writer, *value) : Node();
    }
    static void Copy(Copier& copier, const std::optional<T>& from, std::optional<T>& to)
    {
        to = from;
        if constexpr (!detail::PlainCopy<T>)
            if (from)
                ValueOps<T>::Copy(copier, *from, *to);
    }
    static std::string Tag(Types& types) { return ValueOps<T>::Tag(types); }
};

/// Either an asset, which is shared and named by its path, or a separate record, which may be null or of a derived
/// class.
template <class T>
struct ValueOps<std::shared_ptr<T>>
{
    static constexpr bool IsAsset = std::is_base_of_v<Asset, T>;
    static constexpr ValueKind Kind = IsAsset ? ValueKind::Asset : ValueKind::Record;
    static constexpr TypeKey AssetKind = IsAsset ? KeyOf<T>() : nullptr;

    static void Read(Reader& reader, const Node& node, std::shared_ptr<T>& into)
    {
        if (node.IsNone())
            into.reset();
        else if constexpr (IsAsset)
            into = std::dynamic_pointer_cast<T>(
                reader.FindAsset(KeyOf<T>(), reader.Expect(node, Node::Kind::Text).Text(), node));
        else
        {
            const TypeInfo& own = reader.AllTypes.Of<T>();
            const TypeInfo& named = TypeNamedIn(reader, node, own);
            if (!named.Make)
                reader.Fail(node, named.Name + " cannot be created from data");
            std::shared_ptr<void> object(named.Make(), named.Delete);
            ReadFields(reader, named, node, object.get());
            into = std::shared_ptr<T>(object, static_cast<T*>(named.Cast(object.get(), own)));
        }
    }
    static Node Write(Writer& writer, const std::shared_ptr<T>& value)
    {
        if (!value)
            return Node();
        if constexpr (IsAsset)
            return Node::Of(value->Path);
        else
        {
            const TypeInfo& type = typeOf(writer.AllTypes, *value);
            return WriteFields(writer, type, whole(*value));
        }
    }
    static void Copy(Copier& copier, const std::shared_ptr<T>& from, std::shared_ptr<T>& to)
    {
        if constexpr (IsAsset)
            to = from;
        else if (!from)
            to.reset();
        else
        {
            const TypeInfo& type = typeOf(copier.AllTypes, *from);
            std::shared_ptr<void> object(type.Make(), type.Delete);
            CopyFields(copier, type, whole(*from), object.get());
            to = std::shared_ptr<T>(object, static_cast<T*>(type.Cast(object.get(), copier.AllTypes.Of<T>())));
        }
    }
    static std::string Tag(Types& types)
    {
        if constexpr (IsAsset)
            return "System.String, Selvane";
        else
            return TagOf(types.Of<T>());
    }

private:
    /// Derived records return their type from a virtual `const TypeInfo& TypeIn(Types&) const`.
    static const TypeInfo& typeOf(Types& types, const T& value)
    {
        if constexpr (requires { value.TypeIn(types); })
            return value.TypeIn(types);
        else
            return types.Of<T>();
    }
    static const void* whole(const T& value)
    {
        if constexpr (std::is_polymorphic_v<T>)
            return dynamic_cast<const void*>(&value);
        else
            return &value;
    }
};

} // namespace tarnwick
