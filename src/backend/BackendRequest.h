#pragma once
#include "backend/BackendGames.h"
#include "engine/describe/Node.h"

namespace tarnwick
{

/// Thrown when the backend refuses a request.
class BackendRefusal : public std::runtime_error
{
public:
    BackendRefusal(int status, std::string name, const std::string& message, Node details = Node::MakeRecord())
        : std::runtime_error(message), Status(status), Name(std::move(name)), Details(std::move(details))
    {
    }
    /// The HTTP status.
    int Status;
    std::string Name;
    Node Details;
};

/// The fields of a request. Missing fields read as empty, 0 or false. Fields with a wrong type or too much data throw a
/// BackendRefusal.
class BackendRequest
{
public:
    explicit BackendRequest(const Node& body);

    const Node* Find(std::string_view name) const;
    std::string Text(std::string_view name, size_t longest = 200) const;
    int64_t Whole(std::string_view name, int64_t lowest, int64_t highest) const;
    bool Flag(std::string_view name) const;
    std::vector<std::string> Texts(std::string_view name) const;
    GameTags Tags(std::string_view name) const;
    /// Reads the fields "Includes" and "Excludes" inside the field of that name. Each is a list of {"Data": tags}.
    GameTagFilter Filter(std::string_view name) const;

private:
    const Node* find(std::string_view name, Node::Kind kind) const;

    const Node& _body;
};

} // namespace tarnwick
