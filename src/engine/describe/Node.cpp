/*
 * Holds JSON as a tree of nodes, and reads and writes it. ParseJson checks the length, then lets
 * the library's event parser walk the text through LineCounter, which keeps line numbers in an
 * array that NodeBuilder shares. The builder hangs each value under the innermost open list or
 * record, and checks depth and number of values as the tree grows. Errors leave as DataError.
 * WriteJson walks the tree recursively, and marks on the nodes decide how their numbers are
 * spelled.
 */
#include "engine/describe/Node.h"
#include "engine/base/Text.h"
#include <algorithm>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>

namespace tarnwick
{

// The base class is initialised first, so the message is complete before `file` is moved into
// File.
DataError::DataError(std::string file, int line, const std::string& what)
    : std::runtime_error(file.empty() ? what : file + ":" + std::to_string(line) + ": " + what), File(std::move(file)),
      Line(line)
{
}

Node::Node() = default;
Node::Node(Kind kind) : _kind(kind) {}
Node::Node(const Node&) = default;
Node::Node(Node&&) noexcept = default;
Node& Node::operator=(const Node&) = default;
Node& Node::operator=(Node&&) noexcept = default;
Node::~Node() = default;

Node Node::Of(bool value)
{
    Node node(Kind::Bool);
    node._whole = value;
    return node;
}
Node Node::Of(int64_t value)
{
    Node node(Kind::Whole);
    node._whole = value;
    return node;
}
// Keeps the bits: 2^64 - 1 is stored as -1, and the mark tells Real and write to read it as
// unsigned again.
Node Node::OfUnsigned(uint64_t value)
{
    Node node = Of(static_cast<int64_t>(value));
    node._unsigned = true;
    return node;
}
Node Node::Of(double value)
{
    Node node(Kind::Real);
    node._real = value;
    return node;
}
// Widening to double loses nothing, but without the mark 0.1f would be written as
// 0.10000000149011612.
Node Node::OfFloat(float value)
{
    Node node = Of(static_cast<double>(value));
    node._single = true;
    return node;
}
Node Node::Of(std::string value)
{
    Node node(Kind::Text);
    node._text = std::move(value);
    return node;
}

const char* Node::KindName() const
{
    // The order must match Kind, whose value is the index.
    const char* names[] = {"null", "true or false", "a whole number", "a number", "text", "a list", "a record"};
    return names[static_cast<int>(_kind)];
}

double Node::Real() const
{
    if (_kind == Kind::Real)
        return _real;
    return _unsigned ? static_cast<double>(static_cast<uint64_t>(_whole)) : static_cast<double>(_whole);
}

// Searches from the front, so the first of several members with the same name is found.
const Node* Node::Find(std::string_view name) const
{
    for (const Member& member : _members)
        if (member.first == name)
            return &member.second;
    return nullptr;
}
Node* Node::Find(std::string_view name) { return const_cast<Node*>(static_cast<const Node*>(this)->Find(name)); }
// The returned reference is valid until the next Add to the same node, which may move the members
// in memory. The same holds for items.
Node& Node::Add(std::string name, Node value)
{
    return _members.emplace_back(std::move(name), std::move(value)).second;
}
Node& Node::Add(Node item) { return _items.emplace_back(std::move(item)); }

bool Node::Same(const Node& other) const
{
    // Two whole numbers are compared by their bits, because as doubles 2^53 and 2^53 + 1 would be
    // equal. A mixed pair goes through Real, so 3 and 3.0 are the same.
    if (IsNumber() && other.IsNumber())
        return Is(Kind::Whole) && other.Is(Kind::Whole) ? _whole == other._whole : Real() == other.Real();
    // `_real` needs no comparison here, because two numbers have already returned above.
    if (_kind != other._kind || _whole != other._whole || _text != other._text ||
        _items.size() != other._items.size() || _members.size() != other._members.size())
        return false;
    for (size_t i = 0; i < _items.size(); ++i)
        if (!_items[i].Same(other._items[i]))
            return false;
    // The counts are equal at this point, so with unique names it is enough to find each of these
    // members in `other`.
    for (size_t i = 0; i < _members.size(); ++i)
    {
        // Usually the order is the same.
        const Member& mine = _members[i];
        const Node* theirs = other._members[i].first == mine.first ? &other._members[i].second : other.Find(mine.first);
        if (!theirs || !mine.second.Same(*theirs))
            return false;
    }
    return true;
}

namespace
{
/// Iterates over the text and tracks the line of the last non-blank character, where the value that was just read ends.
class LineCounter
{
public:
    using iterator_category = std::input_iterator_tag;
    using value_type = char;
    using difference_type = std::ptrdiff_t;
    using pointer = const char*;
    using reference = const char&;

