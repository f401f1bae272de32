#include "backend/BackendRequest.h"

namespace tarnwick
{

namespace
{
constexpr size_t mostItems = 5000, longestItem = 200;

[[noreturn]] void refuseField(std::string_view name, const char* what)
{
    throw BackendRefusal(400, "InvalidParams", "'" + std::string(name) + "' " + what);
}

const std::string& shortText(std::string_view name, const Node& item)
{
    if (!item.Is(Node::Kind::Text) || item.Text().size() > longestItem)
        refuseField(name, "can only contain short texts");
    return item.Text();
}
} // namespace

BackendRequest::BackendRequest(const Node& body) : _body(body)
{
    if (!body.Is(Node::Kind::Record))
        throw BackendRefusal(400, "InvalidParams", "The fields of an operation must be a JSON object");
}

const Node* BackendRequest::Find(std::string_view name) const
{
    const Node* found = _body.Find(name);
    return found && !found->IsNone() ? found : nullptr;
}

const Node* BackendRequest::find(std::string_view name, Node::Kind kind) const
{
    const Node* found = Find(name);
    if (found && !found->Is(kind))
        refuseField(name, (std::string("cannot be ") + found->KindName()).c_str());
    if (found && (found->Items().size() > mostItems || found->Members().size() > mostItems))
        refuseField(name, "has too many items");
    return found;
}

std::string BackendRequest::Text(std::string_view name, size_t longest) const
{
    const Node* found = find(name, Node::Kind::Text);
    if (found && found->Text().size() > longest)
        refuseField(name, "is too long");
    return found ? found->Text() : "";
}

int64_t BackendRequest::Whole(std::string_view name, int64_t lowest, int64_t highest) const
{
    const Node* found = find(name, Node::Kind::Whole);
    const int64_t value = found ? found->Whole() : 0;
    if (found && (found->IsUnsigned() || value < lowest || value > highest))
        refuseField(name, "is out of range");
    return value;
}

bool BackendRequest::Flag(std::string_view name) const
{
    const Node* found = find(name, Node::Kind::Bool);
    return found && found->Bool();
}

std::vector<std::string> BackendRequest::Texts(std::string_view name) const
{
    std::vector<std::string> texts;
    const Node* found = find(name, Node::Kind::List);
    for (const Node& item : found ? found->Items() : std::vector<Node>())
        texts.push_back(shortText(name, item));
    return texts;
}

GameTags BackendRequest::Tags(std::string_view name) const
{
    GameTags tags;
    const Node* found = find(name, Node::Kind::Record);
    for (const auto& [tag, value] : found ? found->Members() : std::vector<Node::Member>())
        tags[tag.substr(0, longestItem)] = shortText(name, value);
    return tags;
}

GameTagFilter BackendRequest::Filter(std::string_view name) const
{
    GameTagFilter filter;
    const Node* found = find(name, Node::Kind::Record);
    if (!found)
        return filter;
    const BackendRequest both(*found);
    for (const auto& [side, into] : {std::pair{"Includes", &filter.Includes}, {"Excludes", &filter.Excludes}})
        if (const Node* containers = both.find(side, Node::Kind::List))
            for (const Node& container : containers->Items())
                into->push_back(BackendRequest(container).Tags("Data"));
    return filter;
}

} // namespace tarnwick
