#pragma once
#include "engine/base/Random.h"
#include "engine/session/Schema.h"

namespace tarnwick
{

/// Writes a value that survives the wire unchanged into one property, the way game code does.
void Fill(SchemaObject& object, int property, Random& chance);
void Fill(SchemaObject& object, Random& chance);
std::shared_ptr<const Token> MakeToken(std::string_view name, Random& chance);

} // namespace tarnwick
