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

/// Tells C++ types apart without their names: the address of a constant of each type's own.
using TypeKey = const char*;
template <class T>
inline constexpr char TypeMark = 0;
template <class T>
constexpr TypeKey KeyOf()
{
    return &TypeMark<T>;
}

/// What a value is, for those who show or edit it without knowing its C++ type.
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

/// How a text is read: by whom, out of which file, and with what it may be joined to.
class Reader
{
public:
    explicit Reader(Types& types, std::string file = {}) : AllTypes(types), File(std::move(file)) {}
    virtual ~Reader() = default;

    /// The asset of that kind, or none. Throws DataError where files may not name assets.
    virtual std::shared_ptr<Asset> FindAsset(TypeKey kind, const std::string& path, const Node& at);
    [[noreturn]] void Fail(const Node& at, const std::string& what) const { throw DataError(File, at.Line, what); }
    /// Fails unless the node is of that kind.
    const Node& Expect(const Node& node, Node::Kind kind) const;
    /// The number itself, or fails: no text, no fraction in a whole number, nothing outside low..high.
    int64_t Whole(const Node& node, int64_t low, int64_t high) const;
    double Real(const Node& node) const;
    float Float(const Node& node) const;

    Types& AllTypes;
    std::string File;
    /// In records the constructor's lists and maps are added to; in scenes and templates a list replaces the old one.
    bool AddToLists = false;
    /// Records of older or newer versions may hold members that are no longer known; in scenes that is a mistake.
    bool UnknownMembersFail = false;
    /// All fields of an object were read: its own hook has its turn.
    virtual void Finish(const TypeInfo& type, void* object, const Node& at);
    /// A field that cannot be read: in scenes it is logged and skipped; in records everything fails.
    virtual void FieldFailed(const DataError& error) { throw error; }
};

/// How values are written: for saves, or plainly.
class Writer
{
public:
    Writer(Types& types, bool tagged) : AllTypes(types), Tagged(tagged) {}
    Types& AllTypes;
    /// Objects, lists and maps open with "$type".
    bool Tagged;
};

/// Copies fields from one object to another; whoever copies a tree redirects its inner references.
class Copier
{
public:
    explicit Copier(Types& types) : AllTypes(types) {}
    Types& AllTypes;
};

/// All that can be done with a field of one C++ type, whatever that type is.
struct ValueType
{
    TypeKey Key;
    ValueKind Kind;
    void (*Read)(Reader& reader, const Node& node, void* into);
    Node (*Write)(Writer& writer, const void* value);
    void (*Copy)(Copier& copier, const void* from, void* to);
    /// The tag of saved records, "System.Int32, Selvane".
    std::string (*Tag)(Types& types);
    std::span<const EnumEntry> (*Enumerators)();
    /// Of assets: the kind they are looked up by.
    TypeKey AssetKind;
};

/// Says how values of T are read, written and copied: `Kind`, `Read`, `Write`, `Tag` and, where a plain copy will not
/// do, `Copy`. Values.h has the usual ones; a class of one's own with a Describe function needs none.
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