    // `lines` has three entries: the current line, the line of the last non-blank character, and
    // that of the non-blank character before it. Copies share the array, so each character may be
    // stepped over only once, or its line break would count twice.
    LineCounter(const char* at, int* lines) : _at(at), _lines(lines) {}
    reference operator*() const { return *_at; }
    LineCounter& operator++()
    {
        if (*_at == '\n')
            ++_lines[0];
        else if (*_at != ' ' && *_at != '\t' && *_at != '\r')
        {
            _lines[2] = _lines[1]; // after a number, the parser is one character ahead
            _lines[1] = _lines[0];
        }
        ++_at;
        return *this;
    }
    LineCounter operator++(int)
    {
        LineCounter before = *this;
        ++*this;
        return before;
    }
    bool operator==(const LineCounter& other) const { return _at == other._at; }
    bool operator!=(const LineCounter& other) const { return _at != other._at; }

private:
    const char* _at;
    int* _lines;
};

// Receives the parser's events in the order of the text. `_open` is the path from the root to the
// innermost list or record. `_names` runs parallel to it and holds, for each open record, the key
// that waits for its value; for a list the entry stays unused. open and close must change both
// together.
class NodeBuilder
{
public:
    using number_integer_t = int64_t;
    using number_unsigned_t = uint64_t;
    using number_float_t = double;
    using string_t = std::string;
    using binary_t = nlohmann::json::binary_t;

    NodeBuilder(const std::string& file, const ParseLimits& limits, int* lines)
        : _file(file), _limits(limits), _lines(lines)
    {
    }

