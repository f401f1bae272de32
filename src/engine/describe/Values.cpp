/*
 * Converts between parsed nodes and C++ values, using the field lists of TypeInfo to handle
 * classes it does not know. ReadFields and WriteFields walk an object's members and hand each one
 * to the functions of its ValueType, while the Reader checks kinds and ranges and turns a mismatch
 * into a DataError with a line. Tags are written by TagOf, TagOfList and TagOfMap, and TypeNamedIn
 * and ItemsIn check them on the way back, so both sides must agree on the text.
 */
#include "engine/describe/Values.h"
#include <cmath>
#include <cstring>

namespace tarnwick
{

std::shared_ptr<Asset> Reader::FindAsset(TypeKey, const std::string& path, const Node& at)
{
    Fail(at, "'" + path + "': assets cannot be used here");
}

// An exception from the hook is rethrown as a DataError with the object's line and goes through
// FieldFailed, so the reader decides whether loading stops.
void Reader::Finish(const TypeInfo& type, void* object, const Node& at)
{
    if (!type.AfterReading)
        return;
    try
    {
        type.AfterReading(object);
    }
    catch (const std::exception& error)
    {
        FieldFailed(DataError(File, at.Line, type.Name + " cannot be used: " + error.what()));
    }
}

const Node& Reader::Expect(const Node& node, Node::Kind kind) const
{
    if (!node.Is(kind))
    {
        // An empty node of the wanted kind is made only to get its name for the message. Kinds
        // other than Bool, Text and List are reported as a record.
        Node wanted = kind == Node::Kind::Bool   ? Node::Of(false)
                      : kind == Node::Kind::Text ? Node::Of(std::string())
                      : kind == Node::Kind::List ? Node::MakeList()
                                                 : Node::MakeRecord();
        Fail(node, std::string("expected ") + wanted.KindName() + ", found " + node.KindName());
    }
    return node;
}

// A real number without a fraction counts as whole: 3.0 gives 3, but 3.5 fails. The limit of 9e15
// lies just below 2^53, up to which a double holds each whole number exactly.
int64_t Reader::Whole(const Node& node, int64_t low, int64_t high) const
{
    int64_t value = node.Whole();
    if (node.Is(Node::Kind::Real) && node.Real() == std::trunc(node.Real()) && std::abs(node.Real()) < 9e15)
        value = static_cast<int64_t>(node.Real());
    else if (!node.Is(Node::Kind::Whole))
        Fail(node, std::string("expected a whole number, found ") + node.KindName());
    if (value < low || value > high || node.IsUnsigned())
        Fail(node, "the number is out of range");
    return value;
}

// JSON has no literals for NaN and the infinities, so they are accepted as texts with exactly this
// spelling.
double Reader::Real(const Node& node) const
{
    if (node.IsNumber())
        return node.Real();
    if (node.Is(Node::Kind::Text))
    {
        if (node.Text() == "NaN")
            return std::numeric_limits<double>::quiet_NaN();
        if (node.Text() == "Infinity" || node.Text() == "-Infinity")
            return node.Text()[0] == '-' ? -std::numeric_limits<double>::infinity()
                                         : std::numeric_limits<double>::infinity();
    }
    Fail(node, std::string("expected a number, found ") + node.KindName());
}

float Reader::Float(const Node& node) const
{
    // The shortest text for the largest float is a number slightly above it.
    constexpr double roundsToInfinity = 0x1.ffffffp127;
    double value = Real(node);
    if (std::isfinite(value) && std::abs(value) >= roundsToInfinity)
        Fail(node, "the number is out of range");
    return static_cast<float>(value);
}

// Fields without a member in the node keep the value they had. Each member has its own try block,
// so if FieldFailed returns, reading goes on with the next one and Finish still runs at the end.
void ReadFields(Reader& reader, const TypeInfo& type, const Node& node, void* into)
{
    for (const auto& [name, member] : reader.Expect(node, Node::Kind::Record).Members())
    {
        if (name == "$type" || name == "$enabled" || name == "$new") // these describe the object and are not fields
            continue;
        const FieldInfo* field = type.FindField(name);
        try
        {
            // The addresses are compared because Find returns one node per name, so a second
            // member with that name is a different node. Without the flag, both are read in order.
            if (reader.UnknownMembersFail && node.Find(name) != &member)
                reader.Fail(member, "'" + name + "' is given twice");
            if (!field || field->RunTimeOnly)
            {
                if (reader.UnknownMembersFail)
                    reader.Fail(member, type.Name + " has no field '" + name + "'");
                continue;
            }
            bool isNumber = field->Type->Kind == ValueKind::Real || field->Type->Kind == ValueKind::Whole;
            // The check comes before Read, so a refused number never reaches the field. The
            // condition is negated so that NaN, for which both comparisons are false, fails too.
            if (field->HasRange && isNumber && !member.IsNone())
                if (double value = reader.Real(member); !(value >= field->Lowest && value <= field->Highest))
                    reader.Fail(member, type.Name + "." + name + " must be between " + FloatText(field->Lowest) +
                                            " and " + FloatText(field->Highest));
            field->Type->Read(reader, member, field->In(into));
        }
        catch (const DataError& error)
        {
            reader.FieldFailed(error);
        }
    }
    reader.Finish(type, into, node);
}

Node WriteFields(Writer& writer, const TypeInfo& type, const void* from)
{
    Node record = Node::MakeRecord();
    record.Members().reserve(type.Fields.size() + 1);
    // The tag must be the first member, because TypeNamedIn looks for it only there.
    if (writer.Tagged)
        record.Add("$type", Node::Of(TagOf(type)));
    for (const FieldInfo& field : type.Fields)
        if (!field.RunTimeOnly)
            record.Add(std::string(field.Name), field.Type->Write(writer, field.In(from)));
    return record;
}

// Run-time fields are copied too, and AfterReading is not called. Both objects must be of class
// `type`, since the same offsets are applied to each.
void CopyFields(Copier& copier, const TypeInfo& type, const void* from, void* to)
{
    for (const FieldInfo& field : type.Fields)
        field.Type->Copy(copier, field.In(from), field.In(to));
}

// Chooses the class for a record: the one in its tag, or `expected` if the first member is no tag.
// The result is `expected` or derives from it.
const TypeInfo& TypeNamedIn(Reader& reader, const Node& node, const TypeInfo& expected)
{
    const auto& members = reader.Expect(node, Node::Kind::Record).Members();
    if (members.empty() || members[0].first != "$type")
        return expected;
    std::string name = reader.Expect(members[0].second, Node::Kind::Text).Text();
    // Drops what follows the last comma: "Outer+Inner, Tarnwick" becomes "Outer+Inner". A name
    // without a comma stays whole, since rfind then returns npos.
    name = name.substr(0, name.rfind(", "));
    // The expected type is compared first, so it is accepted even if it was never added by name.
    const TypeInfo* named = name == expected.Name ? &expected : reader.AllTypes.Find(name);
    if (!named)
        reader.Fail(node, "'" + name + "' is not a known type");
    if (!named->Is(expected))
        reader.Fail(node, "expected " + expected.Name + ", found " + name);
    return *named;
}

std::string TagOf(const TypeInfo& type) { return type.Name + ", Tarnwick"; }

// Accepts both forms that TaggedList produces: a bare list, or a record with "$values". A missing
// "$type" is allowed, but one that is present must equal `tag` completely. The result refers into
// `node`, which must outlive it.
const std::vector<Node>& ItemsIn(Reader& reader, const Node& node, const std::string& tag)
{
    if (!node.Is(Node::Kind::Record))
        return reader.Expect(node, Node::Kind::List).Items();
    const Node* type = node.Find("$type");
    const Node* values = node.Find("$values");
    if (!values)
        reader.Fail(node, "expected a list, found a record");
    if (type && reader.Expect(*type, Node::Kind::Text).Text() != tag)
        reader.Fail(node, "expected " + tag + ", found " + type->Text());
    return reader.Expect(*values, Node::Kind::List).Items();
}

Node TaggedList(Writer& writer, std::string tag, Node list)
{
    if (!writer.Tagged)
        return list;
    Node record = Node::MakeRecord();
    record.Add("$type", Node::Of(std::move(tag)));
    record.Add("$values", std::move(list));
    return record;
}

// Each character of `names` stands for one float, and `into` must have room for them all. A list
// must have exactly that many items. A record may be partial: with names "xyz", a record with x
// and z sets into[0] and into[2] and leaves into[1] alone. Other members, such as "$type", are
// ignored.
void ReadNumbers(Reader& reader, const Node& node, const char* names, float* into)
{
    size_t count = std::strlen(names);
    if (node.Is(Node::Kind::List))
    {
        if (node.Items().size() != count)
            reader.Fail(node, "expected " + std::to_string(count) + " numbers");
        for (size_t i = 0; i < count; ++i)
            into[i] = reader.Float(node.Items()[i]);
        return;
    }
    for (const auto& [name, member] : reader.Expect(node, Node::Kind::Record).Members())
        for (size_t i = 0; i < count; ++i)
            if (name.size() == 1 && name[0] == names[i])
                into[i] = reader.Float(member);
}

Node WriteNumbers(Writer& writer, const char* tag, const char* names, const float* from)
{
    Node record = Node::MakeRecord();
    if (writer.Tagged)
        record.Add("$type", Node::Of(std::string(tag)));
    for (size_t i = 0; names[i]; ++i)
        record.Add(std::string(1, names[i]), Node::OfFloat(from[i]));
    return record;
}

void ValueOps<Colour>::Read(Reader& reader, const Node& node, Colour& into)
{
    if (node.IsNone())
        into = Colour::Clear();
    else if (node.Is(Node::Kind::Text))
    {
        if (!Colour::FromHex(node.Text(), into))
            reader.Fail(node, "'" + node.Text() + "' is not a colour");
    }
    else if (node.Is(Node::Kind::List) && node.Items().size() == 3)
    {
        // Passing the address of R fills the following members as an array, so R, G, B and A must
        // stay adjacent and in this order. Three numbers leave out alpha, which becomes 1.
        ReadNumbers(reader, node, "rgb", &into.R);
        into.A = 1;
    }
    else
    {
        // ReadNumbers would silently keep the old value of a missing part, so a record must name
        // all four.
        if (node.Is(Node::Kind::Record))
            for (const char* part : {"a", "r", "g", "b"})
                if (!node.Find(part))
                    reader.Fail(node, std::string("the colour has no '") + part + "'");
        ReadNumbers(reader, node, "rgba", &into.R);
    }
}

// No "$type" is written, even for a tagged writer. The order a, r, g, b does not matter for
// reading, which goes by name.
Node ValueOps<Colour>::Write(Writer&, const Colour& value)
{
    Node record = Node::MakeRecord();
    record.Add("a", Node::OfFloat(value.A));
    record.Add("r", Node::OfFloat(value.R));
    record.Add("g", Node::OfFloat(value.G));
    record.Add("b", Node::OfFloat(value.B));
    return record;
}

// For an object that already exists as a `type`: a derived class named in the tag cannot be put in
// its place, so it is refused. Comparing addresses is enough, because each type has one TypeInfo.
void ReadExactly(Reader& reader, const TypeInfo& type, const Node& node, void* into)
{
    const TypeInfo& named = TypeNamedIn(reader, node, type);
    if (&named != &type)
        reader.Fail(node, "expected exactly " + type.Name + ", found " + named.Name);
    ReadFields(reader, type, node, into);
}

// A number only has to lie within low..high and need not belong to an enumerator. A text must be a
// known name, and its value must also fit the range.
int64_t ReadEnumerator(Reader& reader, const Node& node, std::span<const EnumEntry> entries, std::string_view typeName,
                       int64_t low, int64_t high)
{
    if (!node.Is(Node::Kind::Text))
        return reader.Whole(node, low, high);
    int64_t value = 0;
    if (!ValueInEnum(entries, node.Text(), value) || value < low || value > high)
        reader.Fail(node, "'" + node.Text() + "' is not a value of " + std::string(typeName));
    return value;
}

// With "System.Int32, Selvane" the result is "System.Collections.Generic.List`1[[System.Int32,
// Selvane]], Selvane". The inner brackets keep the item's own comma apart from the outer one, so
// tags can be nested.
std::string TagOfList(const std::string& itemTag)
{
    return "System.Collections.Generic.List`1[[" + itemTag + "]], Selvane";
}

std::string TagOfMap(const std::string& keyTag, const std::string& itemTag)
{
    return "System.Collections.Generic.Dictionary`2[[" + keyTag + "],[" + itemTag + "]], Selvane";
}

} // namespace tarnwick
