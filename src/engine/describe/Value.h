#pragma once
#include "engine/describe/EnumNames.h"
#include "engine/describe/Node.h"
#include <cstddef>
#include <memory>

namespace tarnwick
{

class Asset;
class TypeInfo;
class Types;

/// Identifies a C++ type without its name. The key is the address of a constant that each type has.
using TypeKey = const char*;
template <class T>
inline constexpr char TypeMark = 0;
template <class T>
constexpr TypeKey KeyOf()
{
    return &TypeMark<T>;
}

/// The kind of a value, for code that shows or edits it without knowing its C++ type.
enum class ValueKind : uint8_t
{
    Bool,
    Whole,
    Real,
    Text,
    Enumeration,
    Colour,
    Vector,
    Record,
    List,
    Map,
    Reference,
    Asset
};

/// The context in which a text is read: the known types, the file name for messages, and what the text may refer to.
class Reader
{
public:
    explicit Reader(Types& types, std::string file = {}) : AllTypes(types), File(std::move(file)) {}
    virtual ~Reader() = default;

    /// Returns the asset of that kind, or null. Throws DataError if the text may not refer to assets.
    virtual std::shared_ptr<Asset> FindAsset(TypeKey kind, const std::string& path, const Node& at);
    [[noreturn]] void Fail(const Node& at, const std::string& what) const { throw DataError(File, at.Line, what); }
    /// Returns the node. Fails if it has another kind.
    const Node& Expect(const Node& node, Node::Kind kind) const;
    /// Returns the number. Fails for a text, for a fraction where a whole number is expected, and for a number outside
    /// low..high.
    int64_t Whole(const Node& node, int64_t low, int64_t high) const;
    double Real(const Node& node) const;
    float Float(const Node& node) const;

    Types& AllTypes;
    std::string File;
    /// If true, items are added to the lists and maps that the constructor has filled, as in records. In scenes and
    /// templates, a list replaces the old one.
    bool AddToLists = false;
    /// If true, unknown members are an error, as in scenes. Records of older or newer versions may contain such
    /// members.
    bool UnknownMembersFail = false;
    /// Called when all fields of an object have been read. Runs the object's own hook.
    virtual void Finish(const TypeInfo& type, void* object, const Node& at);
    /// Called when a field cannot be read. Scenes log the error and skip the field; in records, everything fails.
    virtual void FieldFailed(const DataError& error) { throw error; }
};

/// The context in which values are written.
class Writer
{
public:
    Writer(Types& types, bool tagged) : AllTypes(types), Tagged(tagged) {}
    Types& AllTypes;
    /// True for saves: every object, list and map starts with "$type".
    bool Tagged;
};

/// Copies fields from one object to another. Code that copies a whole tree also redirects references inside it.
class Copier
{
public:
    explicit Copier(Types& types) : AllTypes(types) {}
    Types& AllTypes;
};

/// The operations on fields of one C++ type, for code that does not know that type.
struct ValueType
{
    TypeKey Key;
    ValueKind Kind;
    void (*Read)(Reader& reader, const Node& node, void* into);
    Node (*Write)(Writer& writer, const void* value);
    void (*Copy)(Copier& copier, const void* from, void* to);
    /// The tag in saved records, such as "System.Int32, Selvane".
    std::string (*Tag)(Types& types);
    std::span<const EnumEntry> (*Enumerators)();
    /// For assets: the kind to load.
    TypeKey AssetKind;
};

/// Defines how values of T are read, written and copied: `Kind`, `Read`, `Write`, `Tag` and, if a plain copy is not
/// enough, `Copy`. Values.h covers the usual types. A class with a Describe function needs no ValueOps.
template <class T>
struct ValueOps;

namespace detail
{
template <class T>
constexpr ValueType MakeValueType()
{
    using Ops = ValueOps<T>;
    ValueType type{};
    type.Key = KeyOf<T>();
    type.Kind = Ops::Kind;
    type.Read = [](Reader& reader, const Node& node, void* into) { Ops::Read(reader, node, *static_cast<T*>(into)); };
    type.Write = [](Writer& writer, const void* value) { return Ops::Write(writer, *static_cast<const T*>(value)); };
    type.Copy = [](Copier& copier, const void* from, void* to)
    {
        if constexpr (requires(const T& a, T& b) { Ops::Copy(copier, a, b); })
            Ops::Copy(copier, *static_cast<const T*>(from), *static_cast<T*>(to));
        else
            *static_cast<T*>(to) = *static_cast<const T*>(from);
    };
    type.Tag = [](Types& types) { return Ops::Tag(types); };
    type.Enumerators = []() -> std::span<const EnumEntry>
    {
        if constexpr (std::is_enum_v<T>)
            return EnumEntries<T>();
        else
            return {};
    };
    if constexpr (requires { Ops::AssetKind; })
        type.AssetKind = Ops::AssetKind;
    return type;
}
} // namespace detail

template <class T>
inline constexpr ValueType ValueTypeOf = detail::MakeValueType<T>();

} // namespace tarnwick
