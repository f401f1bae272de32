#pragma once
#include "engine/describe/Node.h"

namespace tarnwick
{

/// Returns the member with that name. If there is none, it throws, so the test fails and does not crash.
inline const Node& MemberOf(const Node& record, std::string_view name)
{
    if (const Node* found = record.Find(name))
        return *found;
    throw std::runtime_error("There is no " + std::string(name) + " in " + WriteJson(record));
}

} // namespace tarnwick