    bool null() { return add(Node()); }
    bool boolean(bool value) { return add(Node::Of(value)); }
    bool number_integer(int64_t value) { return add(Node::Of(value), true); }
    bool number_unsigned(uint64_t value)
    {
        // Whole numbers without a minus sign arrive here. Those that fit are stored as signed, so
        // 5 is the same kind of node as one made by code, and the mark is left for values above
        // INT64_MAX.
        return add(value > INT64_MAX ? Node::OfUnsigned(value) : Node::Of(static_cast<int64_t>(value)), true);
    }
    bool number_float(double value, const std::string&) { return add(Node::Of(value), true); }
    bool string(std::string& value) { return add(Node::Of(std::move(value))); }
    bool binary(binary_t&) { return false; }
    bool start_object(size_t) { return open(Node::Kind::Record); }
    bool start_array(size_t) { return open(Node::Kind::List); }
    bool key(std::string& name)
    {
        _names.back() = std::move(name);
        return true;
    }
    bool end_object() { return close(); }
    bool end_array() { return close(); }
    bool parse_error(size_t, const std::string&, const nlohmann::json::exception& error)
    {
        std::string what = error.what(); // "[json.exception…] parse error at line …: description"
        // Other errors, such as a number too large for a double, lack this phrase and are passed
        // on from the start of their message.
        size_t from = what.find("syntax error");
        // It quotes the text that was read last. Strangers must not fill the log with a long one.
        constexpr size_t longest = 300;
        throw DataError(_file, _lines[0], what.substr(from == std::string::npos ? 0 : from, longest));
    }
    Node Result;

private:
    bool add(Node node, bool number = false)
    {
        node.Line = number ? _lines[2] : _lines[1];
        place(std::move(node));
        return true;
    }
    Node& place(Node node)
    {
        // Lists and records count as values too, keys do not.
        if (++_count > _limits.Values)
            throw DataError(_file, node.Line, "too many values");
        // With nothing open this is the root. open then keeps the address of Result, so the
        // builder must not be moved during parsing.
        if (_open.empty())
            return Result = std::move(node);
        Node& parent = *_open.back();
        return parent.Is(Node::Kind::List) ? parent.Add(std::move(node))
                                           : parent.Add(std::move(_names.back()), std::move(node));
    }
    bool open(Node::Kind kind)
    {
        // With a Depth of 64, the 64th level still opens and the 65th fails. This also bounds the
        // recursion of write and Same on a parsed tree.
        if (static_cast<int>(_open.size()) >= _limits.Depth)
            throw DataError(_file, _lines[1], "nested too deeply");
        Node node = kind == Node::Kind::List ? Node::MakeList() : Node::MakeRecord();
        node.Line = _lines[1];
        // A parent's list does not grow while its child is open, so the address stays valid.
        _open.push_back(&place(std::move(node)));
        _names.emplace_back();
        return true;
    }
    bool close()
    {
        _open.pop_back();
        _names.pop_back();
        return true;
    }
    // These refer to the arguments of ParseJson, so the builder must not outlive that call.
    const std::string& _file;
    const ParseLimits& _limits;
    int* _lines;
    int _count = 0;
    std::vector<Node*> _open;
    std::vector<std::string> _names;
};
} // namespace

Node ParseJson(std::string_view text, const std::string& file, const ParseLimits& limits)
{
    if (text.size() > limits.Characters)
        throw DataError(file, 1, "the text is too long");
    // Removes the UTF-8 byte order mark that some editors put in front.
    if (text.starts_with("\xEF\xBB\xBF"))
        text.remove_prefix(3);
    int lines[3] = {1, 1, 1};
    NodeBuilder builder(file, limits, lines);
    LineCounter from(text.data(), lines), to(text.data() + text.size(), lines);
    // With `isWholeText`, anything but blanks and comments after the value is an error.
    constexpr bool isWholeText = true, mayHaveComments = true;
    if (!nlohmann::json::sax_parse(from, to, &builder, nlohmann::json::input_format_t::json, isWholeText,
                                   mayHaveComments))
        throw DataError(file, lines[0], "not valid JSON");
    // Result is a member, so without the move the whole tree would be copied.
    return std::move(builder.Result);
}

namespace
{
template <class F>
std::string shortest(F value)
{
    // JSON has no such numbers, so they are written as quoted text.
    if (!std::isfinite(value))
        return std::isnan(value) ? "\"NaN\"" : value > 0 ? "\"Infinity\"" : "\"-Infinity\"";
    // Use an exponent only where there would be a long row of zeros.
    const F size = std::abs(value);
    // 0.00001 is still written plainly, but 0.000001 becomes 1e-06 and 10^15 becomes 1e+15. The
    // limits also keep the text far shorter than the buffer: 1e300 would need 301 digits.
    const bool isPlain = size == 0 || (size >= F(1e-5) && size < F(1e15));
    char text[64];
    auto end = std::to_chars(text, text + sizeof text, value,
                             isPlain ? std::chars_format::fixed : std::chars_format::scientific)
                   .ptr;
    std::string result(text, end);
    // 3 becomes 3.0, so that it reads back as Real and not as Whole. A text with an exponent
    // already does.
    if (result.find_first_of(".e") == std::string::npos)
        result += ".0";
    return result;
}

void appendText(std::string& into, std::string_view text)
{
    // A stray byte, for example from a truncated name, would make the whole file unreadable.
    std::string clean;
    // Plain ASCII is valid as it is and skips the conversion. `text` becomes a view of `clean`,
    // which is why that is declared outside the condition.
    if (std::any_of(text.begin(), text.end(), [](char c) { return static_cast<unsigned char>(c) >= 0x80; }))
        text = clean = FromCodePoints(ToCodePoints(text));
    into += '"';
    // Append characters that need no escaping in one piece.
    size_t done = 0;
    for (size_t i = 0; i < text.size(); ++i)
    {
        const char c = text[i];
        if (static_cast<unsigned char>(c) >= 0x20 && c != '"' && c != '\\')
            continue;
        // For a"b, the quote at 1 first appends the "a" before it and sets `done` to 2; the "b"
        // follows after the loop.
        into += text.substr(done, i - done);
        done = i + 1;
        switch (c)
        {
        case '"':
            into += "\\\"";
            break;
        case '\\':
            into += "\\\\";
            break;
        case '\n':
            into += "\\n";
            break;
        case '\r':
            into += "\\r";
            break;
        case '\t':
            into += "\\t";
            break;
        case '\b':
            into += "\\b";
            break;
        case '\f':
            into += "\\f";
            break;
        default:
            char code[8];
            std::snprintf(code, sizeof code, "\\u%04x", c);
            into += code;
        }
    }
    // If the last character was escaped, `done` equals the size and this appends nothing.
    into += text.substr(done);
    into += '"';
}
} // namespace

// NaN and the infinities come back with their quotation marks.
std::string FloatText(float value) { return shortest(value); }
std::string FloatText(double value) { return shortest(value); }

/// `indent` is the depth, or below zero to write everything on one line.
void write(std::string& into, const Node& node, int indent)
{
    // -1 is passed down unchanged, so one-line mode holds at all depths.
    int deeper = indent < 0 ? -1 : indent + 1;
    auto line = [&](int depth)
    {
        if (indent >= 0)
            into += '\n', into.append(depth * 2, ' ');
    };
    switch (node._kind)
    {
    case Node::Kind::None:
        into += "null";
        break;
    case Node::Kind::Bool:
        into += node._whole ? "true" : "false";
        break;
    case Node::Kind::Whole:
        into += node._unsigned ? std::to_string(static_cast<uint64_t>(node._whole)) : std::to_string(node._whole);
        break;
    case Node::Kind::Real:
        into += node._single ? shortest(static_cast<float>(node._real)) : shortest(node._real);
        break;
    case Node::Kind::Text:
        appendText(into, node._text);
        break;
    case Node::Kind::List:
        into += '[';
        for (size_t i = 0; i < node._items.size(); ++i)
        {
            if (i)
                into += ',';
            line(deeper);
            write(into, node._items[i], deeper);
        }
        // An empty list stays "[]" on one line. Records do the same.
        if (!node._items.empty())
            line(indent);
        into += ']';
        break;
    case Node::Kind::Record:
        into += '{';
        for (size_t i = 0; i < node._members.size(); ++i)
        {
            if (i)
                into += ',';
            line(deeper);
            appendText(into, node._members[i].first);
            into += indent < 0 ? ":" : ": ";
            write(into, node._members[i].second, deeper);
        }
        if (!node._members.empty())
            line(indent);
        into += '}';
        break;
    }
}

std::string WriteJson(const Node& node, bool indented)
{
    std::string text;
    write(text, node, indented ? 0 : -1);
    return text;
}

} // namespace tarnwick
