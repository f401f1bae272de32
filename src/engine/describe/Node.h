#pragma once
#include <cstdint>
#include <stdexcept>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace tarnwick
{

/// A mistake in a data file, a save or a message, with its file and line.
class DataError : public std::runtime_error
{
public:
    DataError(std::string file, int line, const std::string& what);
    std::string File;
    int Line;
};

/// One value of a parsed text, with its line number. Members keep their order.
class Node
{
public:
    enum class Kind : uint8_t
    {
        None,
        Bool,
        Whole,
        Real,
        Text,
        List,
        Record
    };
    using Member = std::pair<std::string, Node>;

    // Not inline, because nearly every source file would have to compile them, including the code of the vectors.
    Node();
    Node(const Node&);
    Node(Node&&) noexcept;
    Node& operator=(const Node&);
    Node& operator=(Node&&) noexcept;
    ~Node();

    static Node Of(bool value);
    static Node Of(int64_t value);
    static Node Of(double value);
    static Node OfUnsigned(uint64_t value);
    /// Written with only as many digits as a float needs.
    static Node OfFloat(float value);
    static Node Of(std::string value);
    static Node MakeList() { return Node(Kind::List); }
    static Node MakeRecord() { return Node(Kind::Record); }

    Kind Type() const { return _kind; }
    bool Is(Kind kind) const { return _kind == kind; }
    bool IsNone() const { return _kind == Kind::None; }
    bool IsNumber() const { return _kind == Kind::Whole || _kind == Kind::Real; }
    /// "a text", "a list" and so on, for error messages.
    const char* KindName() const;

    bool Bool() const { return _whole != 0; }
    /// Whole numbers above the signed range are returned with the same bits (see IsUnsigned).
    int64_t Whole() const { return _whole; }
    bool IsUnsigned() const { return _unsigned; }
    double Real() const;
    const std::string& Text() const { return _text; }
    const std::vector<Node>& Items() const { return _items; }
    std::vector<Node>& Items() { return _items; }
    const std::vector<Member>& Members() const { return _members; }
    std::vector<Member>& Members() { return _members; }
    /// Returns the member with that name, or null.
    const Node* Find(std::string_view name) const;
    Node* Find(std::string_view name);
    Node& Add(std::string name, Node value);
    Node& Add(Node item);

    /// True if the content is the same. The order of members and the line numbers do not matter.
    bool Same(const Node& other) const;

    int Line = 0;

private:
    friend void write(std::string&, const Node&, int);
    explicit Node(Kind kind);

    Kind _kind = Kind::None;
    bool _unsigned = false;
    bool _single = false;
    int64_t _whole = 0;
    double _real = 0;
    std::string _text;
    std::vector<Node> _items;
    std::vector<Member> _members;
};

/// The maximum size of a text. Code that reads texts from peers or downloads sets its own limits.
struct ParseLimits
{
    int Depth = 64;
    size_t Characters = 64 << 20;
    /// Two characters of text can create a value, which takes a hundred bytes of memory.
    int Values = 2 << 20;
};

/// Reads JSON. Comments are allowed. Throws DataError with `file` and the line.
Node ParseJson(std::string_view text, const std::string& file = {}, const ParseLimits& limits = {});

/// Writes JSON without white space, or indented for files that people read.
std::string WriteJson(const Node& node, bool indented = false);
/// Returns the shortest form that reads back unchanged. Whole numbers end in ".0".
std::string FloatText(float value);
std::string FloatText(double value);

} // namespace tarnwick
